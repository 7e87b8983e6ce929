/*
 * Moves missiles and chain lightnings from launch to last strike. Each tick a missile tests the
 * stretch it has just flown against the affected camp and strikes through its skill; terminate
 * then turns it to a further unit or ends it. A chain has no flight: it strikes again whenever its
 * timer runs out. Both count strikes per unit and share one search for the next unit. Base methods
 * run until operations puts replaceable hooks before them.
 */
#include "battle/projectile.h"

#include <cmath>
#include <limits>

#include "battle/engine.h"

namespace qv::battle {

int HitCounts::of(const Unit& unit) const {
  for (const auto& [struck, times] : counts) {
    if (struck == &unit) return times;
  }
  return 0;
}

void HitCounts::add(const Unit& unit) {
  for (auto& [struck, times] : counts) {
    if (struck == &unit) {
      ++times;
      return;
    }
  }
  counts.emplace_back(&unit, 1);
}

Unit* findNextTaeget(Skill& skill, const Unit* source, const HitCounts& affect_times) {
  constexpr double preferredSquare = 80 * 80;
  Unit* choice = nullptr;
  int choiceTimes = std::numeric_limits<int>::max();
  double choiceScore = std::numeric_limits<double>::infinity();
  const std::vector<Unit*>& candidates = skill.caster.engine.alive(skill.targetCamp());
  for (size_t i = candidates.size(); source && i-- > 0;) {
    Unit* unit = candidates[i];
    if (unit == source || unit->has(ControlEffect::untargetable)) continue;
    int times = affect_times.of(*unit);
    // A distance of 60 scores |3600 - 6400| = 2800 and one of 100 scores 3600, so 60 is preferred.
    // On a full tie the unit earlier in the list wins, as the walk runs backwards and an equal one
    // replaces the choice.
    double score = std::abs(qvpDistanceSQ(unit->position, source->position) - preferredSquare);
    if (times > choiceTimes || score > choiceScore) continue;
    if (score <= skill.min_range_sq || score >= skill.max_range_sq) continue;
    choice = unit;
    choiceTimes = times;
    choiceScore = score;
  }
  return choice;
}

// --- missiles ---

ProjectileOperations::ProjectileOperations(Projectile& projectile)
    : update(own<&Projectile::baseUpdate>(projectile)),
      findNextTaeget(own<&Projectile::baseFindNextTaeget>(projectile)) {}

ProjectileOperations& Projectile::operations() {
  if (!replaced) replaced = std::make_unique<ProjectileOperations>(*this);
  return *replaced;
}

Projectile::Projectile(Skill& skill)
    : Entity(skill.caster.engine),
      skill(skill),
      affect_camp(skill.affectedCamp()),
      birthtick(skill.caster.engine.ticks),
      zSpeed(skill.info->tileZSpeed) {
  camp = skill.caster.camp;
  if (skill.info->tileDistance != 0) max_distance = skill.info->tileDistance;
  LaunchPoint start = skill.launchPoint();
  position = start.position;
  height = start.height;
  previous_position = position;

  Point way = skill.target ? qvpSub(skill.target->position, position) : qvpZero;
  if (!skill.info->aimTarget) way.y = 0;
  velocity = way == qvpZero ? Point{static_cast<double>(skill.caster.direction), 0}
                            : qvpMult(qvpNormalize(way), skill.info->tileXYSpeed);
}

void Projectile::aimAt(Point target) {
  Point way = qvpSub(target, position);
  // Normalizing a zero way would divide by zero, so the old course stays. A way of (30, 40)
  // becomes (0.6, 0.8) times the speed.
  if (way != qvpZero) velocity = qvpMult(qvpNormalize(way), skill.info->tileXYSpeed);
}

void Projectile::enableTrack(Unit& target) {
  // The flag outlives the pointer: a lost target clears track_target, but terminate still locks on
  // to the next unit because track is set.
  track = true;
  track_target = &target;
  aimAt(target.position);
}

void Projectile::enableJump(int times) {
  jumps = times;
  source = skill.target;
}

void Projectile::baseUpdate(double dt) {
  if (birthtick == engine.ticks) return;
  if (track_target && (!track_target->isAlive() || track_target->has(ControlEffect::untargetable))) {
    track_target = nullptr;
  }
  const SkillInfo& info = *skill.info;
  previous_position = position;
  move(dt);
  height += zSpeed * dt;
  zSpeed += info.tileGravity * dt;
  distance += info.tileXYSpeed * dt;

  if (info.tileOTTHeight == 0 || height < info.tileOTTHeight) info.tilePiercing ? pierce() : strikeFirst();
  if (!terminated && height <= 0 && skill.info->aoeOrigin != AreaOrigin::None) {
    skill.takeEffectAt(position);
    terminate();
  }
  if (!terminated && (isOutOfStage() || height < 0 || distance > max_distance)) terminate();
}

void Projectile::pierce() {
  for (Unit* unit : engine.foreachAliveUnit(affect_camp)) {
    // A unit whose edge was reached in one tick can be crossed again at its centre in the next;
    // the count keeps it from being struck twice.
    if (affect_times.of(*unit) == 0 && collideCheck(*unit) >= 0) hit(*unit);
  }
}

void Projectile::strikeFirst() {
  Unit* first = nullptr;
  double earliest = 1;
  const std::vector<Unit*>& units = engine.alive(affect_camp);
  for (size_t i = units.size(); i-- > 0;) {
    double when = collideCheck(*units[i]);
    if (when < 0 || when >= earliest) continue;
    first = units[i];
    earliest = when;
  }
  if (!first) return;
  hit(*first);
  terminate();
}

double Projectile::collideCheck(const Unit& unit) const {
  constexpr double missed = -1;
  if ((track_target && track_target != &unit) || unit.has(ControlEffect::untargetable)) return missed;
  double now = position.x - unit.position.x;
  double before = previous_position.x - unit.previous_position.x;
  double reach = unit.info.collideRadius;
  // On the same side at both ends the near edge counts, otherwise the centre. With reach 5, a way
  // from -12 to -4 becomes -7 to 1, and the crossing lies at 7 / 8 = 0.875 of the tick.
  if (now > 0 && before > 0) {
    now -= reach;
    before -= reach;
  } else if (now < 0 && before < 0) {
    now += reach;
    before += reach;
  }
  // Side by side all the time: only a piercing missile, which takes hits up to the very end, strikes.
  if (now == before) return now == 0 ? 1 : missed;
  double when = -before / (now - before);
  return when >= 0 && when <= 1 ? when : missed;
}

void Projectile::hit(Unit& target) {
  if (skill.info->aoeOrigin != AreaOrigin::None) {
    skill.takeEffectAt(target.position, this);
  } else {
    skill.takeEffectOn(target, this);
  }
  // Only the unit run into is counted, whatever the effect achieved. This must happen before
  // terminate, whose search reads the counts.
  affect_times.add(target);
}

void Projectile::terminate() {
  // Starting from 3, the hits leave 2, 1 and 0: two new aims, three hits. From 0 or 1 the first
  // call ends the flight.
  --jumps;
  Unit* next = jumps > 0 && !isOutOfStage() ? findNextTaeget() : nullptr;
  if (!next) {
    terminated = true;
    return;
  }
  aimAt(next->position);
  if (track) track_target = next;
  source = next;
}

Unit* Projectile::baseFindNextTaeget() {
  return battle::findNextTaeget(skill, source, affect_times);
}

// --- chain lightning ---

ChainOperations::ChainOperations(Chain& chain) : jump(own<&Chain::baseJump>(chain)) {}

ChainOperations& Chain::operations() {
  if (!replaced) replaced = std::make_unique<ChainOperations>(*this);
  return *replaced;
}

Chain::Chain(Skill& skill)
    : Entity(skill.caster.engine),
      skill(skill),
      source(&skill.caster),
      target(skill.target),
      jumps_remaining(skill.info->chainJumps) {}

void Chain::baseJump() {
  --jumps_remaining;
  // Adding instead of setting keeps the overshoot: a timer at -0.02 with a gap of 0.25 waits 0.23.
  jump_timer += skill.info->chainGap;
  if (!target) return;
  affect_times.add(*target);
  skill.takeEffectOn(*target);
  if (!engine.view || skill.info->chainEffect.empty()) return;
  constexpr double leapHeight = 12;
  // A chain may strike its own caster and leap on from there, so the source alone does not prove
  // that this is the first link.
  bool first = source == &skill.caster && jumps_remaining == skill.info->chainJumps - 1;
  LaunchPoint start = first ? skill.launchPoint() : LaunchPoint{source->position, leapHeight};
  engine.view->addChainLink({skill.info->chainEffect, start.position, start.height, target}, layer);
}

void Chain::update(double dt) {
  jump_timer -= dt;
  if (jump_timer > 0) return;
  // A chain without a target passes null as the source, finds nobody and ends here.
  Unit* next = jumps_remaining > 0 ? findNextTaeget(skill, target, affect_times) : nullptr;
  if (!next) {
    terminate();
    return;
  }
  source = target;
  target = next;
  jump();
}

}  // namespace qv::battle
