/*
 * Replaces the target choice, attack frame and effect of one skill without calling base. The
 * corpse that selectTarget finds is kept as the skill's target, the attack frame strikes at its
 * place, and takeEffectOn turns it into a summoned unit on the caster's side.
 */
#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int skeletonWarrior = 111;

// The fresh corpse that fell into the ranks last, whosever it is.
Unit* findCorpse(const BattleEngine& engine) {
  constexpr double fresh = 5;  // seconds
  Unit* corpse = nullptr;
  for (Unit* unit : engine.unit_list) {
    if (unit->state == emUnitState_Dead && unit->hasCorpse && unit->action_elapsed < fresh) corpse = unit;
  }
  return corpse;
}

void raise(Unit& necromancer, Unit& corpse) {
  // The corpse is used up first, so that it can't be found or raised a second time.
  corpse.hasCorpse = false;
  if (corpse.actor) corpse.actor->setVisible(false);
  HeroRecord proto;
  proto.tid = skeletonWarrior;
  proto.level = corpse.level;
  UnitConfig config;
  config.is_monster = config.estimate_rank = config.estimate_skill = true;
  Unit& skeleton = necromancer.engine.UnitCreate(proto, necromancer.camp, config);
  skeleton.direction = necromancer.direction;
  necromancer.engine.summonUnit(skeleton, corpse.position, &necromancer);
}

}  // namespace

// Raises a skeleton warrior from a corpse.
void Necromancersr(Unit& unit) {
  Skill* skill = unit.skill("Necromancersr_atk2");
  if (!skill) return;
  SkillOperations& operations = skill->operations();
  // Lets the cast go ahead without a corpse; the attack frame then does nothing.
  operations.target_selector.replace([](const auto& /*base*/) { return true; });
  operations.selectTarget.replace(
      [&unit, skill](const auto& /*base*/, Unit*) { return skill->target = findCorpse(unit.engine); });
  operations.onAttackFrame.replace([skill](const auto& /*base*/) {
    if (skill->target) skill->takeEffectAt(skill->target->position);
  });
  operations.takeEffectOn.replace([&unit](const auto& /*base*/, Unit& corpse, Entity*) {
    // Units with no corpse left are passed over with an empty result.
    if (!corpse.hasCorpse) return HitResult();
    raise(unit, corpse);
    return HitResult{true, 0};
  });
}

}  // namespace qv::battle::heroes
