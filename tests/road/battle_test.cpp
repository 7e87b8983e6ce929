// Battles on the screen as the server learns of them.
#include "engine/director.h"
#include "net/game.h"
#include "player/battlecheck.h"
#include "player/excavation.h"
#include "player/hero.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "screens/arena/arenateams.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "screens/campaign/raidfight.h"
#include "screens/crusade/crusadefight.h"
#include "screens/crusade/enemies.h"
#include "screens/load.h"
#include "screens/mines/mineteams.h"
#include "screens/tutorial/unlocks.h"
#include "support/touches.h"
#include "ui/back.h"
#include "ui/basescene.h"
#include "ui/dialog.h"
#include "ui/guide.h"

namespace qv::ui {
namespace {

// Runs real battle scenes against the test server without walking through the menus. A plain scene
// called "map" lies at the bottom, and tests recognise by that name that the player is out of the
// battle. Here `player` is the side of the game and `theirs()` the side of the server; most tests
// compare the two.
class BattleRoadTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    loadResult();
    signIn();
    for (int hero : {2, 12, 30}) theirs().addHero(hero);
    // The heroes were added on the server after the first sign-in, so the player learns of them by
    // signing in again.
    signIn();
    pushScene(std::make_shared<BaseScene>("map"));
    engine::director().step(0);
  }
  void TearDown() override {
    // The fixture shares ownership of the battle, so it lets go before the game around it is taken
    // down.
    scene = nullptr;
    endGame();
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
      // The battle runs on the seed the server has given, which lets a later check fight it again
      // with the same chances.
      setup.seed = reply.record["_rseed"].integer();
      for (const auto& [tid, hero] : player.heroes) {
        // A team has at most five; further heroes are passed over in the order of the map.
        if (setup.heroes.size() < 5) setup.heroes.push_back(battleHero(*hero));
      }
      const DataRow* row = getDataTable("Stage")->row(stage);
      // The reply does not change the player's vitality here, so the test books it: a stage that
      // costs 6 and returns 1 would add -5. The comparison of both sides after a victory relies on
      // it.
      player.addVitality(row->integer("Vit Return") - row->integer("Vitality Cost"));
      scene = startBattle(setup, {}, true);
    });
    // The scene is made in the callback of the reply, so it does not exist until the answer has
    // come.
    ASSERT_TRUE(until([this] { return scene != nullptr; }));
    ASSERT_TRUE(settle());
  }

  // The player is one point of experience short of the level that opens the skills, and `told` hears of it.
  void awaitNewLevel() {
    told.clear();
    // Takes the place of the real guide and answers true to every step, but writes down just those
    // that announce an unlock, with the screen of that moment in front.
    guideHooks().teach = [this](std::string_view step, const TeachTarget&) {
      if (step.starts_with("unlock")) told.push_back(getCurrentScene()->identity + " " + std::string(step));
      return true;
    };
    // One level and one point below the mark, so the experience of a single victory is enough to
    // cross it. It is set on the server, and signing in carries it to the player.
    theirs().record()["_level"] = playerlimit::getAreaUnlockLevel("SkillUpgrade") - 1;
    theirs().record()["_exp"] = static_cast<int>(theirs().getMaxExp()) - 1;
    signIn();
  }
  std::vector<std::string> told;  // each with the screen on which it came

  // Plays frames of a thirtieth of a second until the screen is reached or the time is up; 400
  // seconds are at most 12000 frames. The server and the network are served in each frame, so
  // answers can arrive meanwhile. The name of the screen is returned so that a failed test shows
  // where it got stuck.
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
    // The record belongs to the server and is const, so the check works on a copy.
    Message again = record.copy();
    verdicts.push_back(checkBattle(engine, again, mode));
  };
  enter(1);
  scene->setAutoCombat(true);
  ASSERT_EQ(runUntil("stagedone", 400), "stagedone");
  EXPECT_GT(getStageStar(player, 1), 0);
  EXPECT_EQ(getStageStar(theirs(), 1), getStageStar(player, 1));
  // From here on the rewards are compared by value: the player books his own, the server books its
  // own, and they must agree without a new sign-in.
  EXPECT_EQ(theirs().money(), player.money());
  EXPECT_EQ(theirs().getExp(), player.getExp());
  EXPECT_EQ(theirs().equip_qunty(), player.equip_qunty());
  EXPECT_EQ(theirs().getVitality(), player.getVitality());
  // The server must have had the battle checked once, neither skipped nor repeated.
  ASSERT_EQ(verdicts.size(), 1u);
  EXPECT_EQ(verdicts[0].result, checkPass);
}

