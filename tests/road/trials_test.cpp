// The trials: from the hub to the difficulties, through a fight, and back to the map.
#include "core/datatable.h"
#include "engine/director.h"
#include "player/dailyjobs.h"
#include "player/digest.h"
#include "player/stages.h"
#include "road.h"
#include "screens/trials/trialgroup.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

constexpr int expGroup = 20001, goldGroup = 20002, cursedGroup = 20004, womensGroup = 20005;
constexpr engine::Point goldFigure{575, 185}, expFigure{212, 210}, beside{10, 40};

class TrialRoad : public Road {
 protected:
  // On a day on which the one group is open and the other one isn't, with five heroes, who at their best
  // level win together.
  void enterTrials(const char* building, int open, int shut = 0, int heroLevel = 60) {
    enterHub();
    for (int day = 0; day < 7 && (!isActOpen(theirs(), open) || isActOpen(theirs(), shut)); ++day)
      device.now += 86400;
    theirs().record()["_level"] = 60;
    theirs().record()["_vitality"]["_current"] = 100;
    for (int hero : {2, 3, 4, 5, 12}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      theirs().getHero(hero)->data["_level"] = heroLevel;
    }
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    tap(building);
    arrive("exercise");
  }
  static int fightsADay(int group) { return lookupDataTable("ActStageGroup", "DailyLimit", group).integer(); }
  void openDegrees(engine::Point figure) {
    tap(figure);
    ASSERT_TRUE(until([] { return find("degree_1").has_value(); }, 1));
    play(0.5);
  }
  void goToFight(const std::vector<int>& heroes) {
    const engine::Rect medal = *find("degree_1");
    // On the numeral below the medal, which looks like a button.
    tap(engine::Point{medal.x + medal.width / 2, medal.y + medal.height / 2 - 82});
    arrive("exerciseStageDetail");
    tap("go");
    arrive("battlePrepare");
    for (int hero : heroes) tap("hero" + std::to_string(hero));
    play(0.5);
    tap("go");
    play(0.5);
    // There is still room in the team.
    if (heroes.size() < 5) tap("dialog_right");
  }
  static size_t windowNodes() { return ui::getPopWindow("detailWindow")->container->children().size(); }
};

TEST_F(TrialRoad, AWonTrialCountsAndLeadsBackToItsMap) {
  enterTrials("defence", goldGroup, expGroup);
  tap(expFigure);
  play(0.5);
  // A finger on a reward tells more, as long as it rests there.
  const engine::Rect reward = *find("reward_290");
  const engine::Point finger{reward.x + 20, reward.y + 20};
  const size_t before = windowNodes();
  engine::director().touch({engine::TouchPhase::Began, finger});
  play(0.5);
  look("reward");
  EXPECT_GT(windowNodes(), before);
  engine::director().touch({engine::TouchPhase::Ended, beside});
  play(0.5);
  look("schedule");
  EXPECT_EQ(windowNodes(), before);
  EXPECT_FALSE(find("degree_1"));
  tap(beside);
  play(0.5);
  openDegrees(goldFigure);
  goToFight({2, 3, 4, 5, 12});
  fightUntil("stagedone", 300);
  play(8);
  tap("next");
  arrive("exercise");
  EXPECT_EQ(ui::getLeftTimes(player, goldGroup), fightsADay(goldGroup) - 1);
  // It is one of the day's jobs.
  EXPECT_EQ(getDailyjobCount(player, 6), 1);
  EXPECT_EQ(getDailyjobCount(theirs(), 6), 1);

  // Nothing but the hub lies below the map.
  tap("back");
  arrive("main");
}

TEST_F(TrialRoad, ALostTrialCountsNothing) {
  enterTrials("defence", goldGroup, 0, 1);
  openDegrees(goldFigure);
  goToFight({2});
  fightUntil("stageFailed", 300);
  play(2);
  tap("back");
  // The difficulties are still open below the stage.
  arrive("exerciseStageDetail");
  tap("back");
  arrive("exercise");
  EXPECT_TRUE(find("degree_1"));
  goToFight({});  // the same team stands ready
  fightUntil("stageFailed", 300);
  play(2);
  tap("menu");
  arrive("exercise");
  EXPECT_FALSE(find("degree_1"));
  EXPECT_EQ(ui::getLeftTimes(player, goldGroup), fightsADay(goldGroup));
}

TEST_F(TrialRoad, WomenAloneAreAskedToFightTheValkyries) {
  enterTrials("exercise", womensGroup);
  openDegrees({620, 185});
  tap("degree_1");
  arrive("exerciseStageDetail");
  tap("go");
  arrive("battlePrepare");
  EXPECT_TRUE(find("hero3"));
  EXPECT_FALSE(find("hero4"));
}

TEST_F(TrialRoad, WhatIsShutSendsNothing) {
  enterTrials("exercise", cursedGroup);
  for (Player* who : {&player, &theirs()}) addActTimes(*who, cursedGroup, fightsADay(cursedGroup));
  openDegrees({390, 285});
  const std::string before = tomd5(player);
  for (const char* degree : {"degree_1", "degree_1", "degree_4"}) {
    tap(degree);
    play(1);
    look(degree);
    EXPECT_EQ(currentScreen(), "exercise");
  }
  EXPECT_EQ(tomd5(player), before);
  engine::director().backKey();
  play(0.5);
  EXPECT_FALSE(find("degree_1"));
  EXPECT_EQ(currentScreen(), "exercise");
}

}  // namespace
}  // namespace qv
