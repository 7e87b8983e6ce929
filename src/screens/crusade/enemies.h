#pragma once

#include <vector>

#include "core/message.h"
#include "screens/prepare/fight.h"

// Whom the player meets at the fights of the crusade. The server names those of the present fight and of the
// ones to come; who was beaten, this device remembers.
namespace qv::ui::crusade {

struct Enemy {
  int id = 0, level = 1, stars = 1, rank = 1;
  battle::CarriedState dyna;
};
// The enemies of a fight from a `tbc_enemy`, the fallen among them.
std::vector<Enemy> enemiesOf(int fight, const Message& reply);
// Those who still stand, as they go into the battle.
Opponents opponentsOf(const Message& reply);

// Keeps them for the time when they are beaten.
void rememberEnemies(int fight, const Message& reply);

}  // namespace qv::ui::crusade
