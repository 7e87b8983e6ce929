// Health and mana: damage, healing, death, and the buffs on a unit.
#include <algorithm>
#include <cmath>

#include "battle/engine.h"

namespace qv::battle {

void Unit::setHP(double value) {
  // The inner max keeps the upper bound from falling below the lower one, which std::clamp does
  // not allow. With a negative maximum the result is 0.
  hp = std::clamp(value, 0.0, std::max(0.0, attribs[Attribute::HP]));
}
void Unit::setMP(double value) {
  mp = std::clamp(value, 0.0, std::max(0.0, attribs[Attribute::MP]));
}

// Returns what was taken from health or mana, or 0 if the hit came to nothing. The amount passes
// through defence, the critical doubling, the source's PDM, the buffs and the partial immunity, in
// that order. The result may be more than the unit had left.
double Unit::baseTakeDamage(Damage damage) {
  using enum Attribute;
  if (!isAlive()) return 0;
  const bool byFriend = damage.source && damage.source->camp == camp;
  if (manually_casting && !byFriend) engine.report(display() + " takes damage while it casts by hand");
  // Damage without a source is reckoned as if the unit had dealt it, with its own penetration,
  // critical rating and PDM.
  const Unit& source = damage.source ? *damage.source : *this;

  double rating = 0, immunity = 0, defence = 0, criticalDefence = 0;
  switch (damage.damage_type) {
    case DamageType::AD:
      // Penetration can bring armour down to 0 but not below. ARM 60 against ARMP 10 gives a
      // defence of 400, and a CRIT of 50 then makes the critical value 50 / 500 = 0.1 before
      // crit_mod.
      defence = 8 * std::max(0.0, attribs[ARM] - source.attribs[ARMP]);
      criticalDefence = defence;
      rating = source.attribs[CRIT];
      immunity = attribs[PIMU];
      break;
    case DamageType::AP: {
      double resistance = std::max(0.0, attribs[MR] - source.attribs[MRI]);
      defence = 12 * resistance;
      // Resistance weighs far less against the critical hit than against the damage: 2.5 for each
      // point, not 12.
      criticalDefence = 2.5 * resistance;
      rating = source.attribs[MCRIT];
      immunity = attribs[MIMU];
      break;
    }
    case DamageType::Holy:
      // All four values stay 0, so neither armour, resistance nor immunity lessens this type, and
      // it has no critical rating.
      break;
    default:
      engine.report("Unknown Damage Type of " + source.display());
      return 0;
  }
  // Every hit on a living unit draws this one number, whatever comes of it.
  bool critical = rating / (100 + criticalDefence) * damage.crit_mod > engine.rand();
  // Stands after the draw so that an empty hit uses up its random number too, and before the
  // division, which would be 0 / 0 without damage or defence.
  if (damage.amount <= 0) return 0;

  // Defence takes a larger share of small hits. With defence times coefficient at 100, a hit of
  // 100 becomes 50, while one of 300 becomes 225. The doubling comes afterwards, so a critical hit
  // is not met by more defence.
  double amount = damage.amount * damage.amount / (damage.amount + defence * damage.coefficient);
  if (critical) amount *= 2;
  amount *= source.attribs[PDM];

  if (immunity >= 100) {
    bool both = attribs[PIMU] >= 100 && attribs[MIMU] >= 100;
    popupWord(both ? "immune" : attribs[PIMU] >= 100 ? "physical_immune" : "magic_immune", true);
    return 0;
  }
  // Each buff gets what the one before it let through. The size is read again at every step
  // because a buff may change the list meanwhile.
  for (size_t i = 0; i < buff_list.size(); ++i) amount = buff_list[i]->onDamaged(amount, damage.damage_type);
  if (amount <= 0) return 0;

  double lost = getLostHPAfterImmunity(amount, immunity);
  if (damage.source && damage.source != this) {
    // Must come before the loss is applied: hp is still the old value, so damage beyond the
    // remaining health earns the source nothing.
    damage.source->dmg_statistics += std::min(hp, lost) * info.dpsStatisticsRatio;
  }
  if (engine.do_battle_log) {
    engine.btlog("    %s lost %d %s %s", display().c_str(), static_cast<int>(lost),
                 damage.field == DamageField::hp ? "hp" : "mp", critical ? "(Crit!)" : "");
  }
  double hpBefore = hp;
  if (damage.field == DamageField::hp) {
    loseHealth(lost, damage.source);
  } else {
    setMP(mp - lost);
  }
  unfreezeActor();
  if (actor && engine.view) showDamage(lost, damage.field, critical, hpBefore);
  return lost;
}

// A hit that gets this far costs at least 1: 10 damage at an immunity of 99 would be 0.1 and
// becomes 1. A negative immunity raises the damage, so 100 at -50 becomes 150.
double Unit::baseGetLostHPAfterImmunity(double damage, double immunity) {
  return std::max(1.0, damage * (100 - immunity) / 100);
}

void Unit::loseHealth(double lost, Unit* source) {
  double maximum = attribs[Attribute::HP];
  setHP(hp - lost);
  // The exact comparison works because setHP clamps to precisely 0.
  if (hp == 0) {
    die(source);
    return;
  }
  // Only a single heavy blow interrupts, not the sum of several. With a maximum of 1000 and a
  // ratio of 0.1 it takes more than 100. Birth, an uninterruptable skill and the uncontrollable
  // effect each prevent it.
  bool interrupted = lost > maximum * info.interruptHpRatio && state != emUnitState_Birth &&
                     (!current_skill || current_skill->info->interruptable) &&
                     !has(ControlEffect::uncontrollable);
  if (interrupted) {
    hurt();
    if (engine.do_battle_log) engine.btlog("    %s was interrupted.", display().c_str());
  }
  // Mana grows with the share of health lost: 100 of 1000 at a gain rate of 500 and an mp_bonus of
  // 1 gives 50. Alive is asked again because hurt may have led to the unit's death.
  if (isAlive()) setMP(mp + lost * info.mpGainRate / maximum * engine.mp_bonus);
}

void Unit::showDamage(double lost, DamageField field, bool critical, double hpBefore) {
  int shown = static_cast<int>(std::floor(lost + 0.5));
  if (shown != 0) {
    const char* colour = field == DamageField::mp ? "yellow" : camp == emCampPlayer ? "red" : "orange";
    engine.view->PopupCreate(*this, "-" + std::to_string(shown), colour, critical);
  }
  if (monster_idx != 0) {
    double maximum = attribs[Attribute::HP];
    engine.view->showMonsterLoots(engine.wave_id, *this, 1 - hp / maximum, 1 - hpBefore / maximum);
  }
}

void Unit::takeHeal(double amount, DamageField field, Unit* source) {
  if (!isAlive()) return;
  if (source) amount *= source->attribs[Attribute::PDM];
  bool health = field == DamageField::hp;
  // The unheal effect keeps back health only; mana still arrives.
  bool added = !health || !has(ControlEffect::unheal);
  if (!health) {
    setMP(mp + amount);
  } else if (added) {
    setHP(hp + amount);
  }
  if (engine.do_battle_log) {
    engine.btlog("    %s gains %d %s", display().c_str(), static_cast<int>(amount), health ? "hp" : "mp");
  }
  unfreezeActor();
  if (actor && engine.view && added && amount > 1) {
    std::string text = "+" + std::to_string(static_cast<int>(std::floor(amount + 0.5)));
    engine.view->PopupCreate(*this, text, health ? "green" : "yellow", false, "heal");
  }
}

void Unit::hurt() {
  if (!isAlive()) return;
  if (current_skill) current_skill->interrupt();
  // What the interrupted skill set free may have killed it.
  if (!isAlive()) return;
  if (actor) actor->interruptSound();
  setAction("Damaged", false, true);
  state = emUnitState_Hurt;
  walk_v = qvpZero;
}

void Unit::battleSupply(double coefficient) {
  using enum Attribute;
  if (attribs[HPS] > 0) takeHeal(attribs[HPS]);
  if (attribs[MPS] > 0) takeHeal(attribs[MPS] * coefficient, DamageField::mp);
}

void Unit::knockup(double time, Point distance) {
  if (has(ControlEffect::stable)) return;
  // The distance is divided by the time below, so a time of 0 has no speed. A distance of 60 in
  // 0.5 s gives a speed of 120.
  if (time <= 0) {
    engine.report("Knock Up can not be zero.");
    return;
  }
  knockup_time = time;
  knockup_v = {distance.x / time, distance.y / time};
  if (actor) actor->launch(time);
}

void Unit::baseDie(Unit* killer) {
  if (!isAlive()) return;
  if (engine.do_battle_log) engine.btlog("%s died.", display().c_str());
  dropBuffs([](const Buff& buff) { return buff.info.clearOnDeath; });
  // dropBuffs does not rebuild, so the effects of the dropped buffs would otherwise still be in
  // force for what follows.
  rebuild();
  if (manually_casting) {
    manually_casting = false;
    engine.unfreeze();
  }
  if (current_skill) current_skill->interrupt();
  // An ended skill or buff may have struck back, and this death has then already happened.
  if (!isAlive()) return;

  state = emUnitState_Dying;
  can_cast_manual = false;
  walk_v = qvpZero;
  hp = 0;
  mp = 0;
  setAction(isDeathWithEffect ? "" : "Death", false, true);
  if (isDeathWithEffect && actor && engine.view) {
    engine.view->playEffectOnScene("eff_point_mirror_die.cha", position, {direction * 0.85, 0.85}, 0,
                                   layerTop);
  }
  // Told only after state, hp and mp are set, so whoever handles the event meets a unit that is
  // already dying and empty.
  engine.onUnitDie(*this, killer);

  // The others still carry this unit's aura in their attribs until they are rebuilt. Its camp is
  // rebuilt for its auras and the opposite camp for those that act on enemies.
  if (!aura_skill_list.empty()) {
    for (Unit* ally : engine.foreachAliveUnit(camp)) ally->rebuild();
  }
  if (!effect_enemy_aura_skill_list.empty()) {
    for (Unit* foe : engine.foreachAliveUnit(-camp)) foe->rebuild();
  }
  if (actor) actor->onUnitDeath();
}

// --- buffs ---

Buff* Unit::addBuff(const BuffInfo& info, Unit& caster) {
  return addBuff(engine.BuffCreate(info, *this, caster));
}

// Returns null if the buff was not taken. A unit that is uncontrollable, or becomes so through
// this buff, first loses the buffs that conflict with that.
Buff* Unit::addBuff(Buff& buff) {
  if (state == emUnitState_Dead) return nullptr;
  bool steadfast = has(ControlEffect::uncontrollable);
  if (steadfast || buff.isHasUnControllableEffect()) {
    dropBuffs([](const Buff& other) { return other.isCrlEftConflictWithUncontrollable(); });
  }
  if (steadfast && buff.isCrlEftConflictWithUncontrollable()) {
    // The refused buff never entered the list, but it is still told that it has ended.
    buff.onRemoved();
    return nullptr;
  }
  buff_list.push_back(&buff);
  if (!buff.info.impactEffect.empty()) buffImpactEffect = &buff;
  // The buff is in the list by now, so any rebuild from here on applies it.
  buff.onAddedServer();
  if (engine.view) buff.onAddedClient();
  rebuild();
  return &buff;
}

void Unit::forgetImpactEffect(const Buff& buff) {
  // Compares names and not objects, so the end of one buff also clears the mark of another with
  // the same name.
  if (buffImpactEffect && buffImpactEffect->info.name == buff.info.name) buffImpactEffect = nullptr;
}

void Unit::removeBuff(Buff& buff) {
  // The last buff takes the free place; a walk over the list that is under way leaves it out.
  auto place = std::find(buff_list.begin(), buff_list.end(), &buff);
  if (place != buff_list.end()) {
    *place = buff_list.back();
    buff_list.pop_back();
  }
  // Called once the buff has left the list, so a rebuild that it sets off no longer applies it.
  buff.onRemoved();
  forgetImpactEffect(buff);
  rebuild();
}

void Unit::removeAllBuffs() {
  for (size_t i = 0; i < buff_list.size(); ++i) {
    forgetImpactEffect(*buff_list[i]);
    buff_list[i]->onRemoved();
  }
  buff_list.clear();
  rebuild();
}

void Unit::dropBuffs(bool (*which)(const Buff&)) {
  // Collected first and erased in one go after the walk, so that onRemoved may change the list
  // meanwhile. Erasing goes by this record and not by asking `which` again: a buff added along the
  // way stays, even if it would match. Rebuilding is left to the caller.
  std::vector<Buff*> dropped;
  for (size_t i = 0; i < buff_list.size(); ++i) {
    if (!which(*buff_list[i])) continue;
    dropped.push_back(buff_list[i]);
    buff_list[i]->onRemoved();
  }
  std::erase_if(buff_list,
                [&](Buff* buff) { return std::find(dropped.begin(), dropped.end(), buff) != dropped.end(); });
}

Buff* Unit::buff(int id) const {
  for (Buff* buff : buff_list) {
    if (buff->info.id == id) return buff;
  }
  return nullptr;
}

}  // namespace qv::battle
