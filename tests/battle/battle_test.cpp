// Whole battles: the same set-up, seed and operations give the same end, however they are run.
#include "battle/fixture.h"

namespace qv::battle {

TEST_F(BattleTest, ComesOutTheSameForOneSeedAndOtherwiseForAnother) {
  auto fight = [&](std::int64_t seed) {
    enterArena({hero(1), hero(2), hero(3), hero(10), hero(54)},
               {hero(1), hero(2), hero(3), hero(19), hero(54)}, seed);
    engine.run();
    return std::pair(engine.exitReport(resultVictory).self_heroes,
                     engine.exitReport(resultVictory).oppo_heroes);
  };
  auto first = fight(7);
  EXPECT_NE(fight(8), first);
  EXPECT_EQ(fight(7), first);
}

}  // namespace qv::battle
