// A skill up to the moment it strikes: whether it may be cast, at whom, and how its phases go by.
#include "battle/skill.h"

#include <cmath>
#include <limits>

#include "battle/engine.h"
#include "core/localstring.h"

namespace qv::battle {

// Each hook starts out as the base version, so a script can replace one and leave the others
// alone. willCast, canTrigger and trigger have no base method; their defaults must match what
// Skill answers without hooks, or the mere creation of the hooks would change the skill.
SkillOperations::SkillOperations(Skill& skill)
    : update(own<&Skill::baseUpdate>(skill)),
      canCastWithTarget(own<&Skill::baseCanCastWithTarget>(skill)),
      willCast([] { return true; }),
      canTrigger([] { return false; }),
      trigger([] {}),
      target_selector(own<&Skill::baseTargetSelector>(skill)),
      selectTarget(own<&Skill::baseSelectTarget>(skill)),
      start(own<&Skill::baseStart>(skill)),
      startPhase(own<&Skill::baseStartPhase>(skill)),
      onPhaseFinished(own<&Skill::baseOnPhaseFinished>(skill)),
      finish(own<&Skill::baseFinish>(skill)),
      interrupt(own<&Skill::baseInterrupt>(skill)),
      onAttackFrame(own<&Skill::baseOnAttackFrame>(skill)),
      createProjectile(own<&Skill::baseCreateProjectile>(skill)),
      createChain(own<&Skill::baseCreateChain>(skill)),
      createBuff([&skill](Unit& target) { return skill.baseCreateBuff(target); }),
      takeEffectAt(own<&Skill::baseTakeEffectAt>(skill)),
      takeEffectOn([&skill](Unit& target, Entity* source) { return skill.baseTakeEffectOn(target, source); }),
      power([&skill](Entity& source, Unit& target) { return skill.basePower(source, target); }),
      getDamage([&skill](Unit& target, Damage damage) { return skill.baseGetDamage(target, damage); }),
      launchPoint(own<&Skill::baseLaunchPoint>(skill)) {}

SkillOperations& Skill::operations() {
  if (!replaced) replaced = std::make_unique<SkillOperations>(*this);
  return *replaced;
}

Skill::Skill(const SkillEntry& entry, Unit& caster, double level)
    : info(&ownInfo), caster(caster), level(level) {
  // Fills the row that info already points to; the range and the phases below are derived from it,
  // so this comes first.
  entry.getSkillInfo(level, ownInfo, ownBuff);
  cd_remaining = info->initCd;
  updateRange();
  rebuildPhaseList(caster.puppet());
}

void Skill::updateRange() {
  useRange(*info);
}

void Skill::useRange(const SkillInfo& row) {
  // A maximum of 0 means no limit. Others are squared to be compared with qvpDistanceSQ: 150
  // becomes 22500.
  max_range_sq = row.maxRange == 0 ? std::numeric_limits<double>::infinity() : row.maxRange * row.maxRange;
  min_range_sq = row.minRange * row.minRange;
}

int Skill::change(ColumnChange columns) {
  // The copy is taken once, before the first change, and every later state is rebuilt from it.
  if (!laid) laid = std::make_unique<LaidChanges>(LaidChanges{ownInfo, {}});
  laid->changes.push_back(std::move(columns));
  applyChanges();
  return static_cast<int>(laid->changes.size()) - 1;
}

void Skill::takeBack(int change) {
  std::vector<ColumnChange>& changes = laid->changes;
  // The slot is emptied, not erased, so that the numbers of the other changes stay valid. Of
  // changes 0, 1 and 2, taking back 1 leaves three slots; taking back 2 then drops both, and the
  // next change becomes 1. A number may therefore be handed in only once.
  changes[change] = nullptr;
  while (!changes.empty() && !changes.back()) changes.pop_back();
  applyChanges();
}

void Skill::applyChanges() {
  // Replays all remaining changes in the order they were laid, so a later one sees the result of
  // the earlier ones. Other values written into ownInfo since the copy are lost.
  ownInfo = laid->unchanged;
  for (const ColumnChange& change : laid->changes) {
    if (change) change(ownInfo);
  }
  useRange(ownInfo);
}

std::string Skill::display() const {
  return info->displayName.empty() ? std::string(info->skillName) : LSTR(info->displayName);
}

void Skill::rebuildPhaseList(const PuppetInfo* puppet) {
  phase_list.clear();
  for (const std::string& action : info->actions) {
    const Phase* phase = puppet->action(action);
    // Phase numbers count only the actions kept here: if the second of three has no attack frame,
    // the third becomes phase 2.
    if (phase && !phase->event_list.empty()) phase_list.push_back(phase);
  }
}

void Skill::reset() {
  cd_remaining = info->initCd;
  casting = false;
  target = nullptr;
  current_phase_idx = 0;
  current_phase = nullptr;
  current_phase_elapsed = 0;
  next_event_idx = 0;
  next_event = nullptr;
  attack_counter = 0;
  can_cast = false;
  // Forgets the answer of this tick, so that the next question is tested anew.
  can_cast_tick = -1;
}

int Skill::affectedCamp() const {
  // A column of -1 gives foecamp itself, a column of 1 the opposite side.
  return caster.foecamp * info->affectedCamp * -1;
}
int Skill::targetCamp() const {
  return caster.foecamp * info->targetCamp * -1;
}

void Skill::baseUpdate(double dtAction, double dtCd) {
  if (!casting || caster.current_skill != this) {
    // The cooldown stands still during the cast: beginCast sets it in full, and it starts to run
    // down only afterwards.
    cd_remaining -= dtCd;
    return;
  }
  current_phase_elapsed += dtAction;
  while (next_event && current_phase_elapsed > next_event->Time) {
    // The strike may call gotoEventIdx or start another phase. Advancing is right only if
    // next_event is still the one that fired; otherwise a frame would be skipped.
    const AttackFrame* event = next_event;
    onAttackFrame();
    // The strike may have ended the cast, or moved it elsewhere.
    if (!casting || caster.current_skill != this) return;
    if (next_event == event) setNextEvent(next_event_idx + 1);
  }
}

void Skill::setNextEvent(int index) {
  next_event_idx = index;
  bool exists = current_phase && index >= 1 && index <= static_cast<int>(current_phase->event_list.size());
  next_event = exists ? &current_phase->event_list[index - 1] : nullptr;
}

void Skill::gotoEventIdx(int index) {
  if (!current_phase || index < 1 || index > static_cast<int>(current_phase->event_list.size())) return;
  current_phase_elapsed = current_phase->event_list[index - 1].Time;
  // The frame jumped to counts as passed, so the next one to fire is the one after it.
  setNextEvent(index + 1);
  if (caster.actor) caster.actor->setActionElapsed(current_phase_elapsed);
}

CastAnswer Skill::baseCanCastWithTarget(Unit* unit) {
  BattleEngine& engine = caster.engine;
  // One answer a tick, for whatever target: it keeps the random draws of all who ask at one.
  if (can_cast_tick == engine.ticks) return {can_cast, "same tick"};
  can_cast_tick = engine.ticks;
  // Every refusal below leaves this false, so a repeated question in the same tick is refused too.
  can_cast = false;
  if (info->costMp > caster.mp) return {false, "mp"};
  if (cd_remaining > 0) return {false, "cd"};
  if (caster.has(ControlEffect::stun)) return {false, "stun"};
  bool physical = info->damageType == DamageType::AD;
  if (physical && caster.has(ControlEffect::disarm)) return {false, "disarm"};
  if (!physical && caster.has(ControlEffect::silence)) return {false, "silence"};
  // The base selection also writes target, even if a later test refuses the cast.
  if (target_selector()) unit = selectTarget(unit);
  if (!unit) return {false, "no target"};
  if (unit->has(ControlEffect::untargetable)) return {false, "untargetable"};
  if (unit->camp * targetCamp() < 0) return {false, "target camp"};
  double distance = qvpDistanceSQ(unit->position, caster.position);
  if (distance > max_range_sq) return {false, "too far"};
  if (distance < min_range_sq) return {false, "too near"};
  if (!info->outsideScreen && caster.isOutOfStage()) return {false, "outside stage"};
  can_cast = true;
  return {true, ""};
}

double Skill::selectorValue(const Unit& candidate) const {
  constexpr double fullBar = 1000;
  switch (info->targetType) {
    case TargetType::Random:
      // Each candidate takes one number from the engine, so testing more or fewer candidates
      // shifts all later draws.
      return caster.engine.rand();
    case TargetType::Weakest:
      return -candidate.hp / candidate.attribs[Attribute::HP];
    case TargetType::Strongest:
      return candidate.hp;
    case TargetType::Nearest:
      return -qvpDistanceSQ(candidate.position, caster.position);
    case TargetType::Farthest:
      return qvpDistanceSQ(candidate.position, caster.position);
    case TargetType::Maxmp:
      return std::fmod(candidate.mp, fullBar);
    case TargetType::Minmp: {
      double used = std::fmod(candidate.mp, fullBar);
      // Mana of 300 gives 700 and 900 gives 100, so less mana wins, but 0 and 1000 both give 0 and
      // come last.
      return used == 0 ? 0 : fullBar - used;
    }
    case TargetType::Maxint:
      return candidate.attribs[Attribute::INT];
    case TargetType::Minhp:
      return -candidate.hp;
    default:
      return 0;
  }
}

Unit* Skill::baseSelectTarget(Unit* preferred) {
  if (info->targetType == TargetType::Self) {
    target = &caster;
  } else if (info->targetType == TargetType::Target) {
    target = preferred;
    if (!target) {
      target = caster.ai.searchTarget();
      // Only a target found by the AI is dropped for distance here; a preferred one is left to
      // canCastWithTarget.
      if (target && qvpDistanceSQ(target->position, caster.position) > max_range_sq) target = nullptr;
    }
  } else if (info->targetType >= TargetType::Random) {
    target = bestCandidate();
  } else {
    caster.engine.report("Unkonwn target type: " + std::string(info->skillName));
  }
  return target;
}

bool Skill::isCandidate(const Unit& unit) const {
  if (unit.has(ControlEffect::untargetable)) return false;
  if (&unit == &caster && caster.has(ControlEffect::enchanted)) return false;
  double distance = qvpDistanceSQ(unit.position, caster.position);
  return distance >= min_range_sq && distance <= max_range_sq;
}

Unit* Skill::bestCandidate() const {
  Unit* best = nullptr;
  double bestValue = 0;
  const std::vector<Unit*>& candidates = caster.engine.alive(targetCamp());
  for (size_t i = candidates.size(); i-- > 0;) {
    Unit* unit = candidates[i];
    if (!isCandidate(*unit)) continue;
    double value = selectorValue(*unit);
    // The first candidate is taken whatever its value, since many values are negative and 0 would
    // beat them. On a tie the unit later in the list stays.
    if (best && !(value > bestValue)) continue;
    best = unit;
    bestValue = value;
  }
  return best;
}

void Skill::baseStart(Unit* unit) {
  target = unit;
  // The answer is not used: what counts is the target that the selection writes. If it writes
  // none, the unit handed in stays.
  selectTarget(target);
  if (caster.engine.do_battle_log) {
    caster.engine.btlog("%s began to cast %s --> %s", caster.display().c_str(), display().c_str(),
                        target ? target->display().c_str() : "nil");
  }
  beginCast(1);
}

void Skill::beginCast(int phase) {
  cd_remaining = info->cd;
  casting = true;
  attack_counter = 0;
  startPhase(phase);
  is_update = true;
  caster.global_cd = info->globalCd;
  // With a cost of 400 and a CDR of 25 the caster pays 300, though canCastWithTarget asks for the
  // full 400.
  caster.setMP(caster.mp - info->costMp * (1 - caster.attribs[Attribute::CDR] / 100));
  if (caster.actor && !info->launchEffect.empty()) caster.actor->addEffect(info->launchEffect, -1);
}

void Skill::baseStartPhase(int index) {
  // A wrong index changes nothing, so the running phase goes on.
  if (index < 1 || index > static_cast<int>(phase_list.size())) return;
  current_phase_idx = index;
  current_phase = phase_list[index - 1];
  current_phase_elapsed = 0;
  setNextEvent(1);
  caster.setAction(current_phase->action_name, false, true);
}

void Skill::baseOnPhaseFinished() {
  if (current_phase_idx >= static_cast<int>(phase_list.size())) {
    finish();
  } else {
    startPhase(current_phase_idx + 1);
  }
}

void Skill::baseFinish() {
  if (caster.manually_casting) {
    // Cleared before the engine is released, so one manual cast releases it only once.
    caster.manually_casting = false;
    caster.engine.unfreeze();
  }
  casting = false;
  caster.current_skill = nullptr;
  caster.idle();
}

void Skill::baseInterrupt() {
  // A cast broken off before its first attack frame costs half the cooldown, 4 seconds of 8,
  // counted from now. After a strike the full one stands. The mana is not given back in either
  // case.
  if (attack_counter == 0) {
    cd_remaining = info->cd * 0.5;
    caster.global_cd = info->globalCd * 0.5;
  }
  finish();
}

}  // namespace qv::battle
