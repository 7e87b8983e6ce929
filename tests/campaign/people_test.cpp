/*
 * Lets simulated players with different tap delays and habits play the beginning of the campaign.
 * The first test fights stage 1 directly, the others read the diary that `live` keeps of several
 * days. The limits are counts of tries, days and stars, so a change in balance shows here first.
 */
#include "tools/campaign/people.h"

#include <gtest/gtest.h>

#include <map>

#include "player/hero.h"

namespace campaign {
namespace {

// The hand is the shortest and longest delay of a tap in seconds. The slowest, 10 to 15 s, still
// has to earn one star, the others three.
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
      EXPECT_GT(fought.firstTap, 0);
      EXPECT_LE(fought.firstTap, 10);
    }
  }
}

// When one of these fails after a change to battles, items or rewards, the campaign wants to be fitted anew:
// tools/battletables/fit.py does it.
TEST(FirstEvenings, AreNotLostByThoseWhoTapLate) {
  qv::battle::BattleEngine engine;
  for (int seed = 1; seed <= 4; ++seed) {
    const Diary diary = live(habits[careless], 1, seed);
    for (int stage : {2, 3}) {
      // The fight is repeated with the heroes he had on arriving at the stage, but with the
      // slowest hand.
      const qv::battle::BattleSetup setup{
          .seed = seed, .stage_id = stage, .heroes = diary.arrivals.at(stage)};
      EXPECT_EQ(fight(engine, setup, {10, 15}).won, 1) << "stage " << stage << ", seed " << seed;
    }
  }
}

TEST(FirstEvenings, LeadEverybodyOn) {
  const int lastOfChapter = 18, newcomers = 4;
  for (const Habit& habit : habits) {
    SCOPED_TRACE(habit.name);
    std::map<int, int> tries;
    int won = 0, stubborn = 0;  // stages of the campaign
    for (int seed = 1; seed <= newcomers; ++seed) {
      const Diary diary = live(habit, 3, seed);
      const int day = diary.dayOf(lastOfChapter);
      EXPECT_TRUE(day == 1 || day == 2) << "seed " << seed;
      for (const Day& evening : diary.days) {
        EXPECT_FALSE(evening.won.empty());
        EXPECT_EQ(evening.helpless, 0) << "something in reach makes heroes stronger";
        for (int stage : evening.won) {
          // Numbers above 10000 are not stages of the campaign and would distort the share of
          // stubborn ones.
          if (stage > 10000) continue;
          ++won;
          stubborn += diary.triesFor(stage) > (habit.searches ? 3 : 5);
          tries[stage] += diary.triesFor(stage);
        }
      }
    }
    // Whole division: 72 stages won allow 72 / 20 = 3 stubborn ones to those who search and 7 to
    // the rest.
    EXPECT_LE(stubborn, won / (habit.searches ? 20 : 10))
        << "stages that took more tries than he has patience";
    // The tries of all four newcomers are added up, so 24 is six for each on average.
    for (const auto& [stage, all] : tries) EXPECT_LE(all, 6 * newcomers) << "stage " << stage;
  }
}

}  // namespace
}  // namespace campaign
