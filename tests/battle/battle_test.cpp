// Whole battles: the same set-up, seed and operations give the same end, however they are run.
#include "battle/fixture.h"

namespace qv::battle {

namespace {

// A player on a screen: taps every ultimate that lights up and leads the heroes on after each wave.
class Player : public BattleView {
 public:
  // The engine keeps a plain pointer to this view, so the Player must outlive the play; its
  // destructor leaves the engine headless again.
  explicit Player(BattleEngine& engine) : engine(engine) { engine.view = this; }
  ~Player() override { engine.view = nullptr; }

  void showNextButton() override { waveWon = true; }

  void play(double frameTime) {
    // Between waves the engine is not running, so waveWon keeps the loop alive until nextBattle()
    // has started the next wave.
    while (engine.running || waveWon) {
      if (waveWon) {
        waveWon = false;
        engine.battleSupply();
        engine.nextBattle();
      }
      for (size_t i = 0; i < engine.unit_list.size() && engine.running; ++i) {
        Unit& unit = *engine.unit_list[i];
        if (unit.camp == emCampPlayer && unit.isHero() && unit.can_cast_manual) {
          engine.manuallyCastSkill(unit);
          // Frames shorter than a tick can pass without one while the flag is still set; cleared
          // here, one readiness gives one entry in the log.
          unit.can_cast_manual = false;
        }
      }
      engine.update(frameTime);
    }
  }

 private:
  BattleEngine& engine;
  bool waveWon = false;
};

}  // namespace

class WholeBattleTest : public BattleTest {
 protected:
  static BattleSetup campaign(std::int64_t seed) {
    BattleSetup setup;
    setup.stage_id = 4;
    setup.seed = seed;
    for (int id : {1, 2, 3, 10, 54}) setup.heroes.push_back(hero(id));
    return setup;
  }
};

TEST_F(WholeBattleTest, ComesOutTheSameForOneSeedAndOtherwiseForAnother) {
  auto fight = [&](std::int64_t seed) {
    enterArena({hero(1), hero(2), hero(3), hero(10), hero(54)},
               {hero(1), hero(2), hero(3), hero(19), hero(54)}, seed);
    engine.run();
    return endOf(engine);
  };
  const std::string first = fight(7);
  EXPECT_NE(fight(8), first);
  // The third fight reuses the engine after two others, so state they leave behind would show
  // here.
  EXPECT_EQ(fight(7), first);
}

TEST_F(WholeBattleTest, PlayedByHandInAnyFrameTimeReplaysHeadless) {
  // Each frame time brings its own seed too: 16, 100 and 125 after truncation.
  for (double frameTime : {1.0 / 60, 0.1, 0.125}) {
    BattleSetup setup = campaign(static_cast<std::int64_t>(frameTime * 1000));
    std::string played;
    {
      Player player(engine);
      engine.enter(setup);
      player.play(frameTime);
      played = endOf(engine);
      EXPECT_GT(engine.result_stars, 0);
      setup.operations = engine.getOprationList();
    }
    EXPECT_GT(setup.operations->size(), 3u);
    engine.enter(setup);
    engine.run();
    EXPECT_EQ(endOf(engine), played) << frameTime;
  }
}

TEST_F(WholeBattleTest, SurvivesEveryDamagedLog) {
  BattleSetup setup = campaign(5);
  {
    Player player(engine);
    engine.enter(setup);
    player.play(0.1);
  }
  const std::vector<std::int64_t> log = engine.getOprationList();
  BattleRandom noise;
  for (int round = 0; round < 300; ++round) {
    std::vector<std::int64_t> damaged = log;
    // Cuts the log to a length between 0 and its full size, given that rand() stays below 1.
    damaged.resize(static_cast<size_t>(noise.rand() * (log.size() + 1)));
    for (int i = 0; i < 20; ++i) {
      // Even rounds draw below 262144 = 4096 * 64, the range of a short entry with a tick under
      // 4096; odd rounds draw from 32 bits.
      auto word = static_cast<std::int64_t>(noise.rand() * (round % 2 == 0 ? 262144 : 4294967296));
      damaged.insert(damaged.begin() + static_cast<long>(noise.rand() * (damaged.size() + 1)), word);
    }
    setup.operations = damaged;
    engine.enter(setup);
    engine.run();
    EXPECT_FALSE(engine.running);
  }
  EXPECT_FALSE(faults.empty());
  faults.clear();
}

TEST_F(WholeBattleTest, BattlesRunSideBySide) {
  BattleEngine other(smallTables());
  engine.enter(campaign(11));
  engine.run();
  const std::string alone = endOf(engine);
  engine.enter(campaign(11));
  other.enter(campaign(12));
  while (engine.running || other.running) {
    // The turns alternate, so state shared by the two engines could change the outcome against the
    // run alone. The battle that ends first is ticked on until the other is done.
    engine.tick();
    other.tick();
  }
  EXPECT_EQ(endOf(engine), alone);
}

}  // namespace qv::battle
