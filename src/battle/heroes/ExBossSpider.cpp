#include <algorithm>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int spiderCalm = 159;
constexpr std::string_view invulnerable = "ExBossSpider_Invulnerable";

struct BossSpiderState {
  Buff* uncon_buff = nullptr;
  double needMakeupPercent = 0;  // of the maximum health, at the next beat
};

void removeFirst(Unit& unit, std::string_view buffName) {
  for (Buff* buff : unit.buff_list) {
    if (buff->info.name != buffName) continue;
    unit.removeBuff(*buff);
    return;
  }
}

// Runs `beat` half a second after the buff was made and every second from then on.
void beatEverySecond(Buff& buff, std::function<void()> beat) {
  buff.count = 0.5;
  buff.operations().update.replace([&buff, beat = std::move(beat)](const auto& base, double dt) {
    base(dt);
    buff.count -= dt;
    if (buff.count > 0) return;
    buff.count += 1;
    beat();
  });
}

// Shakes off what foes have laid on it, and the more health it lacks, the more it will heal.
void prepare(Unit& unit, BossSpiderState& state) {
  std::vector<Buff*> foreign;
  for (Buff* buff : unit.buff_list) {
    if (buff->caster.camp != unit.camp || buff->info.name == invulnerable) foreign.push_back(buff);
  }
  for (Buff* buff : foreign) takeOff(*buff);
  addBuffRow(unit, spiderCalm, unit);
  state.needMakeupPercent = 0.213 * std::min(0.618, 1 - unit.hp / unit.attribs[Attribute::HP]);
}

void healOverTime(Unit& unit, Skill& skill, BossSpiderState& state) {
  skill.operations().start.replace([&unit, &state](const auto& base, Unit* target) {
    prepare(unit, state);
    base(target);
  });
  // While it heals, it can be stopped.
  skill.operations().onAttackFrame.replace([&unit, &state](const auto& base) {
    removeFirst(unit, invulnerable);
    if (state.uncon_buff) removeFirst(unit, state.uncon_buff->info.name);
    base();
  });
  prepareBuffs(skill, [&unit, &state](Buff& buff) {
    beatEverySecond(buff, [&target = buff.owner, &state] {
      double maximum = target.attribs[Attribute::HP];
      if (target.hp < maximum) target.takeHeal(state.needMakeupPercent * maximum);
      state.needMakeupPercent *= 0.9;
    });
    buff.operations().onRemoved.replace([&unit, &state](const auto& base) {
      base();
      unit.global_cd = 1.5;
      removeFirst(unit, invulnerable);
      if (state.uncon_buff) unit.addBuff(*state.uncon_buff);
    });
  });
}

void poison(Unit& unit, Skill& skill) {
  prepareBuffs(skill, [&unit, &skill](Buff& buff) {
    beatEverySecond(buff, [&unit, &target = buff.owner, damagePerSec = skill.info->scriptArg[1]] {
      // Nobody reaches a hero whom the player lets cast.
      if (target.manually_casting) return;
      target.takeDamage(
          {.amount = damagePerSec, .damage_type = DamageType::AP, .source = &unit, .crit_mod = 0});
    });
  });
}

}  // namespace

// Nobody controls it but while it spins itself in to heal.
void ExBossSpider(Unit& unit) {
  BossSpiderState& state = unit.engine.keep(BossSpiderState{});
  unit.operations().reset.replace([&unit, &state](const auto& base) {
    base();
    if (state.uncon_buff) return;
    state.uncon_buff = &unit.engine.BuffCreate(buffRow(unit, unshakable), unit, unit);
    unit.addBuff(*state.uncon_buff);
  });
  if (Skill* second = unit.skill("ExBossSpider_atk2")) healOverTime(unit, *second, state);
  if (Skill* fourth = unit.skill("ExBossSpider_atk4")) poison(unit, *fourth);
}

}  // namespace qv::battle::heroes
