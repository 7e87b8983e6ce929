#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Her fourth skill lets the basic attack bring energy. Awakened, she burns whomever it strikes.
void Lina(Unit& unit) {
  Skill* attack = unit.skill("Lina_atk");
  if (!attack) return;
  if (Skill* source = unit.skill("Lina_atk4")) {
    attack->operations().onAttackFrame.replace([&unit, source](const auto& base) {
      base();
      unit.takeHeal(source->info->scriptArg[1], DamageField::mp);
    });
  }
  Skill* awakening = unit.skill("Lina_awake");
  if (!awakening || !protoAwake(unit.proto)) return;
  attack->operations().takeEffectOn.replace([awakening](const auto& base, Unit& target, Entity* source) {
    HitResult result = base(target, source);
    if (Buff* buff = awakening->createBuff(target)) target.addBuff(*buff);
    return result;
  });
}

}  // namespace qv::battle::heroes
