#pragma once

#include "battle/setup.h"
#include "core/message.h"

namespace qv {

// What the server is told at the end of a battle. The type of the message is that of the request: each mode
// has its own.
Message battleExitMessage(const battle::BattleExit& exit);

}  // namespace qv
