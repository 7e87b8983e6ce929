/*
 * Lets a unit choose its foe and act on it, once for each update. The foe found by searchTarget
 * becomes the target, against which the skills are tested; without a castable skill the unit walks
 * or idles. Choosing a skill and walking go through hooks once a script has asked for operations.
 */
#include "battle/ai.h"

#include <limits>

#include "battle/engine.h"

namespace qv::battle {

namespace {

// Where to meet whom, along one side of the field. Foes who both stand beyond one edge meet at that edge, or
// each would drive the other on, ever farther away.
double meetingPoint(double own, double other, double least, double most) {
  if (own < least && other < least) return least;
  if (own > most && other > most) return most;
  return other;
}

}  // namespace

Destination::Destination(Unit& unit) : unit(&unit), position(unit.position) {}

AiOperations::AiOperations(Ai& ai)
    : findSkillToCast(own<&Ai::baseFindSkillToCast>(ai)), walkTo(own<&Ai::baseWalkTo>(ai)) {}

AiOperations& Ai::operations() {
  // Made at the first request; until then the base methods are called directly. New hooks start
  // out with those same methods.
  if (!replaced) replaced = std::make_unique<AiOperations>(*this);
  return *replaced;
}

void Ai::update() {
  Unit* foe = searchTarget();
  if (!foe) {
    owner.idle();
    return;
  }
  // Must be set before a skill is sought, since baseFindSkillToCast tests the skills against it.
  target = foe;
  Skill* skill = findSkillToCast();
  if (skill && skill->info->manual && owner.engine.isArenaFight()) {
    owner.castManualSkill();
  } else if (skill) {
    owner.castSkill(*skill, foe);
  } else if (owner.has(ControlEffect::building)) {
    owner.idle();
  } else {
    walkTo(*foe);
  }
}

Unit* Ai::searchTarget() const {
  Unit* nearest = nullptr;
  double smallest = std::numeric_limits<double>::infinity();
  const std::vector<Unit*>& foes = owner.engine.alive(owner.foecamp);
  // Going backwards and skipping equal distances lets the later unit win a tie.
  for (size_t i = foes.size(); i-- > 0;) {
    Unit* foe = foes[i];
    if (foe == &owner || foe->has(ControlEffect::untargetable)) continue;
    double distance = qvpDistanceSQ(foe->position, owner.position);
    if (distance >= smallest) continue;
    nearest = foe;
    smallest = distance;
  }
  return nearest;
}

Skill* Ai::baseFindSkillToCast() {
  if (owner.global_cd > 0) return nullptr;
  for (Skill* skill : owner.skill_list) {
    if (!skill->is_update || (!will_cast_manual_skill && skill == owner.manual_skill)) continue;
    if (skill->canCastWithTarget(target) && skill->willCast()) return skill;
  }
  return nullptr;
}

void Ai::baseWalkTo(Destination destination) {
  bool near = qvpDistanceSQ(owner.position, destination.position) <= owner.attack_range * owner.attack_range;
  // A unit outside the stage walks on even when its foe is in range.
  if (near && !owner.isOutOfStage()) {
    owner.idle();
  } else {
    const auto& field = owner.engine.stage_rect;
    const Point own = owner.position, other = destination.position;
    owner.walkTowards({meetingPoint(own.x, other.x, field.minX, field.maxX),
                       meetingPoint(own.y, other.y, field.minY, field.maxY)});
  }
}

}  // namespace qv::battle
