#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Puts a missile so far before its caster, at that height.
void place(Projectile& missile, double ahead, double height) {
  const Unit& caster = missile.skill.caster;
  missile.position = {caster.position.x + ahead * caster.direction, caster.position.y};
  missile.height = height;
}

// Sends a missile after the present target of its skill, if that one lives.
void chase(Projectile& missile) {
  Unit* target = missile.skill.target;
  if (!target || !target->isAlive()) return;
  missile.enableTrack(*target);
  missile.mytarget = target;
}

// The fourth skill fires two bolts at once, at a target each.
void fireBolts(Skill& bolts) {
  bolts.operations().createProjectile.replace([&bolts](const auto& base) {
    auto fire = [&] {
      Projectile* bolt = base();
      if (bolt) steer(*bolt, [bolt] { return bolt->mytarget; });
      return bolt;
    };
    Projectile* first = fire();
    if (first) chase(*first);
    bolts.selectTarget(nullptr);
    if (Projectile* second = fire()) {
      place(*second, 13.284, 71.28);
      chase(*second);
      bolts.caster.engine.addProjectile(second);
    }
    return first;
  });
}

// The ultimate fires in pairs, and some of its attack frames bring the bolts of the fourth skill along.
void fireVolley(Skill& ultimate, Skill* bolts) {
  ultimate.operations().createProjectile.replace([&ultimate, bolts](const auto& base) {
    BattleEngine& engine = ultimate.caster.engine;
    auto addBolt = [&](double ahead, double height) {
      bolts->selectTarget(nullptr);
      Projectile* bolt = bolts->createProjectile();
      if (!bolt) return;
      chase(*bolt);
      place(*bolt, ahead, height);
      engine.addProjectile(bolt);
    };
    Projectile* first = base();
    if (Projectile* second = base()) {
      place(*second, 93.2715, 52.6295);
      engine.addProjectile(second);
    }
    int frame = ultimate.attack_counter;
    if (bolts && (frame == 1 || frame == 4 || frame == 8)) {
      addBolt(-2.97675, 86.9535);
      addBolt(21.87, 85.27275);
    }
    return first;
  });
}

// The second skill is a chain whose buffs strike their bearers again and again. The next attack frame takes
// the latest of them away.
void electrify(Unit& unit, Skill& chain) {
  Buff*& latest = unit.engine.keep<Buff*>(nullptr);

  chain.operations().start.replace([&unit](const auto& base, Unit* target) {
    constexpr int stormCall = 160;
    addBuffRow(unit, stormCall, unit);
    base(target);
  });
  chain.operations().createChain.replace([&unit, &chain](const auto& /*base*/) -> Chain* {
    if (!chain.target) return nullptr;
    Chain& lightning = unit.engine.ChainCreate(chain);
    lightning.layer = layerBackground;
    lightning.jump();
    return &lightning;
  });
  prepareBuffs(chain, [&unit, &chain, &latest](Buff& buff) {
    latest = &buff;
    buff.operations().update.replace([&unit, &chain, &buff](const auto& base, double dt) {
      buff.count += 1;
      bool strikes = static_cast<int>(buff.count) % 3 == 1;
      // Nobody reaches a hero whom the player lets cast.
      bool beyondReach = buff.owner.has(ControlEffect::uncontrollable) || buff.owner.manually_casting;
      if (strikes && !beyondReach) {
        double amount = chain.power(unit, buff.owner);
        buff.owner.takeDamage({.amount = amount, .damage_type = DamageType::AP, .source = &buff.owner});
        buff.owner.hurt();
      }
      base(dt);
    });
  });
  chain.operations().onAttackFrame.replace([&chain, &latest](const auto& base) {
    if (chain.attack_counter == 0) {
      base();
    } else if (latest) {
      takeOff(*latest);
    }
  });
}

}  // namespace

// No blow wears this boss down, but any kills it once something else has brought its health to 1.
void ExLoz(Unit& unit) {
  Skill* bolts = unit.skill("ExLoz_atk4");
  if (bolts) fireBolts(*bolts);
  if (Skill* ultimate = unit.skill("ExLoz_ult")) fireVolley(*ultimate, bolts);
  if (Skill* chain = unit.skill("ExLoz_atk2")) electrify(unit, *chain);

  unit.operations().takeDamage.replace([&unit](const auto& base, Damage damage) -> double {
    if (damage.field != DamageField::hp) return base(damage);
    if (unit.engine.view) unit.engine.view->PopupCreate(unit, "-0", "orange");
    constexpr double felt = 0.01;  // enough for the hit to count
    if (unit.hp > 1) return felt;
    unit.hp = 0;
    unit.die(damage.source);
    return 1;
  });
}

}  // namespace qv::battle::heroes
