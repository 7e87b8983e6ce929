/*
 * Plays simulated players against one stage, one raid and the arena, and checks that the results
 * hang together. Stage 60 is graded twice and the win levels are compared; the raid hands what one
 * attack leaves to the next; the arena is bred twice and its ranking compared with the one before.
 * Both later tests carry state from step to step, so their order counts.
 */
#include "tools/campaign/bots.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "core/datatable.h"
#include "tools/campaign/generations.h"

namespace campaign {
namespace {

TEST(Bots, AreGradedByTheLevelAtWhichTheyWin) {
  const int monsters = qv::lookupDataTable("Stage", "Monster Level", 60).integer();
  const std::vector<double> weak = gradeStage(60, 1), strong = gradeStage(60, 5);
  const auto [lowest, highest] = std::minmax_element(weak.begin(), weak.end());
  EXPECT_GT(*lowest, 1);
  EXPECT_LE(*highest, 2 * monsters);
  EXPECT_GT(spreadOf(weak).mean, spreadOf(strong).mean);
  EXPECT_THROW(gradeStage(9999, 1), std::runtime_error);
}

TEST(Bots, WearAWaveDownAttackByAttack) {
  constexpr int raid = 40001, level = 60, stars = 5;
  std::optional<WaveHealth> left;
  double total = 0, gone = 0;
  int attacks = 0;
  // `attacks` is counted in the loop header, so the assertion inside ends a raid that never lets
  // half of the bots pass.
  for (int passes = 0; passes < botCount / 2; ++attacks) {
    ASSERT_LT(attacks, 20);
    const Attrition cycle = attackRaid(raid, 1, level, stars, left);
    // Full health is summed once, after the first cycle, while `left` is still empty; later damage
    // is measured against that sum.
    if (!left) {
      for (const auto& slot : cycle.next) total += slot.SumHP;
    }
    gone += cycle.damage;
    double stays = 0;
    for (const auto& slot : cycle.next) stays += slot.HP;
    EXPECT_NEAR(stays, total - gone, 1);
    left = cycle.next;
    passes = cycle.passes;
  }
  EXPECT_GT(attacks, 1);
}

TEST(Bots, ArenaTeamsBreedAndTheBestStay) {
  Generations arena(80, 1);
  arena.breedAndFight();
  arena.settle();
  // A copy, since the second round changes the ranking in place.
  const std::vector<ArenaTeam> before = arena.teams();
  arena.breedAndFight();
  const std::vector<ArenaTeam>& teams = arena.teams();
  ASSERT_EQ(teams.size(), 30u);
  EXPECT_TRUE(std::is_sorted(teams.begin(), teams.end(), [](const auto& first, const auto& second) {
    return first.score > second.score;
  }));
  int newcomers = 0;
  for (int rank = 1; rank <= 30; ++rank) {
    const ArenaTeam& team = teams[static_cast<size_t>(rank) - 1];
    EXPECT_EQ(std::set<int>(team.heroes.begin(), team.heroes.end()).size(), 5u);
    const auto old = std::find_if(before.begin(), before.end(),
                                  [&](const ArenaTeam& other) { return other.heroes == team.heroes; });
    const std::string movement = arena.movement(rank);
    if (old == before.end()) {
      EXPECT_EQ(movement, "new");
      ++newcomers;
    } else {
      // A team fifth before (index 4) and third now gives 4 + 1 - 3 = 2, written "+2"; a fall
      // brings its own minus sign.
      const auto risen = static_cast<int>(old - before.begin()) + 1 - rank;
      EXPECT_EQ(movement, risen == 0 ? "=" : (risen > 0 ? "+" : "") + std::to_string(risen));
    }
  }
  EXPECT_GT(newcomers, 0);
  EXPECT_LT(newcomers, 30);
}

}  // namespace
}  // namespace campaign
