// Battles on the screen: the same as without one, whatever the player taps, and no orders but theirs.
#include <gtest/gtest.h>

#include "battle/engine.h"
#include "core/literal.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/sprite.h"
#include "net/request.h"
#include "player/player.h"
#include "player/stages.h"
#include "screens/arena/arenateams.h"
#include "screens/battle/popups.h"
#include "screens/battle/practicebattle.h"
#include "screens/battle/replay.h"
#include "screens/battle/unitfigure.h"
#include "screens/load.h"
#include "screens/result/stagefailed.h"
#include "support/checkrecords.h"
#include "support/testdevice.h"
#include "support/touches.h"
#include "ui/back.h"
#include "ui/basescene.h"
#include "ui/popwindow.h"
#include "view/resources.h"
#include "view/sound.h"

namespace qv::ui {
namespace {

// Opens practice battles and moves them by hand: nothing happens between calls of frames. The
// scene is kept here so that tests can ask its simulation while it runs and after it has ended.
class BattleScreenTest : public testing::Test {
 protected:
  BattleScreenTest() { loadResult(); }

  void open(const battle::BattleSetup& setup) {
    // The player has to fit the setup before the battle starts from it.
    preparePracticePlayer(setup);
    scene = startBattle(setup, {.practice = true});
    // Lets the director take in the new scene without time passing, so that a test begins at tick
    // 0.
    engine::director().step(0);
  }
  void frames(int count, double dt = 1.0 / 60) {
    for (int i = 0; i < count; ++i) {
      scene->update(dt);
      engine::director().step(dt);
    }
  }

