/*
 * Holds the building blocks from which hero scripts are put together, and the lookup that finds a
 * script by name. Most of them wrap an operation of a skill, buff, unit or missile: the hook gets
 * the former behaviour as base and decides whether and when to call it. Hooks on the same
 * operation therefore stack, and the place of the base call matters. What a hook must remember
 * lives in its own captures or in state kept by the engine, since the installing function returns
 * long before the hook runs.
 */
#include "battle/heroes/script.h"

#include <algorithm>
#include <cmath>

namespace qv::battle::heroes {

Script findScript(std::string_view path) {
  if (path.empty()) return nullptr;
  // Takes what follows the last slash. Without a slash rfind gives npos, and adding 1 wraps to 0,
  // which leaves the whole path.
  std::string_view name = path.substr(path.rfind('/') + 1);
  std::span<const NamedScript> scripts = allScripts();
  // The binary search needs allScripts to be sorted by name; an entry out of order may not be
  // found.
  auto found =
      std::lower_bound(scripts.begin(), scripts.end(), name,
                       [](const NamedScript& script, std::string_view name) { return script.name < name; });
  return found != scripts.end() && found->name == name ? found->script : nullptr;
}

// Returns a copy, so callers can alter attributes for one buff without touching the table. An
// unknown id is reported and yields a default BuffInfo.
BuffInfo buffRow(const Unit& unit, int buffId) {
  const BuffInfo* row = unit.engine.tables->buff(buffId);
  if (!row) unit.engine.report("no buff " + std::to_string(buffId));
  return row ? *row : BuffInfo();
}

Buff* addBuffRow(Unit& owner, int buffId, Unit& caster) {
  return owner.addBuff(buffRow(owner, buffId), caster);
}

// The buff object must still exist, as its owner is read before the list is searched. One already
// taken off is left alone.
void takeOff(Buff& buff) {
  const std::vector<Buff*>& worn = buff.owner.buff_list;
  if (std::find(worn.begin(), worn.end(), &buff) != worn.end()) buff.owner.removeBuff(buff);
}

void removeBuffs(Unit& unit, int buffId) {
  // Walks backwards because removal shortens the list. A removal can also set off hooks that
  // remove more buffs, hence the second check of the index.
  for (size_t i = unit.buff_list.size(); i-- > 0;) {
    if (i < unit.buff_list.size() && unit.buff_list[i]->info.id == buffId)
      unit.removeBuff(*unit.buff_list[i]);
  }
}

void burst(const Buff& shield, Skill& skill, AreaShape shape) {
  InfoChange change(skill);
  change->affectedCamp = -1;
  change->aoeOrigin = AreaOrigin::Target;
  change->aoeShape = shape;
  change->shapeArg1 = 150;
  change->damageType = DamageType::AP;
  change->buffId = 0;
  change->pointEffect = "eff_point_DR_atk3.cha";
  change->impactEffect = "eff_impact_LOA_atk2.cha";
  skill.takeEffectAt(shield.owner.position);
}

// The number returned by change tells takeBack which change to undo. The skill has to outlive the
// buff.
void changeWhile(Buff& buff, Skill& skill, Skill::ColumnChange columns) {
  int change = skill.change(std::move(columns));
  buff.operations().onRemoved.replace([&skill, change](const auto& base) {
    skill.takeBack(change);
    base();
  });
}

void castOnlyIf(Skill& skill, const char* reason, std::function<bool()> allowed) {
  skill.operations().canCastWithTarget.replace(
      [reason, allowed = std::move(allowed)](const auto& base, Unit* target) -> CastAnswer {
        CastAnswer answer = base(target);
        // A refusal from base keeps its own reason, and allowed is asked only once base agrees.
        return answer && !allowed() ? CastAnswer{false, reason} : answer;
      });
}

void playOnePhase(Skill& skill, std::function<int()> choose) {
  skill.operations().startPhase.replace(
      [choose = std::move(choose)](const auto& base, int /*index*/) { base(choose()); });
  // Leaves out base, so the skill ends after the one chosen phase.
  skill.operations().onPhaseFinished.replace([&skill](const auto& /*base*/) { skill.finish(); });
}

void burnMana(Skill& skill) {
  skill.operations().takeEffectOn.replace([&skill](const auto& base, Unit& target, Entity* source) {
    HitResult result = base(target, source);
    if (result) {
      target.takeDamage({.amount = skill.info->scriptArg[1],
                         .damage_type = DamageType::Holy,
                         .field = DamageField::mp,
                         .source = &skill.caster});
    }
    return result;
  });
}

Unit& makeTimedUnit(Unit& summoner, const HeroRecord& proto, const UnitConfig& config, double life) {
  Unit& image = summoner.engine.UnitCreate(proto, summoner.camp, config);
  image.setDeathWithEffectOrNot(true);
  image.direction = summoner.direction;
  // Each unit has its own copy of life, counted down by its updates. Once it is used up, die takes
  // the place of the normal update.
  image.operations().update.replace([&image, life](const auto& base, double dt) mutable {
    life -= dt;
    if (life <= 0) {
      image.die();
    } else {
      base(dt);
    }
  });
  return image;
}

Unit& makeImage(Unit& summoner, int tid, double level, double life, std::optional<double> hp_mod,
                std::optional<double> dps_mod) {
  constexpr int imageBuff = 89;
  HeroRecord proto;
  proto.tid = tid;
  proto.level = level;
  proto.stars = summoner.stars;
  proto.rank = summoner.rank;
  UnitConfig config;
  config.is_monster = config.estimate_rank = true;
  // A modifier left out is taken over from the summoner.
  config.hp_mod = hp_mod.value_or(summoner.config.hp_mod);
  config.dps_mod = dps_mod.value_or(summoner.config.dps_mod);
  Unit& image = makeTimedUnit(summoner, proto, config, life);
  addBuffRow(image, imageBuff, summoner);
  return image;
}

void lob(Projectile& missile, Point aim) {
  const double gravity = missile.skill.info->tileGravity;
  // Without a downward pull the loop below might never reach the ground.
  if (gravity >= 0) {
    missile.engine.report("nothing pulls down the missile of " + missile.skill.display());
    return;
  }
  double time = 0;
  double speed = missile.zSpeed;
  // Plays the fall through in ticks to find its duration. With ticks of 0.1, height 10, no speed
  // and gravity -100, the height goes 10, 9, 7, 4, 0, which makes 0.5 seconds, so an aim 100 away
  // needs speed 200. The test for time 0 forces one step even from the ground, which keeps the
  // division below from dividing by zero.
  for (double height = missile.height; height > 0 || time == 0; time += tick_interval) {
    height += speed * tick_interval;
    speed += gravity * tick_interval;
  }
  missile.velocity = qvpMult(qvpSub(aim, missile.position), 1 / time);
}

void lobAtTarget(Skill& skill, double shortOfTarget) {
  prepareMissiles(skill, [&skill, shortOfTarget](Projectile& missile) {
    // The negated direction puts the aim on the caster's side: facing right, 40 short of a target
    // at 500 is 460.
    lob(missile, behind(*skill.target, -skill.caster.direction, shortOfTarget));
  });
}

void followTarget(Skill& skill) {
  prepareMissiles(skill, [&skill](Projectile& missile) { missile.enableTrack(*skill.target); });
}

void bounce(Skill& skill, int hits) {
  followTarget(skill);
  prepareMissiles(skill, [hits](Projectile& missile) { missile.enableJump(hits); });
}

void diveAtTarget(Skill& skill, double speed) {
  followTarget(skill);
  prepareMissiles(skill,
                  [&skill, speed](Projectile& missile) { dive(missile, skill.target->position, speed); });
}

void launchFromBehind(Skill& skill) {
  skill.operations().launchPoint.replace([&skill](const auto& base) -> LaunchPoint {
    constexpr double way = 400;
    constexpr double height = 10;
    // Facing right from 300 gives -100, which is clamped to 1; facing left from 500 gives 900,
    // clamped to 799.
    double x = base().position.x - way * skill.caster.direction;
    return {{std::clamp(x, 1.0, 799.0), 0}, height};
  });
}

namespace {

// The direction from a missile to a point of the ground, in space: x and y, and the part of the height.
struct SpaceDirection {
  Point ground;
  double height;
};

// The result has length 1: at height 300 with the aim 400 away the distance is 500, so the ground
// part is 0.8 and the height part -0.6. A missile already at its aim gets no direction, which
// avoids dividing by zero.
SpaceDirection towards(const Projectile& missile, Point aim) {
  Point way = qvpSub(aim, missile.position);
  double length = std::sqrt(qvpLengthSQ(way) + missile.height * missile.height);
  if (length == 0) return {qvpZero, 0};
  return {qvpMult(way, 1 / length), -missile.height / length};
}

// Adds to the speed the missile has. For a straight dive, clear velocity and zSpeed first.
void push(Projectile& missile, const SpaceDirection& direction, double speed) {
  missile.velocity = qvpAdd(missile.velocity, qvpMult(direction.ground, speed));
  missile.zSpeed += direction.height * speed;
}

}  // namespace

void dive(Projectile& missile, Point aim, double speed) {
  push(missile, towards(missile, aim), speed);
}

void steer(Projectile& missile, std::function<Unit*()> aim) {
  missile.operations().update.replace([&missile, aim = std::move(aim)](const auto& base, double dt) {
    constexpr double brake = 600;
    constexpr double steering = 8;
    base(dt);
    // Gravity is negative, so this raises zSpeed and offsets the pull.
    missile.zSpeed -= missile.skill.info->tileGravity * dt;
    // Asked anew each tick, so the target may change; with none the missile keeps its course.
    const Unit* target = aim();
    if (!target) return;
    SpaceDirection direction = towards(missile, target->position);
    // Stopping a climb uses up the budget first. With dt 0.1 it is 60; a climb of 20 leaves 40,
    // and the push is 40 * 8 = 320.
    double budget = brake * dt;
    if (missile.zSpeed > 0) {
      double used = std::min(budget, missile.zSpeed);
      missile.zSpeed -= used;
      budget -= used;
    }
    push(missile, direction, budget * steering);
  });
}

namespace {
constexpr int phaseChange = 56;
constexpr double enragedSize = 1.2;
}  // namespace

void enrage(Skill& skill, std::function<void()> change) {
  Unit& boss = skill.caster;
  skill.operations().start.replace([&boss](const auto& base, Unit* /*target*/) {
    addBuffRow(boss, phaseChange, boss);
    base(nullptr);
  });
  skill.operations().finish.replace([&boss, change = std::move(change)](const auto& base) {
    base();
    change();
    boss.endScalingAction();
  });
}

void growWhileEnraged(Skill& skill, double seconds) {
  skill.operations().onAttackFrame.replace([&skill, seconds](const auto& base) {
    // Read before base runs, as the attack frame may move the skill on to another event.
    double rest = Skill::getDurationFromAttackFrameToEnd(*skill.current_phase, *skill.next_event);
    base();
    skill.caster.startScalingAction(enragedSize, seconds > 0 ? seconds : rest);
  });
}

Point behind(const Unit& unit, int direction, double way) {
  return {unit.position.x + way * direction, unit.position.y};
}

void rideIn(Unit& unit, double speed) {
  // Camp 1 starts at -50 and moves right, camp -1 at 850 and moves left.
  unit.position.x = 400 - 450 * unit.camp;
  unit.walk_v = {speed * unit.camp, 0};
}

void whileDying(Unit& unit, double seconds, std::function<void()> action) {
  unit.operations().update.replace(
      [&unit, seconds, left = seconds, action = std::move(action)](const auto& base, double dt) mutable {
        if (unit.state != emUnitState_Dying) {
          // Any other state rewinds the clock, so the action runs once in each spell of dying that
          // lasts long enough.
          left = seconds;
        } else if (left > 0) {
          left -= dt;
          if (left <= 0) action();
        }
        base(dt);
      });
}

void playFacing(const Unit& unit, std::string_view effect, Point place, double zorder) {
  if (!unit.engine.view || effect.empty()) return;
  unit.engine.view->playEffectOnScene(effect, place, {static_cast<double>(unit.direction), 1}, 0, zorder);
}

void showThread(const Unit& from, Unit& to, std::string_view effect) {
  constexpr double middle = 48;
  if (from.engine.view) from.engine.view->addChainLink({effect, from.position, middle, &to}, layerTop);
}

// The hook keeps views of both names, so their text must outlive the skill; literals do.
void darkenSky(Skill& skill, std::string_view moon, std::string_view night) {
  skill.operations().start.replace([&skill, moon, night](const auto& base, Unit* target) {
    base(target);
    BattleView* view = skill.caster.engine.view;
    if (!view) return;
    constexpr Point middle{400, 0};
    constexpr double sky = 110, high = 155;
    view->playEffectOnScene(night, middle, {10, 5}, sky, layerBackground);
    view->playEffectOnScene(moon, middle, {1, 1}, high, layerBackground);
  });
}

namespace {

void leap(Unit& unit, const Unit& target) {
  constexpr double shortOfTarget = 30;
  constexpr double time = 0.25;
  Point way = qvpSub(target.position, unit.position);
  double length = std::sqrt(qvpLengthSQ(way));
  // Covers the way less 30 in 0.25 seconds: 230 away gives speed 800. From closer than 30 the
  // factor is negative and the unit moves back.
  unit.walk_v = length == 0 ? qvpZero : qvpMult(way, (1 - shortOfTarget / length) / time);
  if (unit.actor) unit.actor->launch(time);
}

}  // namespace

void leapAndStrike(Skill& skill, std::function<void()> land) {
  skill.operations().takeEffectOn.replace(
      [&skill, land = std::move(land)](const auto& base, Unit& target, Entity* source) {
        // The first effect only starts the leap and reports an empty result; damage comes with a
        // later one.
        if (skill.attack_counter == 1) {
          leap(skill.caster, *skill.target);
          return HitResult();
        }
        land();
        // Ends the leap, whose speed would otherwise carry the caster on.
        skill.caster.walk_v = qvpZero;
        return base(target, source);
      });
}

namespace {

// Whoever stands still for so long is seen to be at work.
void showGathering(Skill& skill) {
  skill.operations().update.replace(
      [&skill, since = 0.0](const auto& base, double dtAction, double dtCd) mutable {
        base(dtAction, dtCd);
        // Counts only while the skill can be triggered, so the effect shows after each full second
        // of waiting.
        since = skill.canTrigger() ? since + dtAction : 0;
        if (since < 1) return;
        since = 0;
        if (skill.caster.actor) skill.caster.actor->addEffect("eff_launch_KOTL_ult.cha", -1);
      });
}

}  // namespace

// The first attack frame starts the charge and the second strikes with it. Between the two,
// trigger can release it early, and an interruption strikes with what has been gathered. strength
// turns the charge, from 0 to 1, into a factor on the power.
void channel(Skill& skill, double (*strength)(double charge)) {
  struct State {
    double ultbegin = 0;
    double ultcharge = 0;
  };
  constexpr double fullCharge = 5;  // seconds
  Unit& caster = skill.caster;
  State& state = caster.engine.keep(State{});
  SkillOperations& operations = skill.operations();
  // Haste and slowness would change what the charge is worth.
  skill.change([](SkillInfo& info) { info.noSpeeder = true; });

  operations.onAttackFrame.replace([&skill, &caster, &state, fullCharge](const auto& base) {
    if (skill.attack_counter == 0) {
      if (caster.manually_casting) caster.engine.unfreeze();
      caster.manually_casting = false;
      state.ultbegin = skill.current_phase_elapsed;
      // Set by hand, as base is not called for this frame.
      skill.attack_counter = 1;
    } else if (skill.attack_counter == 1) {
      // Begun at 0.5 and released at 3, the charge is 2.5 / 5 = 0.5; beyond 5 seconds it stays 1.
      // It must be set before base, whose blow may already ask for the power.
      state.ultcharge = std::min(fullCharge, skill.current_phase_elapsed - state.ultbegin) / fullCharge;
      base();
    }
  });
  operations.canTrigger.replace([&skill, &caster](const auto& /*base*/) {
    return caster.current_skill == &skill && skill.attack_counter == 1;
  });
  operations.trigger.replace([&skill](const auto& /*base*/) {
    skill.onAttackFrame();
    skill.gotoEventIdx(2);
  });
  operations.interrupt.replace([&skill](const auto& base) {
    // Comes before base, while the phase time that measures the charge is still there.
    skill.onAttackFrame();
    base();
  });
  showGathering(skill);
  operations.power.replace([&state, strength](const auto& base, Entity& source, Unit& target) {
    return base(source, target) * strength(state.ultcharge);
  });
}

}  // namespace qv::battle::heroes
