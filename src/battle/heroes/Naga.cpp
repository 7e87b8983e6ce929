#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Only an awakened Naga fights in her own way, and no hero is awakened so far.
void Naga(Unit& /*unit*/) {}

}  // namespace qv::battle::heroes
