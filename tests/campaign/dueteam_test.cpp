#include "player/dueteam.h"

#include <gtest/gtest.h>

#include "tools/campaign/fight.h"

namespace campaign {
namespace {

// Whoever looks at a stage sees it as players do: it is won, and its waves last about as long as they should.
TEST(DueTeam, FightsAStageAsLongAsItIsMeantToLast) {
  qv::battle::BattleEngine engine;
  Tally all;
  for (int stage : {22, 48, 74, 100, 152, 204, 256}) {
    qv::battle::BattleSetup setup;
    setup.stage_id = stage;
    for (const qv::Hero& hero : qv::dueTeam({1, 8, 12, 2, 4}, stage))
      setup.heroes.push_back(battleHero(hero));
    all.add(fight(engine, setup));
  }
  EXPECT_EQ(all.won, all.fights);
  EXPECT_NEAR(all.seconds / all.waves, 24, 4);
}

}  // namespace
}  // namespace campaign
