/*
 * Checks that heroes who gain experience shortly after one another are asked about in a single
 * request, and that the client then has the power the server reckons.
 */
#include "game.h"

namespace qv {
namespace {

// One question for all who have grown, once none has for a while.
TEST_F(GameTest, HeroesWhoHaveGrownLearnTheirNewPower) {
  signIn();
  for (int hero : {2, 3}) theirs().addHero(hero);
  signIn();
  std::map<int, int> before;
  const auto teach = [&](int hero) {
    before[hero] = player.getHero(hero)->gs();
    // Both sides get the same experience, or the powers compared at the end would differ.
    for (Player* who : {&player, &theirs()}) who->getHero(hero)->addExp(*who, 500);
    ASSERT_GT(player.getHero(hero)->level(), 2);
  };
  teach(2);
  // Too short a wait. The second hero starts it anew, so nothing is sent 3 seconds after the first
  // one, but 2.5 after the second.
  UpdateEventSystem(1.5);
  teach(3);
  UpdateEventSystem(1.5);
  EXPECT_EQ(openRequests(), 0);
  UpdateEventSystem(1);
  EXPECT_EQ(openRequests(), 1);
  ASSERT_TRUE(settle());
  for (const auto& [hero, power] : before) {
    EXPECT_GT(player.getHero(hero)->gs(), power);
    EXPECT_EQ(player.getHero(hero)->gs(), theirs().getHero(hero)->gs());
  }
  UpdateEventSystem(5);
  EXPECT_EQ(openRequests(), 0);
}

}  // namespace
}  // namespace qv
