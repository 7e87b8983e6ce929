// From the hub through the first stage and back to the map.
#include <algorithm>
#include <cmath>

#include "battle/engine.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "player/account.h"
#include "player/battlecheck.h"
#include "player/choices.h"
#include "player/itemsources.h"
#include "player/mercenary.h"
#include "player/stages.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/campaign/raidfight.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

class CampaignRoad : public Road {
 protected:
  void enterCampaign() {
    enterHub();
    tap("pve");
    arrive("stageSelect");
  }
  void hold(const std::string& name) {
    const engine::Rect area = *find(name);
    hold(engine::Point{area.x + area.width / 2, area.y + area.height / 2});
  }
  void hold(engine::Point middle) {
    engine::director().touch({engine::TouchPhase::Began, middle});
    play(1);
    look("held");
    engine::director().touch({engine::TouchPhase::Ended, middle});
    play(0.5);
  }
};

TEST_F(CampaignRoad, TellsOfAFightInWhichTheGameWasClosed) {
  const auto isTold = [this] {
    play(0.5);
    return shows(T(LSTR("BATTLE.THE_GAME_WAS_CLOSED_DURING_A_FIGHT")));
  };
  const auto begin = [this](bool withLastTeam) {
    tap("stage1");
    arrive("stageDetail");
    tap("go");
    arrive("battlePrepare");
    if (!withLastTeam) tap("hero" + std::to_string(player.ownHeroes().front()->tid()));
    play(0.5);
    tap("go");
    arrive("battle");
  };
  enterCampaign();
  begin(false);
  // Whoever leaves it can be back in the hub before a slow server answers.
  server->mischief.delay = 3;
  engine::director().backKey();
  play(0.5);
  tap(engine::Point{255, 265});
  arrive("stageSelect");
  engine::director().backKey();
  arrive("main");
  EXPECT_FALSE(isTold());
  server->mischief.delay = 0;
  enterCampaign();
  begin(true);
  enterHub();
  EXPECT_TRUE(isTold());
  look("told");
  enterHub();
  EXPECT_FALSE(isTold());
}

// The button that begins the fight lies where the one that leads to it was.
TEST_F(CampaignRoad, AsksWhoeverClicksOnBeforeItFights) {
  enterCampaign();
  setTeamData("common", {player.ownHeroes().front()->tid()});
  tap("stage1");
  arrive("stageDetail");
  const engine::Rect go = *find("go");
  for (int click = 0; click < 2; ++click) {
    drag({go.x + 40, go.y + 20}, {go.x + 40, go.y + 20}, 0);
    play(0.6);
  }
  EXPECT_EQ(currentScreen(), "battlePrepare");
  tap("dialog_right");
  arrive("battle");
}

TEST_F(CampaignRoad, TheDaysJobsLeadToTheMapThatIsOpenAlready) {
  enterHub();
  theirs().record()["_level"] = 20;
  enterHub();
  const auto go = [this] {
    ui::openScreen("dailyTask");
    play(1);
    const engine::Rect job = *find("task0_4");
    tap(engine::Point{584, job.y + 34});
    play(1);
  };
  go();
  EXPECT_EQ(currentScreen(), "stageSelect");
  tap("down");
  play(1);
  go();
  EXPECT_FALSE(find("up")) << "the shortcuts lie over the map";
  for (const char* next : {"main", "main"}) {
    engine::director().backKey();
    play(1);
    EXPECT_EQ(currentScreen(), next);
  }
  EXPECT_FALSE(ui::getPopWindow("dailyTask"));
}

TEST_F(CampaignRoad, OpensTheSecondStageWithTheFirst) {
  enterCampaign();
  tap("stage2");  // is closed
  EXPECT_EQ(currentScreen(), "stageSelect");
  tap("next_stage");  // the pin above the first
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  for (const HeroPtr& hero : player.ownHeroes()) tap("hero" + std::to_string(hero->tid()));
  play(0.5);
  look("team");
  std::optional<BattleVerdict> verdict;
  server->accounts.fought = [&](CheckMode mode, const Message& record) {
    battle::BattleEngine engine;
    Message battle = record.copy();
    verdict = checkBattle(engine, battle, mode);
  };
  tap("go");
  arrive("battle");
  // The last wave begins with a talk, and is fought when it has been read.
  fightUntil([] { return find("storyBg").has_value(); }, 200);
  for (int line = 1; find("storyBg") && line < 5; ++line) {
    play(0.5);
    look("story");
    tap(engine::Point{400, 240});
  }
  EXPECT_FALSE(find("storyBg"));
  fightUntil("stagedone", 300);
  // What was fought on the screen stands when it is fought again without one.
  ASSERT_TRUE(verdict);
  EXPECT_EQ(verdict->result, checkPass);
  server->accounts.fought = nullptr;
  play(8);
  look("stagedone");
  tap("battleStatist");
  play(2);
  look("damage");
  tap("cExit");
  play(0.5);
  tap("next");
  arrive("stageSelect");
  EXPECT_GT(getStageStar(theirs(), 1), 0);
  EXPECT_EQ(getStageStar(theirs(), 1), getStageStar(player, 1));
  EXPECT_EQ(theirs().equip_qunty(), player.equip_qunty());
  EXPECT_EQ(theirs().money(), player.money());

  // All of it is there after a new start, and the team that won is ready for the next stage.
  const int stars = getStageStar(player, 1);
  enterCampaign();
  EXPECT_EQ(getStageStar(player, 1), stars);
  tap("stage2");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  tap("go");
  arrive("battle");
}

