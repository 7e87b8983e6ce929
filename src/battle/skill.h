#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battle/entity.h"
#include "battle/operations.h"
#include "tables/battletables.h"

namespace qv::battle {

class Buff;
class Chain;
class Projectile;
class Skill;
class Unit;

enum class DamageField { hp, mp };

// One blow, as it is asked of `Unit::takeDamage`.
struct Damage {
  double amount = 0;  // the raw power; below 0 counts as 0
  DamageType damage_type = DamageType::AD;
  DamageField field = DamageField::hp;
  Unit* source = nullptr;  // whose attributes strike, and who gets the credit
  double coefficient = 1;  // scales the defence
  double crit_mod = 1;     // scales the critical chance
};

// What became of a skill's effect on one unit.
struct HitResult {
  bool success = false;
  double damage = 0;
  explicit operator bool() const { return success; }
};

// Whether a skill may be cast now, and if not, why.
struct CastAnswer {
  bool allowed = false;
  const char* reason = "";
  explicit operator bool() const { return allowed; }
};

struct LaunchPoint {
  Point position;
  double height = 0;
};

// What scripts may replace on one skill.
struct SkillOperations {
  explicit SkillOperations(Skill& skill);
  // casting
  Hook<void(double, double)> update;  // seconds of action time, seconds of cooldown time
  Hook<CastAnswer(Unit*)> canCastWithTarget;
  Hook<bool()> willCast;    // asked by the AI and the automatic combat, not for a tap
  Hook<bool()> canTrigger;  // a second tap does something
  Hook<void()> trigger;
  Hook<bool()> target_selector;  // the skill chooses among candidates, also when it is tested
  Hook<Unit*(Unit*)> selectTarget;
  Hook<void(Unit*)> start;
  Hook<void(int)> startPhase;
  Hook<void()> onPhaseFinished;
  Hook<void()> finish;  // every end of a cast comes here, also interruption and death
  Hook<void()> interrupt;
  // striking
  Hook<void()> onAttackFrame;
  Hook<Projectile*()> createProjectile;
  Hook<Chain*()> createChain;
  Hook<Buff*(Unit&)> createBuff;
  Hook<void(Point, Entity*)> takeEffectAt;
  Hook<HitResult(Unit&, Entity*)> takeEffectOn;
  Hook<double(Entity&, Unit&)> power;  // who delivers the hit, who is hit
  Hook<double(Unit&, Damage)> getDamage;
  Hook<LaunchPoint()> launchPoint;
};

// One active skill of one unit. While it is cast it plays its phases, the actions of the caster's figure, and
// at each attack frame it fires a missile or a chain or strikes at once.
class Skill {
 public:
  Skill(const SkillEntry& entry, Unit& caster, double level);
  Skill(const Skill&) = delete;

  // --- replaceable operations, see SkillOperations ---
  void update(double dtAction, double dtCd) {
    replaced ? replaced->update(dtAction, dtCd) : baseUpdate(dtAction, dtCd);
  }
  CastAnswer canCastWithTarget(Unit* target) {
    return replaced ? replaced->canCastWithTarget(target) : baseCanCastWithTarget(target);
  }
  bool willCast() { return replaced ? replaced->willCast() : true; }
  bool canTrigger() { return replaced ? replaced->canTrigger() : false; }
  void trigger() {
    if (replaced) replaced->trigger();
  }
  bool target_selector() { return replaced ? replaced->target_selector() : baseTargetSelector(); }
  Unit* selectTarget(Unit* preferred) {
    return replaced ? replaced->selectTarget(preferred) : baseSelectTarget(preferred);
  }
  void start(Unit* target) { replaced ? replaced->start(target) : baseStart(target); }
  void startPhase(int index) { replaced ? replaced->startPhase(index) : baseStartPhase(index); }
  void onPhaseFinished() { replaced ? replaced->onPhaseFinished() : baseOnPhaseFinished(); }
  void finish() { replaced ? replaced->finish() : baseFinish(); }
  void interrupt() { replaced ? replaced->interrupt() : baseInterrupt(); }

  void onAttackFrame() { replaced ? replaced->onAttackFrame() : baseOnAttackFrame(); }
  Projectile* createProjectile() { return replaced ? replaced->createProjectile() : baseCreateProjectile(); }
  Chain* createChain() { return replaced ? replaced->createChain() : baseCreateChain(); }
  Buff* createBuff(Unit& target) { return replaced ? replaced->createBuff(target) : baseCreateBuff(target); }
  void takeEffectAt(Point location, Entity* source = nullptr) {
    replaced ? replaced->takeEffectAt(location, source) : baseTakeEffectAt(location, source);
  }
  HitResult takeEffectOn(Unit& target, Entity* source = nullptr) {
    return replaced ? replaced->takeEffectOn(target, source) : baseTakeEffectOn(target, source);
  }
  double power(Entity& source, Unit& target) {
    return replaced ? replaced->power(source, target) : basePower(source, target);
  }
  double getDamage(Unit& target, const Damage& damage) {
    return replaced ? replaced->getDamage(target, damage) : baseGetDamage(target, damage);
  }
  LaunchPoint launchPoint() { return replaced ? replaced->launchPoint() : baseLaunchPoint(); }

