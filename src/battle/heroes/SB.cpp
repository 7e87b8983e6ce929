#include <algorithm>
#include <cmath>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int rush = 148, waitingRush = 149, swept = 6;  // buffs
constexpr double middle = 400;
constexpr double rushSpeed = 300;
constexpr double rushEnd = 80;  // before the middle of the field

bool hasAlly(const Unit& unit) {
  const std::vector<Unit*>& units = unit.engine.unit_list;
  return std::any_of(units.begin(), units.end(),
                     [&](const Unit* other) { return other->camp == unit.camp && other->name != unit.name; });
}

// Throws a unit that the charge meets onto a line near the middle of the field, and strikes it.
void sweepUp(Unit& unit, Skill& charge, Unit& caught) {
  int ahead = unit.getInitDir();
  double x = caught.position.x;
  double line = middle - 10 + ahead * 0.05 * (ahead > 0 ? x : 800 - x);
  double way = std::abs(x - line);
  caught.knockup(std::max(0.3, way / 400), {way * ahead, 0});
  addBuffRow(caught, swept, unit);
  playFacing(unit, charge.info->pointEffect, caught.position, charge.info->pointZorder);
  charge.takeEffectOn(caught, &unit);
}

// Sweeps up everyone whom the charge meets now for the first time.
void sweep(Unit& unit, Skill& charge, std::vector<Unit*>& caught) {
  constexpr double reach = 120;
  Point origin = qvpAdd(unit.position, {charge.info->xShift * unit.direction, 0});
  for (Unit* other : unit.engine.foreachAliveUnit(charge.affectedCamp())) {
    if (std::find(caught.begin(), caught.end(), other) != caught.end()) continue;
    Point place = qvpSub(other->position, origin);
    place.x *= unit.direction;
    if (!Skill::testPointInShape(place, charge.info->aoeShape, reach, charge.info->shapeArg2)) continue;
    caught.push_back(other);
    sweepUp(unit, charge, *other);
  }
}

// Charges in from outside the field with everyone swept along who stands in the way.
void chargeThrough(Unit& unit, Skill& charge) {
  std::vector<Unit*>& caught = unit.engine.keep(std::vector<Unit*>());
  charge.operations().start.replace([&unit, &charge, &caught](const auto& base, Unit* target) {
    base(target);
    caught.clear();
    int ahead = unit.getInitDir();
    double time = charge.next_event ? charge.next_event->Time : 0;
    unit.position = {middle - (rushEnd + rushSpeed * time) * ahead, 0};
    unit.walk_v = {rushSpeed * ahead, 0};
    Buff* buff = addBuffRow(unit, rush, unit);
    if (!buff) return;
    buff->operations().update.replace([&unit, &charge, &caught](const auto& base, double dt) {
      sweep(unit, charge, caught);
      base(dt);
    });
  });
  charge.operations().onAttackFrame.replace([&unit](const auto& /*base*/) {
    unit.position = {middle - rushEnd * unit.getInitDir(), 0};
    if (Buff* buff = unit.buff(rush)) unit.removeBuff(*buff);
    unit.walk_v = qvpZero;
  });
}

}  // namespace

// Waits outside the field while others fight, then charges in. Alone he has nobody to wait for.
void SB(Unit& unit) {
  Skill* charge = unit.skill("SB_atk2");
  unit.operations().reset.replace([&unit, charge](const auto& base) {
    base();
    unit.position.x = middle - 480 * unit.getInitDir();
    if (!charge) return;
    if (hasAlly(unit)) {
      addBuffRow(unit, waitingRush, unit);
    } else {
      charge->cd_remaining = 999;
    }
  });
  if (charge) chargeThrough(unit, *charge);

  if (Skill* ultimate = unit.skill("SB_ult")) {
    ultimate->operations().start.replace([&unit, ultimate](const auto& base, Unit* target) {
      base(target);
      if (ultimate->target) unit.setPosition(behind(*ultimate->target, unit.direction));
    });
  }
  Skill* awakening = unit.skill("SB_awake");
  if (awakening && protoAwake(unit.proto)) {
    whileDying(unit, 1, [&unit, awakening] {
      awakening->takeEffectAt(unit.position);
      unit.engine.deliverBall(unit, *awakening, 1);
    });
  }
}

}  // namespace qv::battle::heroes
