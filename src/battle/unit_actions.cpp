// The life of a unit from tick to tick: actions, movement, casting, and the stages of a boss's fight.
#include <algorithm>
#include <cmath>

#include "battle/engine.h"

namespace qv::battle {

namespace {
constexpr double edgeMargin = 50;  // nobody moves on by itself this close to the sides of the field
constexpr double crowdSpeed = 30;
constexpr double shortestAction = 1e-6;

// How fast something goes by that is hastened or slowed by so many percent.
double speedFactor(double percent) {
  if (percent == 0) return 1;
  // Slowing divides instead of subtracting, so time never stops: 50 gives 1.5, -50 gives 100 / 150
  // = 0.67, and -100 still gives 0.5.
  return percent > 0 ? (100 + percent) / 100 : 100 / (100 - percent);
}

}  // namespace

// The order matters: the action clock runs first and also for the dying, since finishing the death
// action is what turns Dying into Dead. Movement, skills, boss stages, AI, crowding, buffs and
// regeneration follow for the living.
void Unit::baseUpdate(double dt) {
  using enum Attribute;
  // Casts by hand and skills marked noSpeeder run at normal speed whatever MSPD says.
  bool ownSpeed = manually_casting || (current_skill && current_skill->info->noSpeeder);
  speeder = ownSpeed ? 1 : speedFactor(attribs[MSPD]);
  dt_action = dt * speeder;
  if (scaling.running) scaling.elapsed += dt_action;

  if (!action_loop && !action_name.empty()) {
    // Kept in a local because the callback may start a new action, and setAction overwrites
    // action_elapsed. The overshoot is written back afterwards: 0.53 s into an action of 0.5 s
    // starts the next one at 0.03 s.
    double elapsed = action_elapsed + dt_action;
    if (action_duration > 0 && elapsed > action_duration) {
      elapsed -= action_duration;
      onActionFinished();
    }
    action_elapsed = elapsed;
  }
  if (!isAlive()) return;

  bool canMove = !has(ControlEffect::immoblilize);
  move(dt, canMove);

  // Cooldowns follow HAST, while the skill's own progress follows MSPD through dt_action.
  double dtCd = dt * speedFactor(attribs[HAST]);
  global_cd -= dtCd;
  for (Skill* skill : skill_list) skill->update(dt_action, dtCd);
  // Its own strike may have killed it; no stage of the fight brings it back.
  if (!info.periods.empty() && isAlive()) updateActionStage();

  bool free = state == emUnitState_Idle || state == emUnitState_Walk ||
              (replaced && replaced->SpecialCheckEnableAi && replaced->SpecialCheckEnableAi());
  if (free && !has(ControlEffect::disableAI) && engine.freeze_level == 0) ai.update();
  if (canMove && (state == emUnitState_Idle || state == emUnitState_Walk)) pushAside(dt);

  // An index stays usable if a buff's update adds to or removes from the list, where an iterator
  // could dangle.
  for (size_t i = 0; i < buff_list.size(); ++i) buff_list[i]->update(dt);
  // A unit that died in its own update stays as death left it.
  if (!isAlive()) return;
  regenerate(dt);
  hp_low = hp < 0.2 * attribs[HP];
  if (manual_skill) can_cast_manual = manual_skill->canCastWithTarget(ai.target).allowed;
}

void Unit::move(double dt, bool canMove) {
  previous_position = position;
  // A unit that cannot walk is still carried by a knock.
  velocity = qvpAdd(canMove ? walk_v : qvpZero, knockup_v);

  // A fixed unit keeps the facing of its side. Others face where they walk or, when standing,
  // their skill's target; a difference of 0 keeps the present facing.
  if (has(ControlEffect::fix)) {
    direction = getInitDir();
  } else {
    double wanted = 0;
    if (canMove && walk_v.x != 0) {
      wanted = walk_v.x;
    } else if (current_skill && current_skill->target) {
      wanted = current_skill->target->position.x - position.x;
    }
    if (wanted * direction < 0) direction = -direction;
  }

  if (knockup_time > 0) {
    knockup_time -= dt;
    // This tick's velocity was computed above, so the knock still moves the unit in the tick that
    // ends it.
    if (knockup_time <= 0) knockup_v = qvpZero;
  }

  const auto& field = engine.stage_rect;
  // Only outward motion is stopped, knocks included. With maxX 1000, a unit at 960 cannot go
  // further right but can walk back in.
  if ((position.x > field.maxX - edgeMargin && velocity.x > 0) ||
      (position.x < field.minX + edgeMargin && velocity.x < 0)) {
    velocity.x = 0;
  }
  position = qvpAdd(position, qvpMult(velocity, dt_action));
}

// Separates overlapping allies in depth only. Each one adds or takes 30: two at smaller y and one
// at larger y give a net speed of 30, and one on each side cancel out. Buildings stay put.
void Unit::pushAside(double dt) {
  double speed = 0;
  if (!has(ControlEffect::building)) {
    for (const Unit* ally : engine.alive(camp)) {
      if (ally != this && collideWith(*ally))
        speed += position.y > ally->position.y ? crowdSpeed : -crowdSpeed;
    }
  }
  if ((speed > 0 && position.y > engine.stage_rect.maxY) ||
      (speed < 0 && position.y < engine.stage_rect.minY)) {
    speed = 0;
  }
  push = speed != 0;
  position.y += speed * dt;
  // Calling this every tick is harmless, as setAction returns early for a loop that is already
  // playing.
  if (state == emUnitState_Idle) setAction(push ? "Move" : "Idle", true);
}

void Unit::regenerate(double dt) {
  using enum Attribute;
  // The inner max keeps the upper bound from falling below 0, which std::clamp does not permit.
  mp = std::clamp(mp + attribs[MPR] * dt * engine.mp_bonus, 0.0, std::max(0.0, attribs[MP]));
  // noHPR stops regeneration in both directions; unheal blocks gains but lets a negative HPR drain
  // on.
  bool heals = !has(ControlEffect::noHPR) && (attribs[HPR] < 0 || !has(ControlEffect::unheal));
  if (heals) hp = std::clamp(hp + attribs[HPR] * dt, 0.0, std::max(0.0, attribs[HP]));
  // Only damage kills.
  if (hp == 0) hp = 1;
}

void Unit::setAction(std::string_view name, bool loop, bool interrupt) {
  action_loop = loop;
  if (loop && name == action_name) return;
  // Must read the old duration before it is cleared below. Time beyond the end of the old action
  // passes to the new one unless it is an interruption.
  action_elapsed = interrupt ? 0 : std::max(0.0, action_elapsed - action_duration);
  action_name = name;
  action_duration = 0;
  if (!loop && !name.empty()) {
    const Phase* action = puppet()->action(name);
    if (action) action_duration = action->duration;
    if (action_duration <= 0) {
      engine.report("nil action duration in table AnimDuration puppetName -> " + puppet()->resource + ".cha");
      engine.report("nil action duration in table AnimDuration action_name -> " + std::string(name));
      // With a duration of 0, baseUpdate would never report the action as finished and the unit
      // would stay in its state. This tiny value ends it on the next tick that advances time.
      action_duration = shortestAction;
    }
  }
  if (actor) actor->onStartNewAction();
}

void Unit::baseOnActionFinished() {
  switch (state) {
    case emUnitState_Dead:
      engine.report(display() + " finished an action although it is dead");
      return;
    case emUnitState_Dying:
      state = emUnitState_Dead;
      // An empty name stops the action clock, so a dead unit does not finish another action.
      setAction({});
      hasCorpse = !config.is_summoned;
      return;
    case emUnitState_Attack:
      // During a cast the skill decides what comes after each phase; an attack state without a
      // skill falls back to idling.
      if (current_skill) {
        current_skill->onPhaseFinished();
        return;
      }
      [[fallthrough]];
    default:
      idle();
  }
}

void Unit::idle() {
  if (!isAlive() || state == emUnitState_Idle) return;
  state = emUnitState_Idle;
  walk_v = qvpZero;
  setAction(push ? "Move" : "Idle", true);
}

void Unit::walkTowards(Point point) {
  if (!isAlive()) return;
  if (state != emUnitState_Walk) {
    state = emUnitState_Walk;
    setAction("Move", true);
  }
  Point way = qvpSub(point, position);
  if (way == qvpZero) {
    walk_v = qvpZero;
    return;
  }
  // Squaring bends the path: a unit walks along x first and closes the gap in depth late.
  Point bent{way.x * std::abs(way.x), way.y * std::abs(way.y)};
  // A way of (30, 10) bends to (900, 100), so the heading is 9 to 1 instead of 3 to 1; normalizing
  // keeps the speed the same.
  walk_v = qvpMult(qvpNormalize(bent), info.walkSpeed * walk_speed_multiplier);
}

void Unit::summon(std::string_view bornActionName) {
  // Birth is neither idle nor walking, so the AI normally waits until the born action finishes and
  // baseOnActionFinished calls idle.
  state = emUnitState_Birth;
  walk_v = qvpZero;
  setAction(bornActionName);
}

void Unit::baseCastSkill(Skill& skill, Unit* target) {
  if (!isAlive()) return;
  state = emUnitState_Attack;
  walk_v = qvpZero;
  skill.start(target);
  // Starting the skill can kill the caster, and a dead unit must not be left with a current skill.
  if (!isAlive()) return;
  current_skill = &skill;
  // Nothing would ever end a cast without phases.
  if (skill.phase_list.empty()) skill.finish();
}

void Unit::baseCastManualSkill() {
  if (!isAlive() || !manual_skill) return;
  // A skill that can be triggered takes the input as a trigger, and no new cast begins.
  if (manual_skill->canTrigger()) {
    manual_skill->trigger();
    return;
  }
  if (!manual_skill->canCastWithTarget(ai.target)) return;
  if (current_skill) current_skill->interrupt();
  castSkill(*manual_skill, ai.target);
  // The cast may have been replaced, ended at once or killed the unit. Freezing then would leave
  // no attack frame to lift the freeze.
  if (current_skill != manual_skill) return;
  manually_casting = true;
  // The whole engine freezes first, then this unit releases itself; the other order would hold the
  // caster too. Skill::baseOnAttackFrame or resetSkillList undoes the engine's freeze.
  engine.freeze();
  unfreeze();
}

// Prepares the unit for a wave. The dead stay dead and lose their corpse; buffs are cleared before
// rebuild so that they no longer count in the attributes.
void Unit::baseReset() {
  if (isAlive()) {
    state = emUnitState_Idle;
  } else {
    state = emUnitState_Dead;
    hasCorpse = false;
  }
  buff_effects.clear();
  global_cd = 0;
  current_skill = nullptr;
  manually_casting = false;
  setAction({}, false, true);
  buff_list.clear();
  buffImpactEffect = nullptr;
  for (Skill* skill : skill_list) skill->reset();
  rebuild();
  initHpMpInfo(true);
}

// --- stages of a boss's fight ---

void Unit::updateActionStage() {
  // Stage 0 means that the fight has not begun, so the first update enters stage 1.
  if (currentActionStage == 0) {
    enterActionStageFromOneStage(1);
    return;
  }
  if (isActionStageChangeByManual || currentActionStage >= static_cast<int>(info.periods.size())) return;
  const PeriodInfo& period = info.periods[currentActionStage - 1];
  // hpRatio is in percent: 50 ends the period once health is at half or below. One tick advances
  // by one stage at most.
  if (period.endsByHealth && period.hpRatio / 100 >= hp / attribs[Attribute::HP]) {
    enterActionStageFromOneStage(currentActionStage + 1);
  }
}

void Unit::enterActionStageFromOneStage(int stage) {
  // Stages only move forward, so healing does not bring an old one back, unless changes are made
  // by hand.
  if (!isActionStageChangeByManual && stage <= currentActionStage) return;
  currentActionStage = stage;
  enterActionStage(stage);
}

void Unit::enterActionStage(int stage) {
  if (stage < 1 || stage > static_cast<int>(info.periods.size())) return;
  const PeriodInfo& period = info.periods[stage - 1];
  if (period.puppet) {
    // Replaces the base look at the bottom of the stack; looks pushed by others remain above it.
    puppet_stack.front() = period.puppet;
    for (Buff* buff : buff_list) buff->removeEffectAndShader();
    usePuppet();
  }
  // Must precede the entrance action: it clears the action and ends in idle, which would overwrite
  // the transition state.
  resetSkillList(period);
  if (period.enterAction.empty()) return;
  setAction(period.enterAction);
  state = emUnitState_ActionTransition;
}

void Unit::resetSkillList(const PeriodInfo& period) {
  // A cast by hand that is cut off here will not reach its attack frame, so the freeze has to be
  // lifted now.
  if (manually_casting) {
    manually_casting = false;
    engine.unfreeze();
  }
  current_skill = nullptr;
  setAction({}, false, true);
  for (Skill* skill : skill_list) {
    skill->reset();
    bool usable = std::find(period.skillList.begin(), period.skillList.end(), skill->info->groupId) !=
                  period.skillList.end();
    // Skills outside the period are paused, not removed, so a later period can resume them.
    usable ? skill->resume() : skill->pause();
  }
  if (Skill* basic = skill(period.basicSkill)) {
    basic_skill = basic;
    // Stops 5 short of the skill's full reach: a maxRange of 100 gives 95.
    attack_range = basic->info->maxRange - 5;
  }
  rebuild();
  idle();
}

// --- look ---

int Unit::pushPuppet(const PuppetInfo* puppet) {
  puppet_stack.push_back(puppet);
  usePuppet();
  // The place counted from 1, which removePuppet expects back.
  return static_cast<int>(puppet_stack.size());
}

// With three looks, removing 2 leaves a gap under 3; removing 3 afterwards pops both and shows 1.
void Unit::removePuppet(int index) {
  if (index < 1 || index > static_cast<int>(puppet_stack.size())) {
    engine.report(display() + " has no puppet " + std::to_string(index) + " to take off");
    return;
  }
  // A look below others stays as a gap, so that looks may go in any order.
  puppet_stack[index - 1] = nullptr;
  while (puppet_stack.size() > 1 && !puppet_stack.back()) puppet_stack.pop_back();
  usePuppet();
}

void Unit::usePuppet() {
  // Phases are built from the puppet, so each change of look has to rebuild them.
  for (Skill* skill : skill_list) skill->rebuildPhaseList(puppet());
  if (actor) actor->usePuppet();
}

double Unit::getUnitScale() const {
  return puppet()->scale * config.size_mod;
}

Point Unit::getRuntimeScale() const {
  constexpr double castingByHand = 1.35;
  double scale = manually_casting ? castingByHand : 1;
  if (scaling.running) {
    double share = scaling.elapsed > scaling.duration ? 1 : scaling.elapsed / scaling.duration;
    // A running scaling action replaces the growth of a cast by hand. Target 2 over 4 s gives 1.25
    // after 1 s, and the target holds until endScalingAction.
    scale = 1 + share * (scaling.target - 1);
  }
  return {direction * scale, scale};
}

void Unit::startScalingAction(double target, double duration) {
  scaling = {true, 0, duration, target};
}

void Unit::popupWord(std::string_view word, bool good) const {
  if (actor && engine.view) {
    // Good news for the enemy is bad for the player, so equal flags give blue: good on the
    // player's side or bad on the enemy's.
    engine.view->PopupCreate(const_cast<Unit&>(*this), word, good == (camp == emCampPlayer) ? "blue" : "red",
                             false, "text");
  }
}

}  // namespace qv::battle
