#pragma once

#include <string>

#include "battle/engine.h"
#include "core/message.h"
#include "player/battlerecords.h"

// Whether a battle went as the player's client claims: it is fought again, and the ends are compared to the
// digit.
namespace qv {

enum CheckResult { checkPass = 1, checkFail = 2, checkArenaWon = 3, checkArenaLost = 4 };

struct BattleVerdict {
  int result = checkFail;
  int seconds = 0;       // that the battle lasted
  bool tooFast = false;  // the client claims to have needed less than half of them
};

// The verdict on a battle that has come to its end.
BattleVerdict verdictOn(const battle::BattleEngine& engine, const Message& record, CheckMode mode);

// Fights the battle of a record. `afterTick` is called now and then while it runs. Throws when the record
// names what no table has.
BattleVerdict checkBattle(battle::BattleEngine& engine, Message& record, CheckMode mode,
                          const std::function<void()>& afterTick = {});

// "stage", "arena", "tbc", "guild" or "excav".
const char* checkModeName(CheckMode mode);

// The line that tells of a check: who fought whom, and how it ended.
std::string checkLine(const Message& record, CheckMode mode, const BattleVerdict& verdict);

}  // namespace qv