TEST_F(CampaignRoad, AStrokeOverAMarkerTurnsThePageAndOpensNothing) {
  enterCampaign();
  for (int stage = 1; stage <= 60; ++stage) setStageStars(theirs(), stage, 3);
  theirs().record()["_level"] = 30;
  enterCampaign();
  const auto cursor = [] { return find("shown_chapter")->x; };
  const double before = cursor();
  const engine::Rect marker = *find("stage61");
  const engine::Point middle{marker.x + marker.width / 2, marker.y + marker.height / 2};
  device.now = std::ceil(device.now) - 0.05;  // the clock's next second begins during the stroke
  drag(middle - engine::Point{40, 0}, middle + engine::Point{40, 0}, 0.1);
  // Somebody who leaves while the page turns finds the dot of the right chapter when he is back.
  pushScene(std::make_shared<ui::BaseScene>("elsewhere"));
  play(0.2);
  popScene();
  play(1);
  EXPECT_EQ(currentScreen(), "stageSelect");
  EXPECT_FALSE(find("stage61"));
  EXPECT_LT(cursor(), before);
}

TEST_F(CampaignRoad, ALostStageIsTriedAgain) {
  enterCampaign();
  for (int stage = 1; stage <= 60; ++stage) setStageStars(theirs(), stage, 3);
  theirs().record()["_level"] = 30;
  theirs().addEquip(169);  // a potion
  enterCampaign();
  tap("stage61");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  hold("hero1");  // tells about him and picks nobody
  tap("hero1");
  play(1);
  hold(engine::Point{564, 62});  // in the team, where he stays
  tap("go");
  const auto fell = [] {
    const auto& fight = ui::clientEngine();
    return fight && std::ranges::any_of(fight->unit_list, [](const battle::Unit* unit) {
             return unit->camp == battle::emCampPlayer && !unit->isAlive();
           });
  };
  ASSERT_TRUE(until(fell, 100));
  play(0.2);
  look("fallen");
  arrive("stageFailed", 100);
  tap("back");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  tap("go");
  arrive("stageFailed", 100);
  // A potion is given at once, and leads back to the next try.
  tap("hint_herolevelup");
  play(1);
  const int level = player.getHero(1)->level();
  tap("eat1");
  play(1);
  engine::director().backKey();
  play(1);
  EXPECT_EQ(currentScreen(), "stageFailed");
  EXPECT_GT(player.getHero(1)->level(), level);
  // Without one the advice leads to the hero.
  tap("hint_herolevelup");
  arrive("stageSelect");
  EXPECT_TRUE(ui::getPopWindow("herodetail"));
  EXPECT_EQ(getStageStar(theirs(), 61), 0);
}

TEST_F(CampaignRoad, AClosedChapterTellsHowTheTeamGrows) {
  enterCampaign();
  for (int stage = 1; stage <= 18; ++stage) setStageStars(theirs(), stage, 3);
  for (const int level : {10, 11}) {
    theirs().record()["_level"] = level;
    enterCampaign();
    EXPECT_EQ(find("next_lock").has_value(), level < 11);
    // Nor does an item lead there before.
    EXPECT_EQ(isSourceOpen(player, 19), level >= 11);
    if (level >= 11) continue;
    tap("next");
    play(0.5);
    look("closed");
    EXPECT_TRUE(shows(T(LSTR("STAGESELECT.CLAN_LEVEL_TOLD_LEVEL_TO_UNLOCK_THE_NEXT_CHAPTER"), 11) + "\n" +
                      T(LSTR("PLAYERLIMIT.WHAT_BRINGS_EXPERIENCE"))));
  }
}

TEST_F(CampaignRoad, AHiredHeroIsPaidOnce) {
  enterCampaign();
  setGuild(theirs(), 1, "Guild");
  for (int hero : {2, 3, 4, 5}) theirs().addHero(hero);
  enterCampaign();
  tap("stage1");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  tap("tab4");
  ASSERT_TRUE(until([] { return !mercenary::offers(player).empty(); }));
  play(1);
  const Hero& offered = *mercenary::offers(player).front();
  const int cost = offered.mercenaryData->cost;
  const auto gold = player.money();
  ASSERT_GT(cost, 0);
  tap("hero" + std::to_string(offered.tid()));
  play(1);
  // There is room for more heroes. Whoever thinks it over has paid for nothing.
  tap("go");
  play(1);
  tap("dialog_left");
  play(1);
  EXPECT_FALSE(find("right_button"));
  tap("go");
  play(1);
  tap("dialog_right");
  play(1);
  look("payment");
  EXPECT_EQ(theirs().money(), gold);
  server->mischief.delay = 0.8;
  tap("right_button");
  play(0.5);
  // He is the one who was agreed on, and both stay.
  tap("hero" + std::to_string(offered.tid()));
  engine::director().backKey();
  // The fight is refused, but he stays paid.
  server->mischief = {.refusal = "operation_not_permit"};
  expectRefusal("operation_not_permit");
  tap("go");
  waitAndTap("dialog_right");
  arrive("battle");
  EXPECT_EQ(player.money(), gold - cost);
  EXPECT_EQ(theirs().money(), gold - cost);
}

TEST_F(CampaignRoad, ARaidIsLeftWhenTimeRunsOutUnlessItHasBegun) {
  enterCampaign();
  theirs().record()["_level"] = 50;
  enterCampaign();
  for (bool begins : {false, true}) {
    ui::prepareFor<ui::RaidFight>(40001, 4);
    arrive("battlePrepare");
    EXPECT_TRUE(shows(T(LSTR("battleprepare.1.10.1.003"), 4)));
    server->mischief.lose = begins ? 1 : 0;
    if (begins) {
      tap("hero1");
      play(0.5);
      tap("go");
    }
    play(4);
    EXPECT_EQ(currentScreen(), begins ? "battlePrepare" : "stageSelect");
  }
}

}  // namespace
}  // namespace qv
