#pragma once

// Tells what a new level of the team has opened, each feature once: at once, or after a battle when its
// result is shown.
namespace qv::unlocks {

void load();

}  // namespace qv::unlocks
