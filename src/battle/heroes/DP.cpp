#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// One spirit strikes a random enemy. Answers what it took.
double sendSpirit(Skill& ultimate) {
  Unit* usual = ultimate.target;
  InfoChange change(ultimate);
  change->buffId = 0;
  change->damageType = DamageType::AP;
  change->targetCamp = change->affectedCamp = -1;
  change->targetType = TargetType::Random;
  Unit* victim = ultimate.selectTarget(nullptr);
  if (victim) showThread(ultimate.caster, *victim, "eff_chain_spirit.cha");
  double taken = victim ? ultimate.takeEffectOn(*victim, &ultimate.caster).damage : 0;
  ultimate.target = usual;
  return taken;
}

}  // namespace

// While her ultimate lasts, spirits strike random enemies. They bring home half of what they took.
void DP(Unit& unit) {
  Skill* ultimate = unit.skill("DP_ult");
  if (!ultimate) return;
  prepareBuffs(*ultimate, [&unit, ultimate](Buff& spirits) {
    constexpr double interval = 0.375;
    constexpr double share = 0.5;
    spirits.operations().update.replace(
        [ultimate, &spirits, wait = interval](const auto& base, double dt) mutable {
          for (wait -= dt; wait <= 0; wait += interval) spirits.count += sendSpirit(*ultimate);
          base(dt);
        });
    spirits.operations().onRemoved.replace([&unit, &spirits](const auto& base) {
      unit.takeHeal(spirits.count * share, DamageField::hp, &unit);
      base();
    });
  });
}

}  // namespace qv::battle::heroes
