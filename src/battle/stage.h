#pragma once

namespace qv::battle {

class BattleEngine;

// What a few stages need at the start of a wave beyond their rows: mana for a hero or a boss, immunities, a
// boss that stands at a fixed point, heroes of one gender alone.
void runStageScript(BattleEngine& engine);

}  // namespace qv::battle
