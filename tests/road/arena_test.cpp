// A day in the arena: defenders, opponents, a fight and its replay.
#include "player/arena.h"

#include "core/text.h"
#include "core/writing.h"
#include "engine/director.h"
#include "engine/label.h"
#include "player/battlecheck.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/frame/openmode.h"
#include "view/sight.h"

namespace qv {
namespace {

class ArenaRoad : public Road {
 protected:
  // As somebody whose team beats whomever it meets.
  void enterArena(std::int64_t diamonds = 1000) {
    enterHub();
    Player& strong = theirs();
    strong.record()["_level"] = 30;
    strong.record()["_recharge_sum"] = 100000;
    strong.record()["_rmb"] = diamonds;
    for (int tid = 1; tid <= 5; ++tid) {
      if (!strong.getHero(tid)) strong.addHero(tid);
      Message hero = strong.getHero(tid)->data;
      hero["_level"] = 60;
      hero["_stars"] = 5;
    }
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    // A hasty player taps twice.
    tap("pvp");
    tap("pvp");
    arrive("pvp");
    play(1);
    type("Gerwin");
    tap("ok");
    ASSERT_TRUE(until([] { return !find("ok"); }));
  }
  Message arena() { return server->accounts.find("newcomer")->stored["_arena"].record(); }
  static std::pair<int, std::int64_t> endOfBattle() {
    const auto battle = std::dynamic_pointer_cast<ui::BattleScene>(getCurrentScene());
    return {battle->simulation().result(), battle->simulation().ticks};
  }
  // How fights ended by the pictures in sight.
  static std::string endsInSight() {
    Sight sight;
    sight.visit(*engine::director().topScene());
    std::string ends;
    for (const auto& one : sight.drawn) {
      if (one.what.ends_with("pvp_win.png")) ends += "won ";
      if (one.what.ends_with("pvp_lose.png")) ends += "lost ";
    }
    return ends;
  }
  static bool battleIsOver() {
    const auto battle = std::dynamic_pointer_cast<ui::BattleScene>(getCurrentScene());
    return battle && battle->simulation().stage_ended;
  }
};

TEST_F(ArenaRoad, FightsForARankAndWatchesItAgain) {
  enterArena();
  look("open");
  // The heroes have risen since they were last weighed.
  auto power =
      std::dynamic_pointer_cast<engine::Label>(engine::director().runningScene()->childByName("gpsValue"));
  ASSERT_TRUE(power);
  EXPECT_GT(std::stoi(replaceAll(power->text(), ",", "")), 1000);
  const int rival = static_cast<int>(arena()["_opponents"].integers().front());

  // Others are to defend.
  const size_t defenders = arena()["_lineup"].size();
  tap("adjustHero");
  arrive("battlePrepare");
  tap("hero1");
  play(1);
  tap("go");
  arrive("pvp");
  EXPECT_EQ(arena()["_lineup"].size(), defenders - 1);

  tap("challengeEnemy1");
  arrive("battlePrepare");
  for (int tid = 1; tid <= 5; ++tid) tap("hero" + std::to_string(tid));
  play(1);
  tap("go");
  arrive("battle");
  std::optional<BattleVerdict> verdict;
  battle::BattleEngine worker;
  server->accounts.fought = [&](CheckMode mode, const Message& record) {
    Message battle = record.copy();
    verdict = checkBattle(worker, battle, mode);
  };
  ASSERT_TRUE(until(battleIsOver, 100));
  const auto end = endOfBattle();
  EXPECT_EQ(end.first, battle::resultVictory);
  play(12);
  look("won");
  // What was fought on the screen ends alike when a worker fights it.
  ASSERT_TRUE(verdict);
  EXPECT_EQ(verdict->result, checkArenaWon);
  EXPECT_EQ(worker.ticks, end.second);
  server->accounts.fought = nullptr;
  waitAndTap("closeRewardInfo");
  waitAndTap("next");
  arrive("pvp");
  play(1);
  look("after");
  EXPECT_EQ(arena()["_rank"].integer(), rival);

  // The heroes rest, unless somebody pays.
  tap("challengeEnemy1");
  EXPECT_EQ(currentScreen(), "pvp");
  tap("changeEnemy");
  waitAndTap("dialog_right");
  EXPECT_EQ(arena()["_last_fight"].integer(), 0);

  // Meanwhile somebody takes a good rank away, and the open arena shows it.
  const auto widthOfRank = [] {
    return engine::director().runningScene()->childByName("myRank")->contentSize().width;
  };
  const double before = widthOfRank();
  EXPECT_FALSE(find("recordTag"));
  arena()["_rank"] = 10;
  arena()["_next_attack"] = 1;
  tap("changeEnemy");
  ASSERT_TRUE(until([] { return find("recordTag").has_value(); }));
  EXPECT_EQ(arena()["_rank"].integer(), 11);
  EXPECT_TRUE(until([&] { return widthOfRank() < before; }));
  tap("reqRecordBoard");
  ASSERT_TRUE(until([] { return !find("recordTag"); }));
  play(0.5);
  look("records");
  EXPECT_EQ(endsInSight(), "lost won ");
  waitAndTap("replay2");
  arrive("battle");
  ASSERT_TRUE(until(battleIsOver, 100));
  EXPECT_EQ(endOfBattle(), end);
  play(4);
  look("replay");
  EXPECT_EQ(endsInSight(), "won lost ");
  tap("exit");
  arrive("pvp");

  // Everybody may see it.
  waitAndTap("share2");
  waitAndTap("shareToWorld");
  play(0.5);
  tap("input_bg");
  type("Well <fought>!");
  look("share");
  tap("confirm");
  play(2);
  for (int steps = 0; steps < 4 && currentScreen() != "main"; ++steps) {
    engine::director().backKey();
    play(1);
  }
  arrive("main");
  tap("chat");
  waitAndTap("link");
  look("link");
  waitAndTap("replay");
  arrive("battle");
  look("watched");
}

TEST_F(ArenaRoad, SellsFightsOnlyOnceNoneIsLeft) {
  enterArena();
  Message stored = arena();
  stored["_fights"] = 0;
  tap("pvpShop");
  arrive("shop");
  tap("back");
  arrive("pvp");
  play(1);
  server->mischief.refusal = "operation_not_permit";
  tap("changeEnemy");
  waitAndTap("dialog_right");
  expectRefusal("operation_not_permit");
  // The fights are bought, but the answer is lost.
  server->mischief.drop = 1;
  tap("changeEnemy");
  waitAndTap("dialog_right");
  waitAndTap("tryAgain");
  ASSERT_TRUE(until([&] { return arena()["_purchases"].integer() == 1; }));
  play(1);
  EXPECT_EQ(arena()["_fights"].integer(), arena::fightsADay);
  // Now the button brings other opponents.
  const auto before = arena()["_opponents"].integers();
  tap("changeEnemy");
  play(1);
  EXPECT_NE(arena()["_opponents"].integers(), before);
  EXPECT_TRUE(shows(formatNumWithComma(arena()["_opponents"].integers().front())));

  // The day's jobs lead to the arena from anywhere, and back to the same one.
  tap("pvpShop");
  arrive("shop");
  ui::openServerMode(ui::ServerMode::arena, {});
  arrive("pvp");
  play(1);
  tap("back");
  arrive("main");
}

}  // namespace
}  // namespace qv