  SkillOperations& operations();

  // --- plain operations ---
  std::string display() const;  // its name in the battle log
  // Builds the phases anew from the figure that the caster now has.
  void rebuildPhaseList(const PuppetInfo* puppet);
  // Back to the state of a new skill.
  void reset();
  void pause() { is_update = false; }
  void resume() { is_update = true; }
  // Pays for a cast and begins it with that phase: what `start` does once it has chosen its target.
  void beginCast(int phase);
  // Fires a missile or a chain at the target, or strikes at once, as the row says.
  void strike();
  // Jumps to the moment of an attack frame of the present phase, counted from 1, without striking.
  void gotoEventIdx(int index);
  // Seconds from an attack frame to the end of its phase.
  static double getDurationFromAttackFrameToEnd(const Phase& phase, const AttackFrame& event) {
    return phase.duration - event.Time;
  }
  // The sides that the skill reaches now; an enchanted caster turns them around.
  int affectedCamp() const;
  int targetCamp() const;
  // Whether a selector may choose that unit of the target camp now.
  bool isCandidate(const Unit& unit) const;
  // How much a selector likes a candidate; "random" draws a number.
  double selectorValue(const Unit& candidate) const;
  // To be called after "Max Range" or "Min Range" of the info have changed.
  void updateRange();
  // Changes columns of the info and recomputes the range. The change stays until `takeBack` gets the number
  // that this answers, or for good. Changes of several scripts may lie on one skill and go in any order.
  using ColumnChange = std::function<void(SkillInfo&)>;
  int change(ColumnChange columns);
  void takeBack(int change);

  // Whether a point lies in a shape whose origin is (0, 0) and which looks along x. Borders belong to it.
  static bool testPointInShape(Point point, AreaShape shape, double arg1, double arg2);

  // The row of the skill with its growth: what it costs, reaches and does. Scripts may write it, and put
  // another one in its place; the shared rows never change.
  SkillInfo* info;
  Unit& caster;
  double level;

  double cd_remaining = 0;  // may be cast once this is not above 0
  Unit* target = nullptr;
  bool casting = false;
  bool is_update = true;  // false: the AI does not choose it
  bool can_cast = false;
  std::int64_t can_cast_tick = -1;

  std::vector<const Phase*> phase_list;
  int current_phase_idx = 0;  // from 1; 0 before any
  const Phase* current_phase = nullptr;
  double current_phase_elapsed = 0;
  int next_event_idx = 0;  // from 1
  const AttackFrame* next_event = nullptr;
  int attack_counter = 0;  // attack frames fired since the cast started

  double max_range_sq = 0, min_range_sq = 0;

 private:
  friend struct SkillOperations;
  void baseUpdate(double dtAction, double dtCd);
  CastAnswer baseCanCastWithTarget(Unit* target);
  bool baseTargetSelector() const { return info->targetType >= TargetType::Random; }
  Unit* baseSelectTarget(Unit* preferred);
  void baseStart(Unit* target);
  void baseStartPhase(int index);
  void baseOnPhaseFinished();
  void baseFinish();
  void baseInterrupt();
  void baseOnAttackFrame();
  Projectile* baseCreateProjectile();
  Chain* baseCreateChain();
  Buff* baseCreateBuff(Unit& target);
  void baseTakeEffectAt(Point location, Entity* source);
  HitResult baseTakeEffectOn(Unit& target, Entity* source);
  double basePower(Entity& source, Unit& target);
  double baseGetDamage(Unit& target, const Damage& damage);
  LaunchPoint baseLaunchPoint();

  void setNextEvent(int index);
  Unit* bestCandidate() const;
  void strikeArea(Point centre);
  void heal(Unit& unit, double strength);
  bool dodges(const Unit& unit);
  double hit(Unit& unit, double strength);
  bool layBuff(Unit& unit);  // false when the buff missed
  void knock(Unit& unit);

  void applyChanges();
  void useRange(const SkillInfo& row);

  struct LaidChanges {
    SkillInfo unchanged;
    std::vector<ColumnChange> changes;  // empty: taken back
  };

  std::unique_ptr<SkillOperations> replaced;
  std::unique_ptr<LaidChanges> laid;  // none: nobody has changed the info yet
  SkillInfo ownInfo;
  BuffInfo ownBuff;
};

// Changes some columns of a skill's info until the end of the block:
//   InfoChange change(skill);
//   change->shapeArg1 = 231;
//   base();
class InfoChange {
 public:
  explicit InfoChange(Skill& skill) : skill(skill), kept(skill.info), changed(*skill.info) {
    skill.info = &changed;
  }
  InfoChange(const InfoChange&) = delete;
  ~InfoChange() { skill.info = kept; }
  SkillInfo* operator->() { return &changed; }

 private:
  Skill& skill;
  SkillInfo* kept;
  SkillInfo changed;
};

}  // namespace qv::battle
