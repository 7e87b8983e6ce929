#pragma once

#include "battle/setup.h"
#include "screens/battle/outcome.h"

// What follows the end of a battle on the screen: the message to the server, the rewards once it has agreed,
// and the way to the result screen.
namespace qv::ui {

class BattleScene;

// Tells of a higher team level that no result screen can tell of, and of what it has opened.
void tellNewLevel(int levelBefore);

void endBattle(BattleScene& scene, const battle::BattleExit& exit, bool playerLeft);
// The fanfare or the lament that the battle ended with goes on for half a minute, unless the player does.
void stopBattleSound();

// A fight in which the game is closed never gets there, or the server never hears of its end. It counts as
// lost, or as never begun where heroes carry their wounds. The player hears of it when he is back in the hub.
void rememberFight(battle::BattleMode mode);
void tellOfBrokenFight();

}  // namespace qv::ui