TEST_F(BattleRoadTest, AVictoryTellsWhatTheNewLevelHasOpened) {
  unlocks::load();
  awaitNewLevel();
  enter(1);
  scene->setAutoCombat(true);
  EXPECT_EQ(runUntil("stagedone", 400), "stagedone");
  EXPECT_EQ(player.getLevel(), playerlimit::getAreaUnlockLevel("SkillUpgrade"));
  EXPECT_EQ(told, std::vector<std::string>{"stagedone unlockSkillUpgrade"});
}

// Nor does he miss what the result would have told him.
TEST_F(BattleRoadTest, AVictoryIsPaidToWhoLeavesBeforeItsResult) {
  unlocks::load();
  // Leaving may overtake the answer or follow it, and the two take different ways through the
  // code. The level is set back at the start of each round, so both begin alike.
  for (const bool answered : {false, true}) {
    SCOPED_TRACE(answered ? "the server has answered" : "before the server answers");
    awaitNewLevel();
    enter(1);
    const auto gold = player.money();
    scene->setAutoCombat(true);
    // Unlike runUntil, this loop serves neither the server nor the network. The end of the battle
    // is therefore still unanswered when it stops, which the unchanged gold confirms.
    for (int i = 0; i < 20000 && !scene->simulation().stage_ended; ++i) {
      scene->update(1.0 / 30);
      engine::director().step(1.0 / 30);
    }
    ASSERT_EQ(player.money(), gold);
    if (answered) settle();
    scene->exit();
    // The last hold of the test on the battle. Whatever pays the victory afterwards must manage
    // without the scene.
    scene = nullptr;
    engine::director().step(0);
    gameUpdate();  // the battle is gone now
    ASSERT_TRUE(settle());
    // The replacement guide has done its work; the next round installs it again.
    guideHooks() = {};
    EXPECT_EQ(getCurrentScene()->identity, "map");
    EXPECT_GT(player.money(), gold);
    EXPECT_EQ(theirs().money(), player.money());
    EXPECT_EQ(told, std::vector<std::string>{"map unlockSkillUpgrade"});
    EXPECT_TRUE(hasWayOut(getCurrentScene()->ccScene())) << "a window tells of the new level";
    // Closes the window about the new level, so that the next round starts on the bare map.
    engine::director().backKey();
    engine::director().step(1);
  }
}

