#pragma once

#include <cstddef>
#include <functional>

#include "battle/engine.h"

namespace campaign {

// Does the work for each number below the count, side by side on all cores, with an engine for each core. An
// error ends it and comes out here.
void onAllCores(size_t count,
                const std::function<void(qv::battle::BattleEngine& engine, size_t number)>& work);

}  // namespace campaign
