// What a skill does at an attack frame: missiles, areas, and the hit on each unit.
#include <algorithm>
#include <cmath>

#include "battle/engine.h"

namespace qv::battle {

namespace {
constexpr double cha_scale = 0.09;  // from animation units to battle units
// Used by baseLaunchPoint when the skill has no next_event, so a launch point exists even outside
// an attack frame.
constexpr AttackFrame withoutEvent{0, 75, 0};
}  // namespace

// The point is an offset from the centre of the area, with positive x pointing forward; strikeArea
// mirrors it before the call. arg1 is the radius or the rectangle's length, arg2 the rectangle's
// full width. Borders count as inside.
bool Skill::testPointInShape(Point point, AreaShape shape, double arg1, double arg2) {
  bool inReach = qvpLengthSQ(point) <= arg1 * arg1;
  switch (shape) {
    case AreaShape::Rectangle:
      // The rectangle begins at the centre and runs forward. With arg1 100 and arg2 40, (60, 20)
      // is inside, while (60, 21) and (-1, 0) are not.
      return point.x >= 0 && point.x <= arg1 && std::abs(point.y) <= arg2 / 2;
    case AreaShape::Circle:
      return inReach;
    case AreaShape::HalfCircle:
      return inReach && point.x >= 0;
    case AreaShape::QuarterCircle:
      // Comparing |y| with x leaves 45 degrees on either side of the facing: (30, 30) passes if
      // the radius allows it, (30, 31) does not.
      return inReach && std::abs(point.y) <= point.x;
    case AreaShape::Unknown:
      break;
  }
  return false;
}

void Skill::baseOnAttackFrame() {
  BattleEngine& engine = caster.engine;
  // Ends the freeze that Unit::baseCastManualSkill began. Clearing the flag keeps later frames of
  // the same cast from unfreezing the engine again.
  if (caster.manually_casting) {
    engine.unfreeze();
    caster.manually_casting = false;
  }
  ++attack_counter;
  // Random skills draw a new target at each frame; others keep theirs until it is missing or dead.
  // The search may find nobody, and then the frame gives no mana and no step forward.
  if (info->targetType == TargetType::Random || !target || !target->isAlive()) selectTarget(nullptr);
  if (!target) return;
  strike();
  // Granted once per frame, however many units the strike reached and even if it was dodged.
  caster.setMP(caster.mp + info->gainMp * engine.mp_bonus);
  caster.position.x += info->moveForward * caster.direction;
}

// Needs a target: the branch without a missile reads its position unchecked.
void Skill::strike() {
  BattleEngine& engine = caster.engine;
  switch (info->trackType) {
    case TrackType::Projectile:
      engine.addProjectile(createProjectile());
      break;
    case TrackType::Chain:
      engine.addChain(createChain());
      break;
    case TrackType::None:
      takeEffectAt(target->position);
      break;
    case TrackType::Unknown:
      engine.report("Unkonwn Track Type: '" + std::string(info->skillName) + "'");
  }
}

LaunchPoint Skill::baseLaunchPoint() {
  const AttackFrame& event = next_event ? *next_event : withoutEvent;
  // The x scale carries the sign of the facing, so the offset is mirrored for a caster that looks
  // left: X = 100 at unit scale 1 becomes -9.
  Point scale = qvpMult(caster.getRuntimeScale(), caster.getUnitScale() * cha_scale);
  return {{caster.position.x + event.X * scale.x, caster.position.y}, event.Y * scale.y};
}

Projectile* Skill::baseCreateProjectile() {
  return target ? &caster.engine.ProjectileCreate(*this) : nullptr;
}

Chain* Skill::baseCreateChain() {
  if (!target) return nullptr;
  Chain& chain = caster.engine.ChainCreate(*this);
  // The first jump happens here, before strike passes the chain to the engine.
  chain.jump();
  return &chain;
}

Buff* Skill::baseCreateBuff(Unit& unit) {
  return info->buff_info ? &caster.engine.BuffCreate(*info->buff_info, unit, caster) : nullptr;
}

// An origin of Self overrides the location passed in. With an origin of None the skill reaches
// just its target, and the location merely places the point effect, which plays whether or not
// anybody was hit.
void Skill::baseTakeEffectAt(Point location, Entity* source) {
  if (info->aoeOrigin == AreaOrigin::Self) location = caster.position;
  Point centre{location.x + info->xShift * caster.direction, location.y};
  if (info->aoeOrigin == AreaOrigin::None) {
    if (target) takeEffectOn(*target, source);
  } else {
    strikeArea(centre);
  }
  if (caster.engine.view && !info->pointEffect.empty()) {
    caster.engine.view->playEffectOnScene(info->pointEffect, centre,
                                          {static_cast<double>(caster.direction), 1}, 0, info->pointZorder);
  }
}

void Skill::strikeArea(Point centre) {
  BattleEngine& engine = caster.engine;
  // The affected camp can contain the caster. It is left out of its own AD and AP areas but stays
  // in those that heal or only lay buffs.
  bool sparesCaster = info->damageType == DamageType::AD || info->damageType == DamageType::AP;
  for (Unit* unit : engine.foreachAliveUnit(affectedCamp())) {
    if (sparesCaster && unit == &caster) continue;
    if (info->aoeShape == AreaShape::Unknown) {
      engine.report("Unkonwn AOE Type: '" + std::string(info->skillName) + "', spelling mistake?");
      continue;
    }
    Point offset = qvpSub(unit->position, centre);
    // Turns the offset into the caster's view: for a caster facing left, a unit 40 to its left
    // gets x = 40, which is in front.
    offset.x *= caster.direction;
    if (testPointInShape(offset, info->aoeShape, info->shapeArg1, info->shapeArg2)) takeEffectOn(*unit);
  }
}

double Skill::basePower(Entity& /*source*/, Unit& /*unit*/) {
  // With plusRatio 0.5, an attribute of 200 and basicNum 30 the power is 130. Without a plusAttr
  // it is basicNum alone.
  return (info->plusAttr ? info->plusRatio * caster.attribs[*info->plusAttr] : 0) + info->basicNum;
}

double Skill::baseGetDamage(Unit& unit, const Damage& damage) {
  return unit.takeDamage(damage);
}

// An empty result means that the effect did not land, and then buff, knock and impact effect are
// skipped as well. A heal or a pure buff lands with damage 0.
HitResult Skill::baseTakeEffectOn(Unit& unit, Entity* source) {
  if (!source) source = &caster;
  // An enchanted friend still reaches who casts by hand.
  bool beyondReach = unit.manually_casting && source->camp != unit.camp;
  // While a unit casts by hand, sources of another camp cannot affect it.
  if (!unit.isAlive() || unit.has(ControlEffect::invulnerable) || beyondReach) return {};

  double strength = power(*source, unit);
  HitResult result{true, 0};
  if (info->damageType == DamageType::Heal) {
    heal(unit, strength);
  } else if (info->damageType != DamageType::None) {
    if (dodges(unit)) return {};
    result.damage = hit(unit, strength);
    // A blow that was fully absorbed counts as not landed, so it carries no buff and no knock.
    if (result.damage == 0) return {};
  }
  // A refused buff also cancels the knock, but the impact effect still plays.
  if (layBuff(unit)) knock(unit);
  if (unit.actor && !info->impactEffect.empty())
    unit.actor->addEffect(info->impactEffect, info->impactZorder);
  return result;
}

void Skill::heal(Unit& unit, double strength) {
  // HEAL is a percentage and applies to health alone: strength 200 with HEAL 25 restores 250
  // health, or 200 mana.
  double bonus = info->affectMp ? 0 : caster.attribs[Attribute::HEAL];
  double amount = strength * (1 + bonus / 100);
  if (caster.engine.do_battle_log) {
    caster.engine.btlog("%s: %s ++> %s (+%d)", display().c_str(), caster.display().c_str(),
                        unit.display().c_str(), static_cast<int>(amount));
  }
  unit.takeHeal(amount, info->affectMp ? DamageField::mp : DamageField::hp, &caster);
}

bool Skill::dodges(const Unit& unit) {
  // These tests come before the random draw, so blows that cannot be dodged consume no random
  // number.
  if (info->damageType != DamageType::AD || info->noDodge) return false;
  double dodge = std::max(0.0, unit.attribs[Attribute::DODG] - caster.attribs[Attribute::HIT]);
  // Only dodge in excess of the caster's hit counts, with diminishing returns: DODG 60 against HIT
  // 10 gives 50 / 150, one third. The ratio stays below 1 however large the excess is.
  if (!(dodge / (100 + dodge) > caster.engine.rand())) return false;
  if (caster.engine.do_battle_log) {
    caster.engine.btlog("%s: %s --> %s (Miss!)", display().c_str(), caster.display().c_str(),
                        unit.display().c_str());
  }
  unit.popupWord("dodge", true);
  // The hook belongs to the attacker, not to the unit that dodged.
  const UnitOperations* scripted = caster.operationsIfAny();
  if (scripted && scripted->onHitMiss) scripted->onHitMiss(*this);
  return true;
}

double Skill::hit(Unit& unit, double strength) {
  BattleEngine& engine = caster.engine;
  if (engine.do_battle_log) {
    engine.btlog("%s: %s --> %s (-%d)", display().c_str(), caster.display().c_str(), unit.display().c_str(),
                 static_cast<int>(strength));
  }
  DamageField field = info->affectMp ? DamageField::mp : DamageField::hp;
  double damage = getDamage(unit, {.amount = strength,
                                   .damage_type = info->damageType,
                                   .field = field,
                                   .source = &caster,
                                   .coefficient = 1,
                                   .crit_mod = info->critPercent / 100});
  if (unit.actor && unit.buffImpactEffect) {
    const BuffInfo& buff = unit.buffImpactEffect->info;
    unit.actor->addEffect(buff.impactEffect, buff.impactEffectZorder);
  }
  // Leech follows the damage really dealt and shrinks as the victim's level rises. Damage 500, LFS
  // 50, level 100 and lfsPercent 100 give 500 * 50 / 250 = 100. It returns to the field that was
  // drained, and amounts up to 1 are dropped.
  if (damage > 0 && info->lfsPercent > 0) {
    double steal = caster.attribs[Attribute::LFS];
    double amount = damage * steal / (100 + steal + unit.level) * info->lfsPercent * 0.01;
    if (amount > 1) {
      if (engine.do_battle_log) {
        engine.btlog("  %s leeches %d %s form %s", caster.display().c_str(), static_cast<int>(amount),
                     info->affectMp ? "mp" : "hp", unit.display().c_str());
      }
      caster.takeHeal(amount, field);
    }
  }
  return damage;
}

// Returns whether the knock may follow. That is true as well when there is no buff to lay or the
// blow has killed the unit; only a refused buff gives false.
bool Skill::layBuff(Unit& unit) {
  if (!unit.isAlive() || info->buffId <= 0 || !info->buff_info) return true;
  Buff::Verdict verdict = Buff::checkAddBuff(*info->buff_info, level, unit);
  if (verdict == Buff::Verdict::Taken) {
    if (Buff* buff = createBuff(unit)) unit.addBuff(*buff);
    return true;
  }
  unit.popupWord(verdict == Buff::Verdict::Resisted ? "resist" : "miss", true);
  return false;
}

void Skill::knock(Unit& unit) {
  if (info->knockUp <= 0 && info->knockBack <= 0) return;
  double way = unit.position.x - caster.position.x;
  // Pushes away from the caster; at equal x the caster's facing decides. A unit at 250 hit from
  // 300 with knockBack 40 gets -40.
  int direction = way > 0 ? 1 : way < 0 ? -1 : caster.direction;
  unit.knockup(info->knockUp, {direction * info->knockBack, 0});
}

}  // namespace qv::battle
