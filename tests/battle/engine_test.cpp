/*
 * Drives a single engine through set-up, ticks, waves and endings, and reads the outcome from its
 * units, its exit report and its operation log. enter() builds both teams from a set-up, after
 * which tick() moves the battle by one step and update() does so by frame time. Without a view, a
 * won wave leads to the next within the same tick. With a view the engine stops instead, calls
 * showNextButton() and waits for battleSupply() and then nextBattle(). Tests often set health,
 * position or time by hand between ticks, so that a single tick decides the case.
 */
#include "battle/fixture.h"

namespace qv::battle {

namespace {

std::vector<Point> places(const std::vector<Unit*>& units) {
  std::vector<Point> points;
  for (const Unit* unit : units) points.push_back(unit->position);
  return points;
}

// A screen that only counts what it is told.
struct CountingView : BattleView {
  void showNextButton() override { ++waves; }
  void onExit(const BattleExit& exit, bool) override { exits.push_back(exit); }
  void onSceneFreezeBegin() override { ++freezes; }
  void onSceneFreezeEnd() override { ++thaws; }
  int waves = 0, freezes = 0, thaws = 0;
  std::vector<BattleExit> exits;
};

}  // namespace

class EngineTest : public BattleTest {
 protected:
  // Wave 3 is the last one of stage 4, so tests that need the battle to end with the wave at hand
  // start there.
  BattleSetup stage(int id, std::vector<HeroRecord> heroes, int wave = 1) {
    BattleSetup setup;
    setup.stage_id = id;
    setup.heroes = std::move(heroes);
    setup.wave = wave;
    return setup;
  }
  // The units die without a killer, so nobody is credited with damage. The engine judges the wave
  // only in its next tick, which is why a tick() follows in the tests.
  void killAll(int camp) {
    for (Unit* unit : engine.foreachAliveUnit(camp)) unit->die();
  }
};

// --- beginning ---

TEST_F(EngineTest, TeamsStandInTheOrderOfTheirReachAndMonstersMirrored) {
  engine.enter(stage(4, {hero(2), hero(54), hero(1)}));
  EXPECT_EQ(engine.hero_id_list, (std::vector<int>{1, 54, 2}));
  EXPECT_EQ(places(engine.alive(emCampPlayer)), (std::vector<Point>{{0, 0}, {-80, -40}, {-160, 0}}));
  const std::vector<Unit*>& monsters = engine.alive(emCampEnemy);
  // Enemy places are 800 minus the hero's x, with the same y: -80 becomes 880.
  EXPECT_EQ(places(monsters), (std::vector<Point>{{800, 0}, {880, -40}}));
  // The index is not the position in the list of the living: the first two monsters carry 2 and 4.
  EXPECT_EQ(monsters[0]->monster_idx, 2);
  EXPECT_EQ(monsters[1]->monster_idx, 4);
  EXPECT_EQ(monsters[0]->mp, 300);  // 500 in the wave's row, 300 at most
  EXPECT_EQ(engine.monsterNum, 2);
}

TEST_F(EngineTest, ABossIsLargerAndItsFactorsMultiply) {
  engine.enter(stage(4, {hero(1)}, 3));
  const Unit* boss = engine.findBoss();
  ASSERT_NE(boss, nullptr);
  EXPECT_DOUBLE_EQ(boss->config.size_mod, 1.2);
  EXPECT_DOUBLE_EQ(boss->config.hp_mod, 0.2);
  EXPECT_DOUBLE_EQ(boss->radius, 24);
}

TEST_F(EngineTest, WoundsAreCarriedIntoTheFightAndTheFallenStayOut) {
  BattleSetup setup = stage(-3, {hero(1), hero(2)});
  setup.mode = BattleMode::Excavation;
  // States belong to heroes by position in the list, and shares are ten-thousandths: 2500 is a
  // quarter of the health, 10000 is full energy, which is 1000 points. A share of 0 keeps hero 1
  // out.
  setup.hero_states = {{.hp_perc = 0.0}, {.hp_perc = 2500.0, .mp_perc = 10000.0, .custom_data = 3}};
  setup.enemies = {hero(3, 20), hero(1), hero(2)};
  setup.enemy_states = {{}, {.hp_perc = 0.0, .mp_perc = 70.0}};
  engine.enter(setup);
  const Unit* bow = engine.findHero("Bow");
  EXPECT_EQ(engine.hero_id_list, std::vector<int>{2});
  EXPECT_DOUBLE_EQ(bow->hp, 0.25 * bow->attribs[Attribute::HP]);
  EXPECT_DOUBLE_EQ(bow->mp, 1000);
  // The fallen hero leaves no gap: the one who is left takes the front place.
  EXPECT_EQ(bow->position, Point{});
  EXPECT_DOUBLE_EQ(engine.findMonster("Mage")->config.hp_mod, 2);

  BattleExit exit = engine.exitReport(resultQuit);
  ASSERT_EQ(exit.oppo_heroes.size(), 3u);  // in the order given, with the guard that did not fight
  EXPECT_EQ(exit.oppo_heroes[0].heroid, 3);
  EXPECT_EQ(exit.oppo_heroes[1], (EndState{1, 0, 70, std::nullopt}));
  // On this side the hero who stayed out does not hold the first entry, whereas the fallen guard
  // above keeps his.
  EXPECT_EQ(exit.self_heroes[0], (EndState{2, 2500, 10000, 3}));

  // The arena knows no wounds.
  setup.mode = BattleMode::Arena;
  engine.enter(setup);
  EXPECT_EQ(engine.unit_list.size(), 5u);
  for (const Unit* unit : engine.unit_list) EXPECT_EQ(unit->hp, unit->attribs[Attribute::HP]);
}

TEST_F(EngineTest, WoundsThatNobodyTouchesStayAsTheyAre) {
  BattleSetup setup = stage(-3, {hero(1)});
  setup.mode = BattleMode::Crusade;
  setup.enemies = {hero(2)};
  // A share becomes points on entering and a whole share again in the report. These values would
  // reveal a result such as 698.99 being cut to 698 on the way back.
  for (double share : {1.0, 699.0, 700.0, 5801.0, 8100.0, 9999.0}) {
    setup.hero_states = {{.hp_perc = share, .mp_perc = share}};
    engine.enter(setup);
    EXPECT_EQ(engine.exitReport(resultQuit).self_heroes[0],
              (EndState{1, static_cast<int>(share), static_cast<int>(share), std::nullopt}));
  }
}

TEST_F(EngineTest, AGuildRaidGoesOnWhereTheLastAttackStopped) {
  BattleSetup setup = stage(40001, {hero(1)});
  setup.mode = BattleMode::GuildRaid;
  setup.raid_id = 1;
  setup.wave = 2;
  setup.hp_info = std::vector<double>{5000, 5000, 0, 0, 0};
  engine.enter(setup);
  for (const Unit* monster : engine.alive(emCampEnemy)) {
    EXPECT_DOUBLE_EQ(monster->hp, 500);
    EXPECT_TRUE(monster->has(ControlEffect::unheal));
  }
  BattleExit exit = engine.exitReport(resultTimeOut);
  // No tick has passed, so the shares must come back just as they went in.
  EXPECT_EQ(exit.hp_info, (std::array{5000, 5000, 0, 0, 0}));
  EXPECT_EQ(exit.stage_progress, 4500);
  EXPECT_EQ(exit.progress, 2250);

  // Eight ticks here and the one that clears the wave make the nine intervals taken off the 90
  // below. A campaign stage starts each wave with a full clock instead.
  for (int i = 0; i < 8; ++i) engine.tick();
  killAll(emCampEnemy);
  engine.tick();
  EXPECT_EQ(engine.wave_id, 3);
  EXPECT_DOUBLE_EQ(engine.time_limit, 90 - 9 * tick_interval);  // one clock for all waves
}

TEST_F(EngineTest, RefusesWhatNoTableHolds) {
  EXPECT_THROW(engine.enter(stage(4, {hero(999)})), std::runtime_error);
  EXPECT_THROW(engine.enter(stage(999, {hero(1)})), std::runtime_error);
  EXPECT_THROW(engine.enter(stage(4, {hero(1)}, 9)), std::runtime_error);
  EXPECT_FALSE(engine.running);
  // Six heroes are too many even though each of them is known. The valid set-up that follows shows
  // that a refusal leaves the engine usable.
  EXPECT_THROW(engine.enter(stage(4, std::vector<HeroRecord>(6, hero(1)))), std::runtime_error);
  engine.enter(stage(4, {hero(1)}));
  EXPECT_TRUE(engine.running);
}

TEST_F(EngineTest, AStageForOneGenderEndsHeadlessWithTheWrongTeam) {
  engine.enter(stage(20005, {hero(2), hero(3)}));
  EXPECT_TRUE(engine.running);
  // Unlike an unknown id this does not throw: enter() returns with the battle already over, before
  // any tick.
  engine.enter(stage(20005, {hero(1)}));
  EXPECT_FALSE(engine.running);
  EXPECT_EQ(engine.result_stars, 0);
}

// --- running ---

TEST_F(EngineTest, AFrameRunsOneTickAtMost) {
  engine.enter(stage(4, {hero(1)}));
  engine.update(0.3);
  EXPECT_EQ(engine.ticks, 1);
  // next_tick is the time left until the next tick. The rest of a long frame is not made up by
  // further ticks, and 0.016 is less than the 0.075 left, so the second frame runs none.
  EXPECT_DOUBLE_EQ(engine.next_tick, 0.075);
  engine.update(0.016);
  EXPECT_EQ(engine.ticks, 1);
}

TEST_F(EngineTest, OperationsTravelAsOneNumberEach) {
  engine.enter(stage(4, {hero(1)}));
  // The low three bits hold the operation, and the layout differs with it. The first number, 6416,
  // is operation 0 with the unit times 8 and the tick times 64. In the second, operation 5, the
  // tick is multiplied by 131072 and the two extras, 7 and 2, by 32 and 8.
  std::vector<std::int64_t> packed = {100 * 64 + 2 * 8, 10 * 131072 + 3 * 16384 + 7 * 32 + 2 * 8 + 5};
  engine.setOperationList(packed);
  EXPECT_EQ(engine.operation_list[0].tick, 100);
  EXPECT_EQ(engine.operation_list[0].unit_index, 2);
  EXPECT_EQ(engine.operation_list[1].op, 5);
  EXPECT_EQ(engine.operation_list[1].ext, (std::array{7, 2}));
  EXPECT_EQ(engine.getOprationList(), packed);
}

TEST_F(EngineTest, TheLogStaysInOrderAndHoldsOnlyWhatFits) {
  expectedFaults = {"an operation of tick 4096 has no place in the log"};
  engine.enter(stage(4, {hero(1)}));
  Unit& axe = *engine.unit_list[0];
  engine.playerKaelHero = &axe;
  engine.manualTapBall(axe, 7, 2, true);  // decided within a tick, for the next one
  engine.manuallyCastSkill(axe);
  // The cast was given second but belongs to tick 0, the tap to tick 1, so the cast comes first.
  // Its 1 * 8 names unit 1, as units are counted from 1 here.
  const std::vector<std::int64_t> packed = {1 * 8, 1 * 131072 + 1 * 16384 + 7 * 32 + 2 * 8 + 5};
  EXPECT_EQ(engine.getOprationList(), packed);
  // 4096 * 64 = 262144 is the first value beyond 18 bits. The cast raises the fault named above
  // and the log stays as it was.
  engine.ticks = 4096;
  engine.manuallyCastSkill(axe);
  EXPECT_EQ(engine.getOprationList(), packed);
}

TEST_F(EngineTest, APickedBallReachesTheHeroWhoHoldsThem) {
  BattleSetup setup = stage(4, {hero(1)});
  setup.operations = std::vector<std::int64_t>{1 * 131072 + 1 * 16384 + 7 * 32 + 2 * 8 + 5};
  engine.enter(setup);
  std::pair<int, int> picked;
  // Replaced after enter(), which creates the unit, and before the first tick, so that the tap
  // lands in picked.
  engine.unit_list[0]->operations().tapBall = [&](int ball, int slot) { picked = {ball, slot}; };
  // The first tick() plays the operations of tick 0, the second those of tick 1, so nothing is
  // picked yet.
  engine.tick();
  EXPECT_EQ(picked, std::pair(0, 0));
  engine.tick();
  EXPECT_EQ(picked, std::pair(7, 2));
}

TEST_F(EngineTest, AnUltimateByHandFreezesTheFieldUntilItStrikes) {
  CountingView view;
  engine.view = &view;
  engine.enter(stage(4, {hero(1), hero(2)}, 2));
  Unit* axe = engine.findHero("Axe");
  axe->position = {760, 0};
  axe->mp = 1000;
  engine.tick();
  ASSERT_TRUE(axe->can_cast_manual);
  engine.manuallyCastSkill(*axe);
  // The tap came after one tick, so it is logged under tick 1; it takes effect only in the
  // following tick().
  EXPECT_EQ(engine.getOprationList(), std::vector<std::int64_t>{1 * 64 + 1 * 8});
  engine.tick();
  EXPECT_TRUE(axe->manually_casting);
  EXPECT_EQ(engine.freeze_level, 1);
  Point bow = engine.findHero("Bow")->position;
  engine.tick();
  EXPECT_EQ(engine.findHero("Bow")->position, bow);
  tickUntil([&] { return engine.freeze_level == 0; });
  // The field thaws with the first strike of the ultimate, not earlier.
  EXPECT_EQ(axe->skill("Axe_ult")->attack_counter, 1);
  engine.tick();
  EXPECT_NE(engine.findHero("Bow")->position, bow);
  EXPECT_EQ(view.freezes, 1);
  EXPECT_EQ(view.thaws, 1);
}

TEST_F(EngineTest, FreezesAreCountedAndEndWithTheCaster) {
  expectedFaults = {"the field thaws although it is not frozen"};
  engine.enter(stage(4, {hero(1)}, 2));
  engine.freeze();
  engine.freeze();
  engine.unfreeze();
  EXPECT_TRUE(engine.unit_list[0]->frozen_model);
  engine.unfreeze(true);
  EXPECT_FALSE(engine.unit_list[0]->frozen_model);
  // The level is already 0 for this call and the next. It must not fall below that, and just one
  // fault is expected for the two.
  engine.unfreeze(true);
  engine.unfreeze();
  EXPECT_EQ(engine.freeze_level, 0);

  Unit* axe = engine.unit_list[0];
  axe->mp = 1000;
  axe->ai.target = engine.alive(emCampEnemy)[0];
  axe->position = {760, 0};
  // Called on the unit itself, so it needs the energy, target and position set above. If the
  // caster's death did not release his freeze, nobody would be left to end it.
  axe->castManualSkill();
  EXPECT_EQ(engine.freeze_level, 1);
  axe->die();
  EXPECT_EQ(engine.freeze_level, 0);
}

// --- waves and ends ---

TEST_F(EngineTest, HeroesGoFromWaveToWaveAndTheFallenCostStars) {
  engine.enter(stage(4, {hero(1), hero(2), hero(3)}));
  engine.findHero("Axe")->die();
  killAll(emCampEnemy);
  engine.tick();
  EXPECT_EQ(engine.wave_id, 2);
  EXPECT_TRUE(engine.running);
  EXPECT_DOUBLE_EQ(engine.time_limit, 90);
  EXPECT_EQ(places(engine.alive(emCampPlayer)), (std::vector<Point>{{0, 0}, {-80, -40}}));
  // Bow has moved up to second place, but the number given on entering stays, so it does not
  // follow the formation.
  EXPECT_EQ(engine.findHero("Bow")->index_in_engine, 3);
  for (int wave = 2; wave <= 3; ++wave) {
    killAll(emCampEnemy);
    engine.tick();
  }
  EXPECT_FALSE(engine.running);
  EXPECT_EQ(engine.result_stars, 2);
}

TEST_F(EngineTest, OnScreenTheBattleWaitsBetweenWavesAndTellsItsEnd) {
  CountingView view;
  engine.view = &view;
  engine.enter(stage(4, {hero(1)}));
  killAll(emCampEnemy);
  engine.tick();
  // Not running means waiting here, not finished: no exit has been reported, and nextBattle() sets
  // the engine going again.
  EXPECT_FALSE(engine.running);
  EXPECT_EQ(view.waves, 1);
  engine.battleSupply();
  engine.nextBattle();
  EXPECT_TRUE(engine.running);
  killAll(emCampPlayer);
  engine.tick();
  ASSERT_EQ(view.exits.size(), 1u);
  EXPECT_EQ(view.exits[0].result, resultDefeat);
  EXPECT_EQ(view.exits[0].stars, 0);
}

TEST_F(EngineTest, WhoWinsInTheLastTick) {
  engine.enter(stage(4, {hero(1)}, 3));
  killAll(emCampEnemy);
  killAll(emCampPlayer);
  engine.tick();
  EXPECT_EQ(engine.result_stars, 2);  // both sides fell: a victory

  engine.enter(stage(4, {hero(1)}, 3));
  // One interval left means that the coming tick uses up the clock. Time then outweighs the
  // victory, although no enemy is alive.
  engine.time_limit = tick_interval;
  killAll(emCampEnemy);
  engine.tick();
  EXPECT_EQ(engine.result_stars, 0);  // out of time
}

TEST_F(EngineTest, ASummonFightsForItsSummonerAndGoesWithTheWave) {
  engine.enter(stage(4, {hero(1)}, 3));
  Unit* axe = engine.unit_list[0];
  Unit& wolf = engine.UnitCreate(hero(101), emCampPlayer, {.estimate_rank = true});
  engine.summonUnit(wolf, {100, 0}, axe);
  EXPECT_EQ(wolf.state, emUnitState_Birth);
  Unit* monster = engine.alive(emCampEnemy)[0];
  // Only the health that was left counts as damage: 10 of the 10000 dealt, credited to the
  // player's total through the wolf.
  monster->hp = 10;
  monster->takeDamage({.amount = 1e4, .source = &wolf});
  wolf.die(engine.alive(emCampEnemy)[0]);
  EXPECT_EQ(engine.alive(emCampEnemy)[0]->mp, 0);  // a summon pays nothing
  killAll(emCampEnemy);
  engine.tick();
  EXPECT_EQ(engine.getPlayerTotalDamage(), 10);
  // The summon fought for the team but has no entry of its own in the report.
  EXPECT_EQ(engine.exitReport(resultVictory).self_heroes.size(), 1u);
}

TEST_F(EngineTest, InACrusadeTimeKillsEverybody) {
  BattleSetup setup = stage(-3, {hero(1)});
  setup.mode = BattleMode::Crusade;
  setup.enemies = {hero(2)};
  engine.enter(setup);
  engine.time_limit = tick_interval;
  engine.tick();
  BattleExit exit = engine.exitReport(resultTimeOut);
  EXPECT_EQ(exit.self_heroes[0].hp_perc, 0);
  EXPECT_EQ(exit.oppo_heroes[0].hp_perc, 0);
}

TEST_F(EngineTest, APartOfABossPlaysItsActionsAndLeavesWhenItDies) {
  engine.enter(stage(4, {hero(1)}));
  // An unknown id gives null here, where enter() throws.
  EXPECT_EQ(engine.createNpc(99, false, nullptr), nullptr);
  Npc* part = engine.createNpc(1, false, nullptr);
  EXPECT_EQ(part->position, (Point{629, 103}));
  int finished = 0;
  part->onActionFinished.replace([&](const auto&) { ++finished; });
  part->setAction("Roar");
  for (int i = 0; i < 8; ++i) part->update(tick_interval);
  EXPECT_EQ(finished, 0);
  // The ninth update completes the action and starts the count anew, so action_elapsed is one
  // interval, not nine.
  part->update(tick_interval);
  EXPECT_EQ(finished, 1);
  EXPECT_DOUBLE_EQ(part->action_elapsed, tick_interval);
  part->die();
  engine.tick();
  EXPECT_TRUE(engine.npc_list.empty());
}

TEST_F(EngineTest, ALoggedBattleTellsOfEveryTickAndDraw) {
  // Switched on before enter(), because the log has to open with the seeding, ahead of the first
  // tick.
  engine.do_battle_log = true;
  engine.enter(stage(4, {hero(1)}));
  engine.tick();
  EXPECT_EQ(engine.battleLog.find("srand(1)\n"), 0u);
  EXPECT_NE(engine.battleLog.find("---\ntick 1\n[+]Axe*1L10\tHP:360/360\tMP:0\t"), std::string::npos);
  engine.do_battle_log = false;
}

}  // namespace qv::battle
