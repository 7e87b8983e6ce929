#include "battle/heroes/icedragon.h"

namespace qv::battle::heroes {

// Slows with its first breath, freezes with the second, and breaks the ice with the third.
void SilverDragon(Unit& unit) {
  constexpr int deepFrost = 113;
  breatheFrost(unit,
               {.name = "SilverDragon", .strips = [](const Unit&) { return true; }, .onSlowed = deepFrost});
}

}  // namespace qv::battle::heroes
