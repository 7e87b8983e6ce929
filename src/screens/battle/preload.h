#pragma once

#include <string_view>

#include "battle/unit.h"

// Loads what a battle will show before it is needed, so that nothing stalls in the middle of a fight.
namespace qv::ui {

// The effects and missiles of all skills of a unit.
void preload(const battle::Unit& unit);
// A figure by the name of its animation, or by the unit that looks so.
void PreloadPuppetRcs(std::string_view resource);
void PreloadPuppetRcsByUnitId(int unitId);
// An effect by its file name; anything that is no animation is skipped.
void preloadEffect(std::string_view name);

}  // namespace qv::ui
