/*
 * Fills the three slots of one ball manager and shows that a new ball pays for a skill only once
 * an update has ripened it.
 */
#include "battle/fixture.h"

namespace qv::battle {

TEST_F(BattleTest, ThreeRipeBallsOfTheRightKindsPayForAnElementSkill) {
  enterArena({hero(1)}, {hero(2)});
  Unit& holder = *engine.unit_list[0];
  EnergyBallManager balls(holder);
  const EnergyBallManager::Mix twoIceOneFire{2, 1, 0}, oneIceTwoFire{1, 2, 0};
  for (const char* kind : {"ice", "ice", "ice", "lightning"})
    balls.addEnergyBall(kind);  // the fourth is lost
  EXPECT_EQ(balls.getAvailableBalls(), 48);
  balls.update(tick_interval);
  balls.addEnergyBall("fire", 2);  // takes the place of a ripe one
  // An ice ball counts 16 and a fire ball 4, ripe or not: 48 was 3 * 16, and 36 is 2 * 16 + 4.
  EXPECT_EQ(balls.getAvailableBalls(), 36);
  EXPECT_FALSE(balls.canCastSkill(&twoIceOneFire));
  balls.consumeEnergyBall();
  EXPECT_TRUE(balls.isSlotsFull());

  balls.update(tick_interval);
  EXPECT_TRUE(balls.canCastSkill(&twoIceOneFire));
  EXPECT_FALSE(balls.canCastSkill(&oneIceTwoFire));
  EXPECT_TRUE(balls.canCastSkill(nullptr));  // asks for none
  holder.die();
  balls.consumeEnergyBall();
  EXPECT_TRUE(balls.isSlotsFull());
}

}  // namespace qv::battle
