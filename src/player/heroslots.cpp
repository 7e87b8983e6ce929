/*
 * Works out what one equipment slot shows: a worn item settles it, otherwise the planned item is
 * looked for in the bag, then tried as a craft.
 */
#include "player/heroslots.h"

#include "player/gamerules.h"
#include "tables/items.h"
#include "tables/parameter.h"

namespace qv {

HeroSlot getHeroEquipState(const Player& player, const Hero& hero, int slot) {
  if (hero.hasEquipment(slot)) return {hero.getEquipid(slot), SlotState::isEquiped, true};
  const int planned = hero.plannedItem(slot);
  if (planned == 0) return {};
  auto item = itemProfile(planned);
  const bool levelEnough = !item || hero.level() >= item->levelRequirement;
  // One that an earlier slot waits for is not there for this one, too.
  int spokenFor = 0;
  // With two in the bag and empty slots 1, 2 and 4 all planning that item, slot 4 finds spokenFor
  // at 2; 2 > 2 fails, so it goes on to crafting.
  for (int earlier = 1; earlier < slot; ++earlier)
    spokenFor += !hero.hasEquipment(earlier) && hero.plannedItem(earlier) == planned;
  if (player.getEquipAmount(planned) > spokenFor) {
    return {planned, levelEnough ? SlotState::canWear : SlotState::cannotwear, levelEnough};
  }
  return {planned, canMakeEquip(player, planned) ? SlotState::canCraft : SlotState::notHave, levelEnough};
}

bool canAdvance(const Hero& hero) {
  return hero.rank() < parameter::unit_max_rank && hero.canUpgrade();
}

}  // namespace qv
