/*
 * Replaces death by a stay in an egg and lets two skills burn, the attack's targets with one and
 * the phoenix itself with the other. The hooks share one PhoenixState: isDandan tells the die hook
 * whether a death is final, and atk2Buff keeps the third skill from being cast while the attacks
 * burn. The ultimate's drain ends in die, and so can lead into the egg as well.
 */
#include "battle/heroes/phoenix.h"

namespace qv::battle::heroes {

namespace {

constexpr int rekindled = 125;
constexpr int embers = 126;
constexpr int sunFire = 128;
constexpr int egg = 129;
constexpr int eggShell = 135;

struct PhoenixState {
  PhoenixKind kind;
  Skill* third = nullptr;
  bool isDandan = false;  // it is an egg
  bool atk2Buff = false;  // its attacks burn
};

// --- the egg ---

void becomeEgg(Unit& unit, Skill& rebirth, PhoenixState& state) {
  state.isDandan = true;
  // Counts the eggs laid so far; a final death sets it back to 0.
  unit.custom_data = unit.custom_data.value_or(0) + 1;
  // Has to come before the egg's own buffs are added, or they would be removed at once.
  unit.removeAllBuffs();
  unit.can_cast_manual = false;
  unit.walk_v = qvpZero;
  state.kind.layEgg();
  unit.mp = 0;

  if (Buff* buff = addBuffRow(unit, egg, unit)) {
    buff->operations().onRemoved.replace([&unit, &state](const auto& base) {
      // An egg that is there when the time is up stays one.
      if (unit.isAlive() && unit.engine.time_limit > 0) unit.setHP(state.kind.hatchedHealth());
      // Cleared however the buff ends, so a later death asks mayBeReborn again.
      state.isDandan = false;
      base();
    });
  }
  if (Buff* buff = addBuffRow(unit, embers, unit)) {
    // The third skill is cast when the embers go, if the unit has that skill.
    buff->operations().onRemoved.replace([&unit, &state](const auto& base) {
      if (state.third) unit.castSkill(*state.third, state.third->target);
      base();
    });
  }
  addBuffRow(unit, eggShell, unit);
  unit.state = emUnitState_Birth;
  unit.castSkill(rebirth, rebirth.target);
}

void beReborn(Unit& unit, Skill& rebirth, PhoenixState& state) {
  unit.operations().die.replace([&unit, &rebirth, &state](const auto& base, Unit* killer) {
    // Without this, a second call on a dead phoenix could turn it into an egg.
    if (!unit.isAlive()) return;
    if (!state.isDandan && state.kind.mayBeReborn()) {
      becomeEgg(unit, rebirth, state);
    } else {
      unit.custom_data = 0;
      base(killer);
    }
  });
  // An egg breaks by the number of blows, not by their weight.
  unit.operations().getLostHPAfterImmunity.replace([&unit](const auto& base, double damage, double immunity) {
    // A blow of 5000 costs an egg 1 health, so the health it has is the number of blows it
    // withstands.
    return unit.buff(egg) ? 1 : base(damage, immunity);
  });
}

// --- the skills ---

void burnWithAttacks(Skill& flames, Skill& attack, PhoenixState& state) {
  prepareBuffs(flames, [&attack, &state](Buff& buff) {
    state.atk2Buff = true;
    buff.operations().onRemoved.replace([&state](const auto& base) {
      state.atk2Buff = false;
      base();
    });
    // This hooks onRemoved of the same buff again. Both hooks call base, so the flag and the
    // columns are both put back.
    changeWhile(buff, attack, [ratio = state.kind.flameRatio](SkillInfo& info) {
      info.tileArt = "eff_tile_Phoenix_atk2.cha";
      info.pointEffect = "eff_point_burst.cha";
      info.aoeOrigin = AreaOrigin::Target;
      info.aoeShape = AreaShape::Circle;
      info.shapeArg1 = 100;
      info.damageType = DamageType::AP;
      info.plusAttr = Attribute::AP;
      info.plusRatio = ratio;
    });
  });
}

void spreadWings(Unit& unit, Skill& wings, const PhoenixState& state) {
  castOnlyIf(wings, "atk2Buff", [&state] { return !state.atk2Buff; });
  wings.operations().onAttackFrame.replace([&unit](const auto& base) {
    base();
    addBuffRow(unit, rekindled, unit);
  });
}

// The ultimate goes through most of the resistance and drains the phoenix, until it turns into an egg.
void burnLikeTheSun(Unit& unit, Skill& ultimate) {
  ultimate.operations().getDamage.replace([](const auto& base, Unit& target, Damage damage) {
    damage.coefficient = 0.25;
    return base(target, damage);
  });
  ultimate.operations().onAttackFrame.replace([&unit, &ultimate](const auto& base) {
    constexpr double drain = 0.15;  // of the maximum health a second
    base();
    if (ultimate.attack_counter == 1) {
      BuffInfo fire = buffRow(unit, sunFire);
      // With 20000 maximum health this is -3000. The amount is fixed when the buff is made and
      // doesn't follow later changes of the maximum.
      fire.attributes[Attribute::HPR] = -drain * unit.attribs[Attribute::HP];
      unit.addBuff(fire, unit);
    }
    // Calls the hooked die, so a phoenix burnt down to 1 health becomes an egg if it may be
    // reborn.
    if (unit.hp == 1) unit.die();
  });
  ultimate.operations().finish.replace([&unit](const auto& base) {
    base();
    removeBuffs(unit, sunFire);
  });
}

}  // namespace

void riseFromAshes(Unit& unit, PhoenixKind kind) {
  // The engine keeps the state, because the hooks hold references to it long after this function
  // has returned. The kind is moved into it, so read state.kind from here on.
  PhoenixState& state = unit.engine.keep(PhoenixState{std::move(kind)});
  auto skill = [&unit, &state](std::string_view action) {
    return unit.skill(std::string(state.kind.name).append(action));
  };
  Skill* attack = skill("_atk");
  state.third = skill("_atk3");
  if (Skill* flames = skill("_atk2"); flames && attack) burnWithAttacks(*flames, *attack, state);
  if (Skill* rebirth = skill("_pasv")) beReborn(unit, *rebirth, state);
  if (Skill* ultimate = skill("_ult")) burnLikeTheSun(unit, *ultimate);
  if (state.third) spreadWings(unit, *state.third, state);
}

}  // namespace qv::battle::heroes
