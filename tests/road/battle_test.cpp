// Battles on the screen as the server learns of them.
#include "engine/director.h"
#include "net/game.h"
#include "player/battlecheck.h"
#include "player/hero.h"
#include "player/stages.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "support/touches.h"
#include "ui/basescene.h"
#include "ui/dialog.h"

namespace qv::ui {
namespace {

class BattleRoadTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    engine::director().reset();
    signIn();
    for (int hero : {2, 12, 30}) theirs().addHero(hero);
    signIn();
    pushScene(std::make_shared<BaseScene>("map"));
    engine::director().step(0);
  }
  void TearDown() override {
    scene = nullptr;
    engine::director().reset();
    GameTest::TearDown();
    EXPECT_EQ(failures, std::vector<std::string>());
  }

  // Enters a stage with whoever the player has, as the preparation of a team does.
  void enter(int stage) {
    Message request = upmsg("enter_stage");
    request["_stage_id"] = stage;
    send(std::move(request), "enter_stage", {}, [this, stage](const Reply& reply) {
      battle::BattleSetup setup;
      setup.stage_id = stage;
      setup.seed = reply.record["_rseed"].integer();
      for (const auto& [tid, hero] : player.heroes) {
        if (setup.heroes.size() < 5) setup.heroes.push_back(battleHero(*hero));
      }
      const DataRow* row = getDataTable("Stage")->row(stage);
      player.addVitality(row->integer("Vit Return") - row->integer("Vitality Cost"));
      scene = startBattle(setup, {}, true);
    });
    ASSERT_TRUE(until([this] { return scene != nullptr; }));
    ASSERT_TRUE(settle());
  }

  std::string runUntil(const std::string& screen, double seconds) {
    for (int i = 0; i < seconds * 30 && getCurrentScene()->identity != screen; ++i) {
      getCurrentScene()->update(1.0 / 30);
      engine::director().step(1.0 / 30);
      server->poll();
      proc_net(0.00001);
    }
    return getCurrentScene()->identity;
  }

  std::shared_ptr<BattleScene> scene;
};

TEST_F(BattleRoadTest, AVictoryIsPaidOnBothSidesAndStandsTheCheck) {
  std::vector<BattleVerdict> verdicts;
  server->accounts.fought = [&](CheckMode mode, const Message& record) {
    battle::BattleEngine engine;
    Message again = record.copy();
    verdicts.push_back(checkBattle(engine, again, mode));
  };
  enter(1);
  scene->setAutoCombat(true);
  ASSERT_EQ(runUntil("stagedone", 400), "stagedone");
  EXPECT_GT(getStageStar(player, 1), 0);
  EXPECT_EQ(getStageStar(theirs(), 1), getStageStar(player, 1));
  EXPECT_EQ(theirs().money(), player.money());
  EXPECT_EQ(theirs().getExp(), player.getExp());
  EXPECT_EQ(theirs().equip_qunty(), player.equip_qunty());
  EXPECT_EQ(theirs().getVitality(), player.getVitality());
  ASSERT_EQ(verdicts.size(), 1u);
  EXPECT_EQ(verdicts[0].result, checkPass);
}

TEST_F(BattleRoadTest, AVictoryIsPaidToWhoLeavesBeforeTheServerAnswers) {
  enter(1);
  const auto gold = player.money();
  scene->setAutoCombat(true);
  for (int i = 0; i < 20000 && !scene->simulation().stage_ended; ++i) {
    scene->update(1.0 / 30);
    engine::director().step(1.0 / 30);
  }
  ASSERT_EQ(player.money(), gold);
  scene->exit();
  scene = nullptr;
  engine::director().step(0);
  gameUpdate();  // the battle is gone now
  ASSERT_TRUE(settle());
  EXPECT_EQ(getCurrentScene()->identity, "map");
  EXPECT_GT(player.money(), gold);
  EXPECT_EQ(theirs().money(), player.money());
}

// Whatever the fight was for, the player is led out of it once he has read why its end does not count.
TEST_F(BattleRoadTest, ARefusedEndLeadsOutOfTheBattle) {
  using battle::BattleMode;
  for (BattleMode mode : {BattleMode::Stage, BattleMode::Arena, BattleMode::Crusade, BattleMode::Excavation,
                          BattleMode::GuildRaid}) {
    for (int result : {battle::resultVictory, battle::resultDefeat}) {
      SCOPED_TRACE(std::to_string(int(mode)) + " ended with " + std::to_string(result));
      networkHooks().showErrorInfo = [](const std::string& text, bool) { showAlertDialog({.text = text}); };
      enter(1);
      engine::director().step(0);
      const auto gold = player.money();
      server->mischief.refusal = "not_in_stage";
      endBattle(*scene, {.mode = mode, .stage_id = 1, .result = result}, false);
      ASSERT_TRUE(settle());
      EXPECT_EQ(runUntil("stageFailed", 6), "battle");
      tapScreen(400, 149);  // the button of the alert
      EXPECT_EQ(runUntil("stageFailed", 6), "stageFailed");
      EXPECT_EQ(player.money(), gold);
      scene = nullptr;
      popScene();
    }
  }
}

TEST_F(BattleRoadTest, WhoLeavesGetsNothing) {
  const auto gold = player.money();
  enter(1);
  runUntil("nowhere", 3);
  scene->exit();
  ASSERT_TRUE(settle());
  EXPECT_EQ(getCurrentScene()->identity, "map");
  EXPECT_EQ(theirs().money(), gold);
  EXPECT_EQ(getStageStar(theirs(), 1), 0);
  EXPECT_EQ(player.money(), gold);
}

}  // namespace
}  // namespace qv::ui
