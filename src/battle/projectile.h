#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <utility>
#include <vector>

#include "battle/entity.h"
#include "battle/operations.h"
#include "battle/view.h"

namespace qv::battle {

class Chain;
class Projectile;
class Skill;
class Unit;

// How often each unit was struck by one missile or chain.
class HitCounts {
 public:
  int of(const Unit& unit) const;
  void add(const Unit& unit);

 private:
  std::vector<std::pair<const Unit*, int>> counts;
};

// What scripts may replace on one missile.
struct ProjectileOperations {
  explicit ProjectileOperations(Projectile& projectile);
  Hook<void(double)> update;
  Hook<Unit*()> findNextTaeget;
};

// A missile in flight. It reads speed, gravity and reach from its skill's info at every tick, hits what it
// crosses along x, and goes on acting after its caster has died.
class Projectile : public Entity {
 public:
  // Stands at the skill's launch point and flies at the skill's target. `BattleEngine::addProjectile` takes
  // it into the battle.
  explicit Projectile(Skill& skill);

  void update(double dt) override { replaced ? replaced->update(dt) : baseUpdate(dt); }
  Unit* findNextTaeget() { return replaced ? replaced->findNextTaeget() : baseFindNextTaeget(); }
  ProjectileOperations& operations();

  // Aims once at the unit's place, and can hit nobody else from now on.
  void enableTrack(Unit& target);
  // Hits up to so many times, aiming anew after each.
  void enableJump(int times);
  void terminate() override;

  Skill& skill;
  int affect_camp;
  HitCounts affect_times;
  double distance = 0;
  double max_distance = std::numeric_limits<double>::infinity();
  std::int64_t birthtick;
  double zSpeed = 0;
  Point previous_position;
  bool track = false;
  Unit* track_target = nullptr;
  int jumps = 0;             // hits left before it ends; 0 and 1 both mean one
  Unit* source = nullptr;    // the unit it aimed at last
  double factor = 1;         // for the script that made it: a share of the power
  Unit* mytarget = nullptr;  // for the script that made it: what it steers to

  std::shared_ptr<EntityActor> actor;

 protected:
  EntityActor* shownBy() const override { return actor.get(); }

 private:
  friend struct ProjectileOperations;
  void baseUpdate(double dt);
  Unit* baseFindNextTaeget();
  void pierce();
  void strikeFirst();
  void hit(Unit& target);
  // The share of the last tick after which it crossed the unit, or below 0 when it did not.
  double collideCheck(const Unit& unit) const;
  void aimAt(Point target);

  std::unique_ptr<ProjectileOperations> replaced;
};

// What scripts may replace on one chain.
struct ChainOperations {
  explicit ChainOperations(Chain& chain);
  Hook<void()> jump;
};

// A chain lightning: strikes the skill's target and leaps on to further units.
class Chain : public Entity {
 public:
  // Strikes nobody yet: whoever makes a chain calls `jump` once and hands it to `BattleEngine::addChain`.
  explicit Chain(Skill& skill);

  void update(double dt) override;
  void jump() { replaced ? replaced->jump() : baseJump(); }
  ChainOperations& operations();

  Skill& skill;
  Unit* source;  // the caster, later the unit struck before
  Unit* target;
  double jumps_remaining;
  double jump_timer = 0;
  HitCounts affect_times;
  EffectLayer layer = layerMain;  // where its links are drawn

 private:
  friend struct ChainOperations;
  void baseJump();

  std::unique_ptr<ChainOperations> replaced;
};

// The next unit for a chain or a bouncing missile: least struck, then nearest to 80 units from the last one.
Unit* findNextTaeget(Skill& skill, const Unit* source, const HitCounts& affect_times);

}  // namespace qv::battle
