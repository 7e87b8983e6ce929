#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int infernalUnit = 128;

struct InfernalState {
  Unit* infernal = nullptr;
  Point summonPoint;  // where the last meteor comes down
};

// The third and fourth skill of the warlock are those of its Infernal.
Unit& makeInfernal(Unit& unit, double level) {
  auto levelOf = [&unit](std::string_view name) {
    const Skill* skill = unit.skill(name);
    return skill ? static_cast<int>(skill->level) : 0;
  };
  HeroRecord proto;
  proto.tid = infernalUnit;
  proto.level = level;
  proto.stars = unit.stars;
  proto.skill_levels = std::vector<int>{0, 0, levelOf("WL_atk3"), levelOf("WL_atk4")};
  UnitConfig config;
  config.is_monster = config.estimate_rank = true;
  bool guardsRaid = unit.camp == emCampEnemy && unit.engine.mode == BattleMode::GuildRaid;
  config.hp_mod = guardsRaid ? 2 : unit.config.hp_mod;
  config.summoner = &unit;
  Unit& infernal = unit.engine.UnitCreate(proto, unit.camp, config);
  infernal.direction = unit.direction;
  return infernal;
}

// Burns everyone around the Infernal once a second for as long as it lives.
void wrapInFlames(Unit& infernal, Unit& unit) {
  Skill* flames = infernal.skill("Infernal_atk3");
  if (!flames) return;
  Buff* cloak = addBuffRow(infernal, static_cast<int>(flames->info->scriptArg[2]), unit);
  if (!cloak) return;
  cloak->count = 1;  // seconds to the next pulse
  cloak->operations().update.replace([cloak, flames, &infernal](const auto& /*base*/, double dt) {
    cloak->count -= dt;
    while (cloak->count <= 0) {
      cloak->count += 1;
      flames->takeEffectAt(infernal.position);
    }
  });
}

// The ultimate throws a meteor that comes down beside its target, and an Infernal climbs out of the crater.
void callInfernal(Unit& unit, Skill& ultimate, InfernalState& state) {
  prepareMissiles(ultimate, [&unit, &ultimate, &state](Projectile& meteor) {
    constexpr double besideTarget = 60;
    constexpr double speed = 900;
    const Point target = ultimate.target->position;
    state.summonPoint = {target.x - besideTarget * unit.direction, target.y};
    meteor.enableTrack(*ultimate.target);
    meteor.position = unit.position;
    meteor.height = 300;
    meteor.velocity = qvpZero;
    meteor.zSpeed = 0;
    dive(meteor, state.summonPoint, speed);
  });
  ultimate.operations().takeEffectAt.replace(
      [&unit, &ultimate, &state](const auto& base, Point location, Entity* source) {
        playFacing(unit, "eff_point_crater.cha", state.summonPoint, layerBackground);
        if (state.infernal && state.infernal->isAlive()) state.infernal->die();
        if (unit.isAlive()) {
          state.infernal = &makeInfernal(unit, ultimate.level);
          unit.engine.summonUnit(*state.infernal, state.summonPoint, &unit);
          wrapInFlames(*state.infernal, unit);
        }
        base(location, source);
      });
}

// One word heals friends and burns foes.
void whisper(Unit& unit, Skill& skill) {
  if (skill.info->buff_info) {
    skill.info->buff_info->attributes[Attribute::HPR] *= 1 + unit.attribs[Attribute::HEAL] / 100;
  }
  skill.operations().createBuff.replace([&unit, &skill](const auto& base, Unit& target) {
    if (target.camp == unit.camp) return base(target);
    BuffInfo burn = buffRow(unit, static_cast<int>(skill.info->scriptArg[2]));
    burn.attributes[Attribute::HPR] = -skill.info->scriptArg[1];
    return &unit.engine.BuffCreate(burn, target, unit);
  });
}

}  // namespace

// The warlock: calls an Infernal that lives until it is killed, another one is called, or he dies.
void WL(Unit& unit) {
  InfernalState& state = unit.engine.keep(InfernalState{});
  if (Skill* ultimate = unit.skill("WL_ult")) callInfernal(unit, *ultimate, state);
  if (Skill* second = unit.skill("WL_atk2")) whisper(unit, *second);
  unit.operations().die.replace([&state](const auto& base, Unit* killer) {
    if (state.infernal && state.infernal->isAlive()) state.infernal->die();
    base(killer);
  });
  if (unit.engine.view) unit.engine.view->PreloadPuppetRcs("Infernal");
}

}  // namespace qv::battle::heroes
