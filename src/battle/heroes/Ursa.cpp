#include <algorithm>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int ursaMark = 134;

// A hit on a marked enemy counts on its mark and strikes the harder the more it has counted. One on an
// unmarked enemy marks it.
void strikeMarks(Skill& skill, const Skill& awakening, bool countsOnEveryMark) {
  skill.operations().getDamage.replace(
      [&skill, &awakening, countsOnEveryMark](const auto& base, Unit& target, Damage damage) {
        constexpr double most = 5;
        const Buff* counted = nullptr;
        for (Buff* mark : target.buff_list) {
          if (mark->info.id != ursaMark) continue;
          mark->count += 1;
          mark->timer = 7;
          counted = mark;
          if (!countsOnEveryMark) break;
        }
        if (counted) damage.amount += std::min(counted->count, most) * awakening.info->basicNum;
        double lost = base(target, damage);
        if (!counted && lost > 0) addBuffRow(target, ursaMark, skill.caster);
        return lost;
      });
}

// Marks its target with every hit. Only where no new mark takes hold does the last one add to the hit.
void leaveMarks(Skill& skill) {
  skill.operations().getDamage.replace([&skill](const auto& base, Unit& target, Damage damage) {
    constexpr double bonus = 0.05;
    addBuffRow(target, ursaMark, skill.caster);
    double counted = 0;
    for (const Buff* mark : target.buff_list) {
      if (mark->info.id == ursaMark) counted = mark->count;
    }
    damage.amount += counted * bonus;
    return base(target, damage);
  });
}

}  // namespace

// Awakened, every hit on the same enemy hurts more than the one before.
void Ursa(Unit& unit) {
  if (!protoAwake(unit.proto)) return;
  if (Skill* awakening = unit.skill("Ursa_awake")) {
    if (Skill* attack = unit.skill("Ursa_atk")) strikeMarks(*attack, *awakening, false);
    if (Skill* ultimate = unit.skill("Ursa_ult")) strikeMarks(*ultimate, *awakening, true);
  }
  if (Skill* passive = unit.skill("Ursa_pasv3")) leaveMarks(*passive);
}

}  // namespace qv::battle::heroes
