#include "tools/campaign/people.h"

#include <gtest/gtest.h>

#include "core/datatable.h"
#include "player/hero.h"

namespace campaign {
namespace {

TEST(FirstFight, SoonAsksForATapAndForgivesALateOne) {
  struct {
    Hand hand;
    int stars;
  } const cases[] = {{{0.5, 1}, 3}, {{2, 3}, 3}, {{10, 15}, 1}};
  qv::battle::BattleEngine engine;
  for (const auto& [hand, stars] : cases) {
    for (int seed = 1; seed <= 20; ++seed) {
      qv::battle::BattleSetup setup{.seed = seed, .stage_id = 1};
      for (int hero : {1, 2, 3}) setup.heroes.push_back(qv::battleHero(qv::newHeroRecord(hero)));
      const Tally fought = fight(engine, setup, hand);
      EXPECT_GE(fought.stars, stars) << "a tap after " << hand.slowest << " s, seed " << seed;
      EXPECT_LE(fought.firstTap, 10);
    }
  }
}

// When this fails after a change to battles, items or rewards, the campaign wants to be fitted anew: see
// tools/battletables/fit.py.
TEST(FirstEvenings, LeadEverybodyOn) {
  int ordinary = 0, stubborn = 0;
  for (int seed = 1; seed <= 4; ++seed) {
    const int lastOfChapter = 18;
    for (const Habit& habit : habits) {
      const Diary diary = live(habit, 3, seed);
      const int day = diary.dayOf(lastOfChapter);
      EXPECT_TRUE(day > 0 && day <= (habit.searches ? 2 : 3)) << habit.name << ", seed " << seed;
      if (!habit.searches) continue;
      for (const Day& evening : diary.days) {
        EXPECT_FALSE(evening.won.empty());
        EXPECT_EQ(evening.helpless, 0) << "something in reach makes heroes stronger";
        for (int stage : evening.won) {
          if (qv::lookupDataTable("Stage", "Key Stage", stage).flag()) continue;
          ++ordinary;
          stubborn += diary.triesFor(stage) > 3;
        }
      }
    }
  }
  EXPECT_LE(stubborn, ordinary / 20) << "ordinary stages that took a steady player more than three tries";
}

}  // namespace
}  // namespace campaign
