#pragma once

#include "battle/setup.h"

// What follows the end of a battle on the screen: the message to the server, the rewards once it has agreed,
// and the way to the result screen.
namespace qv::ui {

class BattleScene;

void endBattle(BattleScene& scene, const battle::BattleExit& exit, bool playerLeft);

}  // namespace qv::ui
