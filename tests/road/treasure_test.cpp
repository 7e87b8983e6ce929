// The mines, by taps alone: a treasure is found, won and dug up, and one is lost to robbers and won back.
#include "core/writing.h"
#include "engine/director.h"
#include "player/account.h"
#include "player/excavation.h"
#include "player/excavationrules.h"
#include "road.h"
#include "tables/treasures.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

class TreasureRoad : public Road {
 protected:
  // The player has six heroes, of whom five are strong enough for any guards.
  void raise(int level) {
    for (int hero : {1, 2, 3, 4, 5, 6}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      Message& data = theirs().getHero(hero)->data;
      data["_level"] = level;
      data["_rank"] = level / 10 + 1;
      data["_stars"] = std::max(level / 16, 1);
    }
    theirs().record()["_vitality"]["_current"] = 100;
  }
  void enterMines() {
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    tap("excavate");
  }
  void enterMinesRich() {
    enterHub();
    setName(theirs(), "Digger");
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    theirs().setRechargeSum(1000000);  // others may hold one treasure alone
    raise(80);
    enterMines();
    arrive("excavatesearch");
  }
  void winTreasure() {
    enterMinesRich();
    tap("search_button");
    tap("search_button");
    arrive("excavatemap", 3);
    play(3);
    look("found");
    EXPECT_EQ(theirs().money(), 100000 - excavation::searchCost(0)) << "a hasty player pays once";
    beatDefenders();
  }
  // One point after the other, each with the wounds of the last.
  void beatDefenders() {
    const std::int64_t id = excavation::getData(player).front()["_id"].integer();
    const size_t points = excavation::getData(player).front()["_team"].size();
    for (size_t point = 1; point <= points; ++point) {
      EXPECT_NE(excavation::getTagType(player, id), excavation::Tag::mine);
      tap("defense_point_" + std::to_string(point));
      play(0.5);
      tap("go_battle_button");
      arrive("battlePrepare");
      if (point == 1) {
        for (int hero : {1, 2, 3, 4, 5}) tap("hero" + std::to_string(hero));
      }
      play(0.5);
      tap("go");
      fightUntil("stagedone", 300);
      play(8);
      tap("next");
      arrive("excavatemap");
    }
    EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  }
};

TEST_F(TreasureRoad, LeadsFromASearchToTheYield) {
  winTreasure();
  play(1);
  look("won");
  tap("ok");
  ASSERT_TRUE(until([] { return find("change_team_button").has_value(); }, 3));
  play(0.5);
  look("garrison");
  tap("close_button");
  play(1);
  look("occupied");

  // The next find has a page of its own. Under the fog nothing can be pressed.
  tap("research_button");
  play(2.5);
  look("fog");
  tap("back_button");
  ASSERT_TRUE(until([] { return excavation::getData(player).size() == 2; }));
  play(3);
  look("second find");
  EXPECT_FALSE(find("right_button"));
  drag({300, 120}, {450, 120});
  play(1);
  look("own treasure");
  EXPECT_FALSE(find("left_button"));
  EXPECT_TRUE(find("right_button"));
  // The back key leaves from any page.
  tap("right_button");
  play(1);
  engine::director().backKey();
  arrive("main");

  // Half a day later everything is dug up, and a letter brings it.
  const auto kind = treasureProfile(excavation::getData(player).front()["_type_id"].int32());
  ASSERT_EQ(kind->yield, "Gold");
  device.now += 12 * 3600;
  enterHub();
  play(1);
  drag({700, 200}, {100, 200});
  play(1);
  const std::int64_t before = player.money();
  tap("mailbox");
  play(2);
  tap(engine::Point{400, 355});
  play(1);
  look("yield");
  tap(engine::Point{400, 63});
  ASSERT_TRUE(until([before] { return player.money() > before; }, 5));
  EXPECT_EQ(player.money(), before + std::int64_t(kind->storage));
  EXPECT_EQ(player.getHero(1)->state(), "idle");
}

// Nobody asks again for the answer, since something else is asked first.
TEST_F(TreasureRoad, LeadsToAFindWhoseAnswerIsLost) {
  enterMinesRich();
  server->mischief.drop = 1;
  tap("search_button");
  ASSERT_TRUE(until([this] { return server->mischief.drop == 0; }));
  play(0.5);
  ui::openScreen("excavatehistory");
  arrive("excavatemap");
  EXPECT_EQ(theirs().money(), 100000 - excavation::searchCost(0));
  EXPECT_TRUE(shows(formatNumWithComma(excavation::searchCost(1)))) << "the second search of the day";
  look("found after all");
}

TEST_F(TreasureRoad, TakesBackWhatRobbersTook) {
  winTreasure();
  raise(1);
  device.now += 4 * 3600;
  enterMines();
  arrive("excavatemap");
  look("robbed");
  EXPECT_EQ(excavation::getTagType(player, excavation::getData(player).front()["_id"].integer()),
            excavation::Tag::revenge);
  EXPECT_EQ(player.getHero(1)->state(), "idle");
  tap("defense_point_1");  // under the shade
  play(0.5);
  EXPECT_FALSE(find("go_battle_button"));
  tap("revenge_check");
  play(0.5);
  tap("defense_point_1");
  play(0.5);
  tap("go_battle_button");
  play(0.5);
  look("protected");
  EXPECT_EQ(currentScreen(), "excavatemap");

  device.now += 3 * 3600;
  raise(80);
  enterMines();
  arrive("excavatemap");
  if (find("revenge_check")) tap("revenge_check");
  play(0.5);
  beatDefenders();
  look("won back");
}

}  // namespace
}  // namespace qv