  TestDevice device;
  std::shared_ptr<BattleScene> scene;
};

// What is left of a battle.
struct End {
  // Two fights count as equal when ticks, stars and the end states of both camps agree. The list
  // of the hired is filled because the call demands it, and is not compared.
  explicit End(const battle::BattleEngine& engine) : ticks(engine.ticks), stars(engine.result_stars) {
    std::vector<bool> hired;
    engine.getBattleResult(own, enemy, hired);
  }
  bool operator==(const End&) const = default;
  std::int64_t ticks;
  int stars;
  std::vector<battle::EndState> own, enemy;
};

TEST_F(BattleScreenTest, EndsAsItDoesWithoutAScreen) {
  for (int stage : {25, 60, -1}) {
    SCOPED_TRACE(stage);
    open(practiceSetup(stage, 5));
    scene->setAutoCombat(true);
    // Frames of uneven length, as on a busy device.
    for (int i = 0; i < 60 * 300 && !scene->simulation().stage_ended; ++i) frames(1, i % 7 ? 1.0 / 60 : 0.1);
    ASSERT_TRUE(scene->simulation().stage_ended);

    // Built anew with the same arguments, and then given the orders logged on the screen. The
    // engine without a screen must reach the same end from these alone.
    battle::BattleSetup again = practiceSetup(stage, 5);
    again.operations = scene->simulation().getOprationList();
    // The setup of -1 takes no orders, so its log must stay at two entries or fewer even with auto
    // combat on.
    EXPECT_EQ(again.operations->size() > 2, stage != -1);
    battle::BattleEngine headless;
    headless.enter(again);
    headless.run();
    EXPECT_EQ(End(headless), End(scene->simulation()));
  }
}

// Balls may be picked once their display is turned on. Until then they lie unseen until they vanish, whoever
// plays.
TEST_F(BattleScreenTest, ATappedBallGoesToItsCollectorAndIntoTheLog) {
  constexpr int collector = 53;
  for (bool displayed : {false, true}) {
    battle::BattleSetup setup = practiceSetup(60, 5);
    setup.heroes.back().tid = collector;
    open(setup);
    const battle::BattleEngine& fight = scene->simulation();
    const battle::Unit* hero = fight.findHero(collector);
    // Set on the running hero and not in the setup, so the later fight without a screen knows the
    // picks only from the log.
    hero->energy_ball_manager->displayBall = displayed;
    for (int i = 0; i < 60 * 60 && !hero->energy_ball_manager->isSlotsFull() && !fight.stage_ended; ++i) {
      frames(1);
      // The last places lie beneath the pause button.
      for (int place = 1; place <= 18 && i % 30 == 0; ++place) {
        const battle::Point ball = fight.slotPositions[place];
        if (fight.usedDeliveredBallSlots[place]) tapScreen(ball.x, ball.y);
      }
    }
    // The same taps fill the slots when the balls are displayed and do nothing when they are not.
    EXPECT_EQ(hero->energy_ball_manager->isSlotsFull(), displayed);

    scene->setAutoCombat(true);
    for (int i = 0; i < 60 * 300 && !fight.stage_ended; ++i) frames(1);
    ASSERT_TRUE(fight.stage_ended);
    const auto log = fight.getOprationList();
    // The remainder by 8 tells the kind of an order in the log, and 5 stands for a picked ball.
    const auto picks = std::count_if(log.begin(), log.end(), [](std::int64_t word) { return word % 8 == 5; });
    EXPECT_EQ(picks > 0, displayed);
    setup.operations = log;
    battle::BattleEngine headless;
    headless.enter(setup);
    headless.run();
    EXPECT_EQ(End(headless), End(fight));
  }
}

TEST_F(BattleScreenTest, StandsStillWhileAnybodyHoldsIt) {
  open(practiceSetup(25));
  frames(60);
  const auto ticks = scene->simulation().ticks;
  // Sixty frames are one second, and a second has 8 ticks.
  EXPECT_EQ(ticks, 8);
  // First of two holds. The pause button adds its own, and the battle may go on only when both are
  // gone.
  scene->pauseBattle("story");
  tapScreen(757, 440);  // the pause button
  frames(60);
  // Its shade covers every other button.
  tapScreen(734, 60);
  EXPECT_FALSE(scene->autoCombat());
  // Closes the pause window, but the story still holds the battle, so the ticks must not move.
  tapScreen(545, 265);
  frames(30);
  EXPECT_EQ(scene->simulation().ticks, ticks);
  scene->resumeBattle("story");
  tapScreen(734, 60);
  EXPECT_TRUE(scene->autoCombat());
  frames(60);
  EXPECT_EQ(scene->simulation().ticks, ticks + 8);
  // Double speed gives two ticks for one.
  tapScreen(735, 120);
  frames(60);
  // One second at normal speed gave 8 ticks and one at double speed 16, together 24.
  EXPECT_EQ(scene->simulation().ticks, ticks + 24);
}

TEST_F(BattleScreenTest, PopupsOverOneFighterWaitForEachOther) {
  open(practiceSetup(25));
  const auto& fighters = scene->simulation().unit_list;
  PopupSpacing spacing;
  // Popups over a fighter start two ticks apart: at 10, 12 and 14. The one asked for at tick 11
  // gets the next place, 16, and so waits 5.
  for (const auto& [tick, delay] : {std::pair{10, 0}, {10, 2}, {10, 4}, {11, 5}}) {
    EXPECT_EQ(spacing.take(*fighters[0], tick).delay, delay) << tick;
  }
  // Another fighter has a row of his own.
  EXPECT_EQ(spacing.take(*fighters[1], 11).delay, 0);
  // Ticks 16 and later are already taken, so an end at 14 frees nothing. The next place is 18,
  // which is 7 after tick 11.
  spacing.ended(*fighters[0], 14);
  EXPECT_EQ(spacing.take(*fighters[0], 11).delay, 7);
  // This is the last place given out. With its end the row is forgotten, and the next popup need
  // not wait.
  spacing.ended(*fighters[0], 18);
  EXPECT_EQ(spacing.take(*fighters[0], 11).delay, 0);
}

TEST_F(BattleScreenTest, DamageInQuickSuccessionIsOneNumber) {
  open(practiceSetup(25));
  const battle::Unit& fighter = *scene->simulation().unit_list[0];
  DamageSums sums;
  struct Blow {
    int tick, amount;
    const char* colour;
    int sum;
  };
  // The blows at 11 and 13 join the sum begun at 10: 5, 12, 13. The one at 16 comes too late and
  // starts anew, and another colour in the same tick has a sum of its own.
  for (const Blow& blow : {Blow{10, 5, "red", 5},
                           {11, 7, "red", 12},
                           {13, 1, "red", 13},
                           {16, 2, "red", 2},
                           {16, 3, "yellow", 3}}) {
    EXPECT_EQ(sums.add(fighter, blow.amount, blow.colour, false, blow.tick).amount, blow.sum) << blow.tick;
  }
}

// How many effects go on and on at a node.
int lastingEffects(const NodePtr& node) {
  // Counts the node itself and whatever hangs below it. Effects that play once do not count.
  const auto* player = dynamic_cast<const engine::KorvaxAminationEffect*>(node.get());
  int count = player && player->action() == "Loop";
  for (const NodePtr& child : node->children()) count += lastingEffects(child);
  return count;
}

TEST_F(BattleScreenTest, NoBuffIsSeenOnTheDead) {
  open(practiceSetup(1));
  frames(1);
  battle::Unit& victim = *scene->simulation().alive(battle::emCampEnemy).front();
  const BuffInfo& buff = *scene->simulation().tables->buff("Vare_ult");
  // Holding the node itself lets the test count its effects after the death, whatever becomes of
  // the figure.
  const NodePtr figure = dynamic_cast<UnitFigure&>(*victim.actor).node;
  victim.addBuff(buff, victim);
  EXPECT_EQ(lastingEffects(figure), 1);
  victim.die();
  EXPECT_EQ(lastingEffects(figure), 0);
  // A buff may still arrive after the death. It must not bring an effect back.
  victim.addBuff(buff, victim);
  EXPECT_EQ(lastingEffects(figure), 0);
}

TEST_F(BattleScreenTest, AFieldThatStoodStillMovesOnWhenTimeIsOver) {
  open(practiceSetup(1));
  battle::BattleEngine& fight = scene->simulation();
  // Frozen first, then out of time: the end of the stage has to release the fighters, or they
  // would stand still during what follows.
  fight.freeze();
  fight.time_limit = 0;
  frames(30);
  EXPECT_TRUE(fight.stage_ended);
  EXPECT_FALSE(fight.unit_list.front()->frozen_actor);
}

// The sprite that shows this picture, if any does.
std::shared_ptr<engine::Sprite> findPicture(const NodePtr& node, const std::string& picture) {
  const auto sprite = std::dynamic_pointer_cast<engine::Sprite>(node);
  // The same picture gives the same frame, so comparing frames finds it. A sprite without a frame
  // is passed over, or it would match a picture that has none either.
  if (sprite && sprite->frame() && sprite->frame() == createSprite(picture)->frame()) return sprite;
  for (const NodePtr& child : node->children()) {
    if (auto found = findPicture(child, picture)) return found;
  }
  return nullptr;
}

TEST_F(BattleScreenTest, ARaidsBossHasHisFaceBesideHisBar) {
  for (const int stage : {40007, 40014, 40021, 40028, 40035, 40043, 40049, 40055}) {
    SCOPED_TRACE(stage);
    battle::BattleSetup setup = practiceSetup(stage);
    // The boss stands in the third wave, so the battle starts there.
    setup.wave = 3;
    open(setup);
    frames(30);
    const auto& fighters = scene->simulation().unit_list;
    // Only a boss has layers of health, which tells him from those who fight beside him.
    const auto boss = std::find_if(fighters.begin(), fighters.end(),
                                   [](const battle::Unit* unit) { return unit->info.hpLayers > 0; });
    ASSERT_NE(boss, fighters.end());
    const auto portrait = findPicture(scene->uiLayer(), (*boss)->info.bossPortrait);
    const auto frame = findPicture(scene->uiLayer(), "UI/alpha/HVGA/guild/boss_frame.png");
    const auto bar = findPicture(scene->uiLayer(), "UI/alpha/HVGA/guild/guildraid_hpbar_boss_bg.png");
    ASSERT_TRUE(portrait && frame && bar);
    // All of it stands between the buttons of the corners.
    const double left = bar->convertToWorld({}).x;
    const double right = frame->convertToWorld({frame->contentSize().width, 0}).x;
    EXPECT_GT(right, left);
    EXPECT_LE(right - left, 397);
  }
}

TEST_F(BattleScreenTest, TheBackKeyPausesAndGoesOn) {
  open(practiceSetup(25));
  // The same key opens the pause and closes it again; the third round shows that it still works
  // after that.
  for (const bool paused : {true, false, true}) {
    engine::director().backKey();
    frames(60);
    EXPECT_EQ(scene->paused(), paused);
  }
}

TEST_F(BattleScreenTest, ADoubleClickInThePauseSwitchesTheSoundOnce) {
  open(practiceSetup(25));
  engine::director().backKey();
  frames(60);
  const bool before = getSoundSwitch();
  tapScreen(400, 265);
  // Sent straight to the director, this click follows the tap at once and has to be ignored. Were
  // it counted, the switch would be back where it was. The later tap counts again and restores it.
  for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
    engine::director().touch({phase, {400, 265}});
  }
  EXPECT_NE(getSoundSwitch(), before);
  tapScreen(400, 265);
  EXPECT_EQ(getSoundSwitch(), before);
}

TEST_F(BattleScreenTest, LeadsThroughTheResultBackToWhereItBegan) {
  auto below = std::make_shared<BaseScene>("below");
  pushScene(below);
  const battle::BattleSetup setup = practiceSetup(1);
  preparePracticePlayer(setup);
  // Read after the player was prepared, so that the gain is the battle's own.
  const auto gold = player.money();
  scene = startBattle(setup, {.practice = true}, true);
  scene->setAutoCombat(true);
  scene->setDoubleSpeed(true);
  engine::director().step(0);
  const auto run = [&](const std::string& until, double seconds) {
    // Asks for the present scene each time, because the battle gives way to its result during the
    // run. The time limit ends the loop if the scene never comes.
    for (int i = 0; i < seconds * 30 && getCurrentScene()->identity != until; ++i) {
      getCurrentScene()->update(1.0 / 30);
      engine::director().step(1.0 / 30);
    }
    return getCurrentScene()->identity;
  };
  ASSERT_EQ(run("stagedone", 200), "stagedone");
  EXPECT_GT(player.money(), gold);
  EXPECT_EQ(getStageStar(player, 1), 3);
  // Every chest was counted, tapped or not.
  EXPECT_EQ(scene->simulation().loot_count, 4);
  // No scene has this name, so this simply lets six seconds pass before the result is left.
  run("nowhere", 6);
  tapScreen(710, 110);
  run("below", 1);
  EXPECT_EQ(getCurrentScene(), below);
  EXPECT_TRUE(player.loots.empty());
}

// The team learns from a fight for a treasure, too, and nobody tells of that before he has left the result.
TEST_F(BattleScreenTest, ALostFightMayBringANewLevel) {
  auto below = std::make_shared<BaseScene>("below");
  pushScene(below);
  preparePracticePlayer(practiceSetup(20));
  BattleOutcome lost{.stage_id = -20, .heroes = {1}, .excavate_mode = true};
  for (const int gained : {0, 1}) {
    // A level before that equals the present one means that nothing was gained; one less means a
    // new level. Only then may a window wait on the scene below.
    lost.levelBefore = player.getLevel() - gained;
    pushScene(std::make_shared<StageFailed>(stageaccount::account(player, lost, {})));
    engine::director().step(1);
    tapScreen(680, 130);
    engine::director().step(1);
    EXPECT_EQ(getCurrentScene(), below);
    EXPECT_EQ(hasWayOut(below->ccScene()), gained > 0);
  }
  const auto readOn = [] {
    // Two seconds for the window to open, then back, and two more for it to close.
    for (int step = 0; step < 20; ++step) engine::director().step(0.1);
    goBack();
    for (int step = 0; step < 20; ++step) engine::director().step(0.1);
  };
  readOn();
  EXPECT_FALSE(hasWayOut(below->ccScene()));

  // Whoever follows an advice reads of the level first.
  loadHeroes();
  // The level before is still one below the present, as the last round of the loop left it, so
  // this account tells of a new level again.
  pushScene(std::make_shared<StageFailed>(stageaccount::account(player, lost, {})));
  engine::director().step(1);
  tapScreen(445, 150);
  engine::director().step(1);
  EXPECT_TRUE(hasWayOut(below->ccScene()));
  // The advice opens the details of a hero, but only once the news of the level have been closed.
  EXPECT_FALSE(getPopWindow("herodetail"));
  readOn();
  EXPECT_TRUE(getPopWindow("herodetail"));
}

TEST_F(BattleScreenTest, TheMusicComesBackWhereItsMenuWasOpenAtTheEnd) {
  auto below = std::make_shared<BaseScene>("below");
  pushScene(below);
  // Leaving comes first because it ends at the scene below, where the next round can begin; the
  // other round ends at the result.
  for (const bool leaves : {true, false}) {
    SCOPED_TRACE(leaves);
    const battle::BattleSetup setup = practiceSetup(1);
    preparePracticePlayer(setup);
    scene = startBattle(setup, {.practice = true}, true);
    scene->setAutoCombat(true);
    engine::director().step(0);
    for (int i = 0; i < 60 * 300 && !scene->simulation().stage_ended; ++i) frames(1);
    // Opens the pause menu just as the fight is over. The music is turned down while the menu is
    // open.
    tapScreen(757, 440);
    frames(30);
    EXPECT_LT(audioParam().musicVolume, 1);
    if (leaves) tapScreen(255, 265);
    // Gives up the hold of the test, so that the scene can be destroyed once the director drops
    // it. From here on only the director is stepped.
    scene.reset();
    for (int i = 0; i < 60 * 4; ++i) engine::director().step(1.0 / 60);
    EXPECT_EQ(getCurrentScene()->identity, leaves ? "below" : "stagedone");
    // The full volume has to return on both ways, though the menu was never closed by hand.
    EXPECT_EQ(audioParam().musicVolume, 1);
    EXPECT_EQ(audioParam().music, leaves ? getSoundPath(music("map")) : "");
    EXPECT_EQ(audioParam().effects.contains("battleResult"), !leaves)
        << "the fanfare goes on under its result alone";
  }
}

TEST_F(BattleScreenTest, AStoredBattleComesOutTheSameAgain) {
  auto below = std::make_shared<BaseScene>("below");
  pushScene(below);
  Message record = downmsg("battle_record");
  record["_rseed"] = 9;
  for (int tid : {1, 2, 4}) {
    Message hero = newHeroRecord(tid);
    hero["_level"] = 40;
    record["_self_heroes"].add(hero);
    // The opponents are two levels below the player's own heroes, which are otherwise the same
    // three.
    hero["_level"] = 38;
    record["_oppo_heroes"].add(hero);
  }
  std::vector<End> ends;
  for (int viewing = 0; viewing < 2; ++viewing) {
    // The second viewing starts from what the first one left in lastReplay, so this also checks
    // that record and kind are kept unharmed.
    scene = viewing == 0 ? showReplay(record) : showReplay(lastReplay()->record, lastReplay()->kind);
    ASSERT_NE(scene, nullptr);
    EXPECT_TRUE(scene->simulation().isArenaFight());
    for (int i = 0; i < 60 * 100 && !scene->simulation().stage_ended; ++i) frames(1);
    ends.emplace_back(scene->simulation());
    popScene();
  }
  EXPECT_EQ(ends[0], ends[1]);
  // At 8 ticks a second this is more than ten seconds, so two fights that end at once cannot pass
  // as equal.
  EXPECT_GT(ends[0].ticks, 80);

  // A hero that does not exist and a record without fighters must both be refused before a scene
  // is pushed; the scene below stays the present one.
  record["_oppo_heroes"].add()["_tid"] = 99999;
  EXPECT_EQ(showReplay(record), nullptr);
  EXPECT_EQ(showReplay(downmsg("battle_record")), nullptr);
  EXPECT_EQ(getCurrentScene(), below);
}

// A stage that a player has won with ultimates cast by hand, as the worker keeps it.
Message recordOfStage(int stage) {
  Message record = honestRecord(CheckMode::stage, 5);
  // Has to be set before the setup is made from the record, as the fight is to take place on this
  // stage.
  record["_stageid"] = stage;
  battle::BattleEngine fight;
  for (fight.enter(checkSetup(record, CheckMode::stage)); fight.running; fight.tick()) {
    // Casts whatever is ready before each tick. These casts fill the list of orders that the
    // record takes over below, together with the result they led to.
    for (battle::Unit* hero : fight.foreachAliveUnit(battle::emCampPlayer)) {
      if (hero->can_cast_manual) fight.manuallyCastSkill(*hero);
    }
  }
  record["_oprations"] = fight.getOprationList();
  record["_result"] = fight.result();
  record["_stars"] = fight.result_stars;
  return record;
}

TEST_F(BattleScreenTest, DevelopersLookOnAndNothingComesOfIt) {
  auto below = std::make_shared<BaseScene>("below");
  pushScene(below);
  preparePracticePlayer(practiceSetup(24));
  // Compared at the end: watching must not change anything in the player's record.
  const Value before = player.record().value();
  const Message record = recordOfStage(24);
  // Without real orders and at least one star the checks below would have nothing to confirm or to
  // forge.
  ASSERT_GT(record["_oprations"].size(), 2u);
  ASSERT_GT(record["_stars"].integer(), 0);
  const std::filesystem::path file = device.folder / "stage7msg.txt";
  const auto watch = [&](std::shared_ptr<BattleScene> battle) {
    scene = std::move(battle);
    for (int i = 0; i < 60 * 400 && getCurrentScene() != below; ++i) {
      frames(1);
      // Wanders along the row in steps of 30, from 120 to 690 and round again. A tap that did cast
      // something would change the fight and with it the verdict.
      if (i % 30 == 0) tapScreen(120 + i % 600, 60);  // where the portraits are
    }
    EXPECT_EQ(getCurrentScene(), below);
  };
  const auto verdict = [&] {
    std::string found;
    for (const std::string& line : device.log) {
      // The log grows from fight to fight, so the last matching line counts. The cut drops what
      // comes before the arrow and the bracket behind the verdict.
      if (line.find(" vs ") != std::string::npos) found = line.substr(line.find("-> "));
    }
    return found.substr(0, found.find(" ("));
  };
  ASSERT_TRUE(host::writeFile(file, serialize(record.value())));
  watch(watchKeptCheck(file));
  EXPECT_EQ(verdict(), "-> Pass");
  // A copy, because a plain Message would share the record and the forgery would spoil the
  // original.
  Message forged = record.copy();
  // Gives another number that is still between 1 and 3: 1 becomes 2, 2 becomes 3 and 3 becomes 1.
  forged["_stars"] = record["_stars"].integer() % 3 + 1;
  ASSERT_TRUE(host::writeFile(file, serialize(forged.value())));
  watch(watchKeptCheck(file));
  EXPECT_EQ(verdict(), "-> CHEAT!!");

  watch(startCustomBattle());
  EXPECT_EQ(scene->simulation().unit_list.front()->level, 80);
  EXPECT_EQ(player.record().value(), before);
  // Nothing was sent to the server, neither by the two checks nor by the custom battle.
  EXPECT_EQ(openRequests(), 0);
}

TEST_F(BattleScreenTest, WhatAnEarlierFightLeftLyingIsNotWonInTheNext) {
  preparePracticePlayer(practiceSetup(25));
  // Stands for loot that a stage left behind without its being collected. Applying the start of an
  // arena fight has to clear it, or it would count as won there.
  player.hpLoots = {{1, 1, {{500, {101}, true}}}};
  ArenaFight(5).apply({downmsg("ladder_start_battle")});
  EXPECT_TRUE(getStageLoots(player).empty());
}

}  // namespace
}  // namespace qv::ui
