#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Her rows say all that she does.
void CM(Unit& /*unit*/) {}

}  // namespace qv::battle::heroes
