#include <array>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr double stoneSpeed = 800;
constexpr int copies = 10;

struct Titan {
  double atk2damage = 0.3;             // share of the target's maximum health
  double maxDamage = 50000;            // breaks the channel
  std::optional<double> skill4damage;  // taken since the channel began
  int heroindex = -1;
  bool angry = false;  // from the beginning of the sixth skill on
  std::array<int, copies> heroes{};
  Npc* npc_up = nullptr;
  Npc* npc_down = nullptr;

  void playParts(std::string_view action) const {
    for (Npc* part : {npc_up, npc_down}) {
      if (part) part->setAction(action);
    }
  }
};

// --- the third skill calls in the likeness of two heroes ---

void drawHeroes(Titan& titan, BattleEngine& engine) {
  constexpr int known = 49;
  constexpr int never = 33;
  for (int& hero : titan.heroes) {
    do {
      hero = static_cast<int>(engine.rand() * known) + 1;
    } while (hero == never);
    if (engine.view) engine.view->PreloadPuppetRcsByUnitId(hero);
  }
}

Unit& makeCopy(Unit& boss, int hero) {
  HeroRecord proto;
  proto.tid = hero;
  proto.level = 85;
  proto.stars = boss.stars;
  proto.rank = boss.rank;
  proto.skill_levels = std::vector<int>(4, static_cast<int>(boss.level));
  UnitConfig config;
  config.is_monster = true;
  config.hp_mod = config.dps_mod = 0.8;
  config.size_mod = 1.1;
  return makeTimedUnit(boss, proto, config, 15);
}

void callHeroes(Unit& boss, Titan& titan) {
  constexpr int mirrorImage = 89;
  constexpr int puppetOfTitan = 111;
  constexpr double mana = 900;
  BattleEngine& engine = boss.engine;
  int first = titan.heroes[(titan.heroindex + 1) % copies];
  int second = titan.heroes[(titan.heroindex + 2) % copies];
  titan.heroindex += 2;
  std::array<Unit*, 2> pair = {&makeCopy(boss, first), &makeCopy(boss, second)};
  for (int buff : {mirrorImage, puppetOfTitan}) {
    for (Unit* copy : pair) addBuffRow(*copy, buff, boss);
  }
  const std::array<Point, 2> places = {qvpAdd(boss.position, {-80, 30}), qvpAdd(boss.position, {-90, -20})};
  for (size_t i = 0; i < pair.size(); ++i) {
    pair[i]->setMP(mana);
    playFacing(boss, "eff_point_tp.cha", places[i], layerTop);
    engine.summonUnit(*pair[i], places[i], &boss, "Idle");
  }
}

void shakeField(Unit& boss, Skill& skill, Titan& titan) {
  skill.operations().start.replace([&titan](const auto& base, Unit* target) {
    base(target);
    titan.playParts("atk2");
  });
  skill.operations().takeEffectAt.replace(
      [&boss, &skill, &titan](const auto& base, Point location, Entity* source) {
        if (skill.attack_counter == 1) base(location, source);
        if (skill.attack_counter == 2) callHeroes(boss, titan);
      });
}

// --- the fourth skill goes on until enough damage breaks it ---

void pourStones(Unit& boss, Skill& skill, Titan& titan) {
  diveAtTarget(skill, stoneSpeed);
  boss.operations().takeDamage.replace([&titan](const auto& base, Damage damage) {
    double lost = base(damage);
    if (titan.skill4damage) *titan.skill4damage += lost;
    return lost;
  });
  skill.operations().start.replace([&titan](const auto& base, Unit* target) {
    base(target);
    titan.skill4damage = 1;
  });
  skill.operations().update.replace([&boss, &skill, &titan](const auto& base, double dtAction, double dtCd) {
    base(dtAction, dtCd);
    if (!titan.skill4damage || *titan.skill4damage <= titan.maxDamage) return;
    skill.finish();
    boss.hurt();
  });
  skill.operations().finish.replace([&titan](const auto& base) {
    base();
    titan.skill4damage.reset();
  });
}

// --- the fifth skill is a shield that pays those who break it ---

void rewardBreakers(Unit& boss) {
  constexpr int blessing = 123;
  for (Unit* hero : boss.engine.foreachAliveUnit(-boss.camp)) {
    addBuffRow(*hero, blessing, *hero);
    hero->takeHeal(500, DamageField::mp, hero);
    hero->takeHeal(99999, DamageField::hp, hero);
  }
  playFacing(boss, "eff_point_TitanHead_atk5.cha", qvpAdd(boss.position, {0, -1}));
}

void raiseShield(Unit& boss, Skill& skill, Titan& titan) {
  prepareBuffs(skill, [&boss, &titan](Buff& buff) {
    buff.shield = 40000;
    buff.operations().onRemoved.replace([&boss, &titan, &buff](const auto& base) {
      if (*buff.shield <= 0) {
        rewardBreakers(boss);
        titan.maxDamage = 150000;
      }
      // Its anger leads on to a later stage, from which there is no way back.
      if (boss.isAlive() && !titan.angry) boss.enterActionStage(2);
      base();
    });
  });
}

// --- the sixth skill changes the boss for good ---

void growAngry(Unit& boss, Skill& skill, Titan& titan) {
  skill.operations().start.replace([&titan](const auto& base, Unit* /*target*/) {
    titan.angry = true;
    titan.playParts("Idle1change2");
    base(nullptr);
  });
  skill.operations().finish.replace([&boss, &titan](const auto& base) {
    base();
    boss.config.dps_mod *= 1.5;
    titan.atk2damage = 0.16;
    boss.enterActionStageFromOneStage(5);
  });
}

}  // namespace

// A giant head with an upper and a lower part that only stand by. It shields itself, pours out stones, calls
// in copies of heroes, and grows angry late in the fight.
void TitanHead(Unit& unit) {
  Titan& titan = unit.engine.keep(Titan{});
  unit.isBossCreateWithEffect = false;
  unit.setDisapearWhenDie(false);
  titan.npc_up = unit.engine.createNpc(1, true, &unit);
  titan.npc_down = unit.engine.createNpc(2, true, &unit);

  for (Npc* part : {titan.npc_up, titan.npc_down}) {
    if (!part) continue;
    part->onActionFinished = [part, &titan] {
      if (part->action_name == "Idle1change2" || part->action_name == "atk2")
        part->setAction(titan.angry ? "Idle2" : "Idle", true);
    };
  }

  if (Skill* attack = unit.skill("TitanHead_atk")) diveAtTarget(*attack, stoneSpeed);
  if (Skill* strike = unit.skill("TitanHead_atk2")) {
    strike->operations().power.replace([&titan](const auto& /*base*/, Entity&, Unit& target) {
      return target.attribs[Attribute::HP] * titan.atk2damage;
    });
  }
  if (Skill* quake = unit.skill("TitanHead_atk3")) shakeField(unit, *quake, titan);
  if (Skill* stones = unit.skill("TitanHead_atk4")) pourStones(unit, *stones, titan);
  if (Skill* shield = unit.skill("TitanHead_atk5")) raiseShield(unit, *shield, titan);
  if (Skill* rage = unit.skill("TitanHead_atk6")) growAngry(unit, *rage, titan);
  drawHeroes(titan, unit.engine);
}

}  // namespace qv::battle::heroes
