#pragma once

#include "core/value.h"

namespace qv::battle {

class BattleEngine;

// How a battle stands, for developers who look into it: its clock, its units and what they are doing.
Value battleState(const BattleEngine& engine);

}  // namespace qv::battle