// Whatever the fight was for, the player is led out of it once he has read why its end does not count.
TEST_F(BattleRoadTest, ARefusedEndLeadsOutOfTheBattle) {
  using battle::BattleMode;
  for (BattleMode mode : {BattleMode::Stage, BattleMode::Arena, BattleMode::Crusade, BattleMode::Excavation,
                          BattleMode::GuildRaid}) {
    for (int result : {battle::resultVictory, battle::resultDefeat}) {
      SCOPED_TRACE(std::to_string(int(mode)) + " ended with " + std::to_string(result));
      // Shows the refusal as a real alert, which the test can then tap away.
      networkHooks().showErrorInfo = [](const std::string& text, bool) { showAlertDialog({.text = text}); };
      enter(1);
      engine::director().step(0);
      const auto gold = player.money();
      // Set after the stage has been entered, because entering sends a request too and would meet
      // the refusal itself.
      server->mischief.refusal = "not_in_stage";
      // The end is reported straight away with a made-up result, so ten endings, five modes by two
      // results, need no fight.
      endBattle(*scene, {.mode = mode, .stage_id = 1, .result = result}, false);
      ASSERT_TRUE(settle());
      // As long as the alert is open the battle must stay: six seconds pass and nothing moves on.
      // The tap below is what releases it.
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
  // No screen has this name, so the battle simply runs for 3 seconds, or 90 frames, and is still
  // undecided when the player leaves.
  runUntil("nowhere", 3);
  scene->exit();
  ASSERT_TRUE(settle());
  EXPECT_EQ(getCurrentScene()->identity, "map");
  EXPECT_EQ(theirs().money(), gold);
  EXPECT_EQ(getStageStar(theirs(), 1), 0);
  EXPECT_EQ(player.money(), gold);
}

// The server fights every battle again, and so do the workers. Whoever plays fair, with all that a screen
// adds, hears nothing of it.
TEST_F(BattleRoadTest, HonestFightsAreConfirmedInEveryMode) {
  // Keyed by mode, so a mode that was fought twice would keep its last verdict.
  std::map<CheckMode, int> verdicts;
  server->accounts.fought = [&](CheckMode mode, const Message& record) {
    battle::BattleEngine engine;
    Message again = record.copy();
    verdicts[mode] = checkBattle(engine, again, mode).result;
  };
  theirs().record()["_level"] = 60;
  setStageStars(theirs(), 117, 3);  // the twin of the first raid stage
  theirs().record()["_vitality"]["_current"] = 100;
  theirs().addMoney(100000);
  for (const HeroPtr& hero : theirs().ownHeroes()) hero->data["_level"] = 45;
  signIn();
  // Sends a request and waits for its answer, so the lines below can be written as plain steps.
  // The type is read first because the request is moved away in the same call as it is needed, and
  // the answer is copied out of the callback.
  const auto ask = [&](Message request) {
    Message answer = downmsg("down_msg");
    const std::string type = request.type();
    send(std::move(request), type, {}, [&](const Reply& reply) { answer = reply.record.copy(); });
    EXPECT_TRUE(settle());
    return answer;
  };

  // The order matters: the raids can be asked for once the player belongs to a guild.
  ask(modeRequest("guild", "_join", Value::record({{"_guild_id", 2}})));
  const Message raid = ask(modeRequest("guild", "_instance_query"))["_summary"].records().front();
  const Message rival = ask(modeRequest("ladder", "_open_panel"))["_oppos"].records().front();
  const Message enemies = ask(modeRequest("tbc", "_query_oppo", Value::record({{"_stage_id", 1}})));
  const auto found = ask(modeRequest("excavate", "_search_excavate"))["_excavate"]["_id"].integer();
  // The reply gives the id; the mine itself is then taken from the player's own data.
  const Message mine = *excavation::getData(player, found);

  // Each fight comes with the seconds it may last on the screen. The crusade gets 3, or 90 frames,
  // so it is left midway on purpose.
  const std::pair<std::shared_ptr<const Fight>, double> fights[] = {
      {std::make_shared<ArenaFight>(rival["_user_id"].integer()), 100},
      {std::make_shared<RaidFight>(raid["_stage_id"].int32()), 400},
      {std::make_shared<CrusadeFight>(1, crusade::opponentsOf(enemies)), 3},  // and leaves
      {std::make_shared<MineFight>(mine, mine["_team"].records().front()), 100}};
  for (const auto& [fight, seconds] : fights) {
    const Fight& mode = *fight;
    SCOPED_TRACE(typeid(mode).name());
    Lineup lineup;
    for (const HeroPtr& hero : player.ownHeroes()) lineup.insert(hero);
    // Two scenes stand in for the screens a player passes on his way, since the fight is handed
    // its preparation scene together with the reply.
    pushScene(std::make_shared<BaseScene>("detail"));
    const auto preparation = std::make_shared<BaseScene>("prepare");
    pushScene(preparation);
    const StartMessage start = fight->startMessage(lineup);
    // The callback takes its own share of the fight, so the fight lives until the reply has been
    // dealt with.
    send(start.message.copy(), start.message.type(), {}, [&, fight = fight](const Reply& reply) {
      fight->apply(reply);
      fight->takeReply(*preparation, lineup, reply);
    });
    ASSERT_TRUE(settle());
    auto battle = std::dynamic_pointer_cast<BattleScene>(getCurrentScene());
    ASSERT_TRUE(battle);
    battle->setAutoCombat(true);
    for (int i = 0; i < seconds * 30 && !battle->simulation().stage_ended; ++i) {
      battle->update(1.0 / 30);
      engine::director().step(1.0 / 30);
    }
    if (!battle->simulation().stage_ended) battle->exit();
    ASSERT_TRUE(settle());
    ASSERT_TRUE(errors.empty()) << errors.front();
    // Clears whatever this mode has left above the map, so the next one starts from the same
    // place. The limit keeps a missing map from looping for ever.
    for (int scenes = 0; scenes < 3 && getCurrentScene()->identity != "map"; ++scenes) popScene();
  }
  // Nobody but the player knows when he left the crusade.
  EXPECT_EQ(verdicts[CheckMode::guild], checkPass);
  EXPECT_EQ(verdicts[CheckMode::excav], checkPass);
  EXPECT_GE(verdicts[CheckMode::arena], checkArenaWon);
  // Reading with [] has put the three modes above into the map, so a size of three means that no
  // verdict came from the crusade.
  EXPECT_EQ(verdicts.size(), 3u);
  const Message& known = server->accounts.find("tester")->stored;
  EXPECT_EQ(known["_arena"]["_replays"].size(), 1u);
  const Message fought = known["_guild"]["_raids"].records().front();
  EXPECT_GT(fought["_damages"].records().front()["_damage"].integer(), 0);
  EXPECT_EQ(known["_crusade"]["_heroes"].size(), 4u);
  EXPECT_EQ(known["_excavation"]["_team"].integer(), 0);
}

}  // namespace
}  // namespace qv::ui
