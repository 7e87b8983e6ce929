/*
 * Turns a running battle into nested records and lists that can be looked at. battleState writes
 * the clock and the settings itself and has each unit described, which in turn has its skills and
 * buffs described. It reads the engine and changes nothing in it.
 */
#include "battle/battlestate.h"

#include "battle/engine.h"

namespace qv::battle {

namespace {

Value stateOf(const Skill& skill) {
  Value state = Value::record({{"name", skill.display()}, {"cd_remaining", skill.cd_remaining}});
  // Another unit is named by its index, not described in full: two units that target each other
  // would otherwise be written without end. The field is absent when there is no target.
  if (skill.target) state.set("target", skill.target->index_in_engine);
  return state;
}

Value stateOf(const Buff& buff) {
  Value state = Value::record({{"name", buff.info.name}, {"caster", buff.caster.index_in_engine}});
  // A missing timer means that the buff does not run out by time, and a missing shield that it has
  // none. A shield of 0 is still written.
  if (buff.timer) state.set("timer", *buff.timer);
  if (buff.shield) state.set("shield", *buff.shield);
  return state;
}

Value stateOf(const Unit& unit) {
  Value skills = Value::list(), buffs = Value::list();
  for (const Skill* skill : unit.skill_list) skills.append(stateOf(*skill));
  for (const Buff* buff : unit.buff_list) buffs.append(stateOf(*buff));
  Value state = Value::record({{"name", unit.display()},
                               {"tid", unit.tid},
                               {"camp", unit.camp},
                               {"level", unit.level},
                               {"stars", unit.stars},
                               {"rank", unit.rank},
                               {"hp", unit.hp},
                               {"mp", unit.mp},
                               {"x", unit.position.x},
                               {"y", unit.position.y},
                               {"state", static_cast<int>(unit.state)},
                               {"action_name", unit.action_name},
                               {"action_elapsed", unit.action_elapsed},
                               {"skill_list", skills},
                               {"buff_list", buffs},
                               {"dmg_statistics", unit.dmg_statistics}});
  // Gives just the name; the cooldown stands with the same skill in skill_list.
  if (unit.current_skill) state.set("current_skill", unit.current_skill->display());
  return state;
}

}  // namespace

Value battleState(const BattleEngine& engine) {
  // Without a stage there is no battle to describe, and its id is read below, so the result is an
  // empty value.
  if (!engine.stage_info) return {};
  Value units = Value::list(), operations = Value::list();
  for (const Unit* unit : engine.unit_list) units.append(stateOf(*unit));
  for (std::int64_t operation : engine.getOprationList()) operations.append(operation);
  // Modes, like the states of units, are written as the numbers of their enums, so reordering an
  // enum changes what a reader sees. Projectiles and npcs are merely counted.
  return Value::record({{"mode", static_cast<int>(engine.mode)},
                        {"stage", engine.stage_info->id},
                        {"wave_id", engine.wave_id},
                        {"ticks", engine.ticks},
                        {"time_limit", engine.time_limit},
                        {"running", engine.running},
                        {"result_stars", engine.result_stars},
                        {"freeze_level", engine.freeze_level},
                        {"operations", operations},
                        {"unit_list", units},
                        {"projectiles", engine.projectile_list.size()},
                        {"npcs", engine.npc_list.size()}});
}

}  // namespace qv::battle
