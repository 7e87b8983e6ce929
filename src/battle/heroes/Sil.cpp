#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Burns energy with her third skill.
void Sil(Unit& unit) {
  if (Skill* curse = unit.skill("Sil_atk3")) burnMana(*curse);
}

}  // namespace qv::battle::heroes
