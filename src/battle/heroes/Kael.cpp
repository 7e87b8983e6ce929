/*
 * Scripts one hero by replacing operations of his unit and his skills with lambdas, which call the
 * replaced behaviour as base where it is still wanted. His attack and his book drop balls through
 * LyingBalls, and a cast whose group stands in the table makes the EnergyBallManager consume
 * balls. What has to outlast a single call, such as the last summoned unit or the chosen place, is
 * kept by the engine, and the lambdas hold references to it.
 */
#include <algorithm>
#include <cmath>

#include "battle/heroes/lyingballs.h"

namespace qv::battle::heroes {

namespace {

constexpr int elementSurge = 35;
constexpr int fireElement = 146;

// The balls that each element skill uses up, by skill group.
struct Element {
  int group;
  EnergyBallManager::Mix mix;
};
// Each row adds up to three, and the ten rows are all the ways to split three balls among three
// kinds, so every mix has its skill.
constexpr Element KaelSkillElement[] = {
    {530, {1, 1, 1}}, {531, {3, 0, 0}}, {532, {2, 1, 0}}, {533, {2, 0, 1}}, {534, {0, 3, 0}},
    {535, {1, 2, 0}}, {536, {0, 2, 1}}, {537, {0, 0, 3}}, {538, {0, 1, 2}}, {539, {1, 0, 2}},
};

bool usesBalls(const Skill& skill) {
  return std::any_of(std::begin(KaelSkillElement), std::end(KaelSkillElement),
                     [&](const Element& element) { return element.group == skill.info->groupId; });
}

// --- energy balls ---

void gatherBalls(Unit& unit, LyingBalls& balls) {
  unit.energy_ball_manager = std::make_unique<EnergyBallManager>(unit);
  UnitOperations& operations = unit.operations();
  operations.showBall = [&balls](Unit& deliverer, Skill& skill, int eventIndex) {
    balls.showBall(deliverer, skill, eventIndex);
  };
  operations.tapBall = [&balls](int ball, int slot) { balls.tapBall(ball, slot); };
  operations.autoTapBall = [&balls] { balls.autoTapBall(); };
  // With three balls in hand he casts at once, whatever he is doing.
  operations.SpecialCheckEnableAi = [&unit] {
    return !unit.engine.isArenaFight() && unit.energy_ball_manager->isSlotsAvailable();
  };

  operations.update.replace([&unit, &balls](const auto& base, double dt) {
    balls.update(dt);
    unit.energy_ball_manager->update(dt);
    base(dt);
  });
  // An automatic skill still running gives way to the new cast, while a manual one is left alone.
  // The balls go after base has run, and only for a group in the table.
  operations.castSkill.replace([&unit](const auto& base, Skill& skill, Unit* target) {
    if (unit.current_skill && !unit.current_skill->info->manual) unit.current_skill->interrupt();
    base(skill, target);
    if (usesBalls(skill)) unit.energy_ball_manager->consumeEnergyBall();
  });
  operations.reset.replace([&unit, &balls](const auto& base) {
    base();
    balls.clear();
    unit.energy_ball_manager->clear();
  });
  operations.die.replace([&unit](const auto& base, Unit* killer) {
    base(killer);
    if (unit.engine.view) unit.engine.view->removeAllBall();
  });
}

// The basic attack is one of two gestures; the second drops a ball.
void attackWithBalls(Unit& unit, Skill& attack, LyingBalls& balls) {
  // The draw picks the phase: 0.3 gives 0 + 1 = 1, 0.7 gives 1 + 1 = 2. The hook below tests for
  // the same 2, so both must change together.
  playOnePhase(attack, [&unit] { return static_cast<int>(unit.engine.rand() * 2) + 1; });
  attack.operations().onAttackFrame.replace([&unit, &attack, &balls](const auto& base) {
    if (attack.current_phase_idx == 2) balls.deliverRandBall({.deliverer = unit, .skill = &attack});
    base();
  });
}

// The book opens, balls fall out of it, and from the eighth attack frame on it strikes, too.
void openBook(Unit& unit, Skill& book, LyingBalls& balls) {
  // The counter, traced: frame one finds 0 and shows the launch effect, frames two to seven find 1
  // to 6 and drop a ball each, frame eight finds 7, drops a ball and strikes.
  book.operations().onAttackFrame.replace([&unit, &book, &balls](const auto& base) {
    constexpr int framesOfBallsAlone = 7;
    bool strikes = book.attack_counter >= framesOfBallsAlone;
    // He goes on gathering until it strikes.
    if (book.attack_counter == 0 && unit.actor) unit.actor->addEffect(book.info->launchEffect, -1);
    if (book.attack_counter > 0) {
      balls.deliverRandBall(
          {.deliverer = unit, .lifetime = book.info->scriptArg[1], .isManual = true, .skill = &book});
    }
    if (strikes) {
      base();
    } else {
      // Base is skipped on these frames, so the count has to be raised here.
      ++book.attack_counter;
    }
  });
}

// --- element skills ---

void surge(Unit& unit, Skill& all) {
  all.operations().createBuff.replace([&unit](const auto& base, Unit& target) {
    addBuffRow(target, elementSurge, unit);
    return base(target);
  });
}

// Every blow hurts those whose joints are frozen. Bosses bear it.
void chill(Skill& ice3) {
  prepareBuffs(ice3, [](Buff& buff) {
    // The flinch follows base and leaves the damage as it is. An owner already in the hurt state
    // isn't sent there again. The amount isn't looked at, so a blow that was fully absorbed
    // counts, too.
    buff.operations().onDamaged.replace([&buff](const auto& base, double damage, DamageType type) {
      double passed = base(damage, type);
      Unit& owner = buff.owner;
      if (!owner.config.is_boss && owner.state != emUnitState_Hurt) owner.hurt();
      return passed;
    });
  });
}

// The wall stands across the whole field.
void raiseWall(Skill& ice2fire) {
  ice2fire.operations().takeEffectAt.replace([](const auto& base, Point location, Entity* source) {
    base({location.x, 0}, source);
  });
}

// Those who stand under the falling sun share its damage.
void dropSun(Unit& unit, Skill& fire3) {
  // Starts at 1, so a power asked for before the first landing is divided by one. The landing
  // writes it and power reads it.
  int& sharing = unit.engine.keep(1);
  fire3.operations().takeEffectAt.replace(
      [&unit, &fire3, &sharing](const auto& base, Point location, Entity* source) {
        const SkillInfo& info = *fire3.info;
        bool sparesCaster = info.damageType == DamageType::AD || info.damageType == DamageType::AP;
        Point centre{location.x + info.xShift * unit.direction, location.y};
        int count = 0;
        for (const Unit* other : unit.engine.alive(fire3.affectedCamp())) {
          if (sparesCaster && other == &unit) continue;
          // Measured in the caster's facing: with a shift of 100, a landing at 300 and direction
          // -1 the centre is 200, and a unit at 180 gets the offset -20 * -1 = 20, in front of it.
          Point offset = qvpSub(other->position, centre);
          offset.x *= unit.direction;
          count += Skill::testPointInShape(offset, info.aoeShape, info.shapeArg1, info.shapeArg2);
        }
        // Set before base, so that the strike uses this landing's count: three under the sun take
        // a third each. The floor of 1 keeps the division defined when nobody is there.
        sharing = std::max(1, count);
        base(location, source);
      });
  fire3.operations().power.replace(
      [&sharing](const auto& base, Entity& source, Unit& target) { return base(source, target) / sharing; });
}

// One fire element at a time fights for him.
void summonFire(Unit& unit, Skill& fire2ice) {
  Unit*& oldfireman = unit.engine.keep(static_cast<Unit*>(nullptr));
  // The pointer outlives the cast, so the former element is killed before its successor is made.
  // This runs for each target struck, so with several the last element made remains.
  fire2ice.operations().takeEffectOn.replace(
      [&unit, &fire2ice, &oldfireman](const auto& base, Unit& target, Entity* source) {
        HitResult result = base(target, source);
        if (oldfireman && oldfireman->isAlive()) oldfireman->die();
        HeroRecord proto;
        proto.tid = fireElement;
        proto.level = fire2ice.level;
        UnitConfig config;
        config.is_monster = config.estimate_rank = config.estimate_skill = true;
        oldfireman = &unit.engine.UnitCreate(proto, unit.camp, config);
        oldfireman->direction = unit.direction;
        unit.engine.summonUnit(*oldfireman, {unit.position.x + 50 * unit.direction, unit.position.y}, &unit);
        return result;
      });
}

// The first attack frame chooses the place, the others strike there.
void strikeOnePlace(Unit& unit, Skill& lightning3) {
  Point& place = unit.engine.keep(Point());
  lightning3.operations().takeEffectAt.replace(
      [&unit, &lightning3, &place](const auto& base, Point /*location*/, Entity* source) {
        // Later frames drop the location they are given and reuse the stored one, so the strikes
        // don't follow a target that walks away.
        if (lightning3.attack_counter > 1) {
          base(place, source);
          return;
        }
        place = lightning3.target ? Point{lightning3.target->position.x, -30}
                                  : Point{unit.position.x + lightning3.info->xShift * unit.direction, 0};
        playFacing(unit, "eff_point_Kael_atk8.cha", place, layerTop);
      });
  burnMana(lightning3);
}

// The target strikes without a pause.
void quickenTarget(Skill& lightning2fire) {
  prepareBuffs(lightning2fire, [](Buff& buff) {
    Skill* attack = buff.owner.basic_skill;
    if (!attack) return;
    attack->cd_remaining = 0;
    changeWhile(buff, *attack, [](SkillInfo& info) {
      info.cd = 0;
      info.globalCd = 1;
    });
  });
}

// --- the meteor ---

constexpr double rollSpeed = 160;
constexpr double strikeEvery = 50;  // units of its way
constexpr double rollWay = 310;
constexpr double fadeTime = 0.5;

// Rolls on from where the meteor came down and strikes as it goes, then stops and fades.
void roll(Projectile& roller) {
  roller.operations().update.replace(
      [&roller, next = strikeEvery, fade = std::optional<double>()](const auto& base, double dt) mutable {
        next -= rollSpeed * dt;
        // The remainder carries over: with dt 0.1 the count goes 50, 34, 18, 2, -14, strikes once
        // and goes on from 36. A long step of 0.7 leaves -62 and strikes twice.
        while (next <= 0) {
          roller.skill.takeEffectAt({roller.position.x - next, roller.position.y}, &roller);
          next += strikeEvery;
        }
        base(dt);
        if (roller.distance < rollWay) return;
        if (!fade) {
          roller.velocity = qvpZero;
          fade = fadeTime;
        } else if ((*fade -= dt) < 0) {
          roller.terminate();
        }
      });
}

void throwMeteor(Unit& unit, Skill& meteor) {
  struct State {
    int direction = 1;  // in which it was thrown
    std::vector<const Entity*> rollers;
  };
  State& state = unit.engine.keep(State{});

  // Needs a target when the stone is made. The stone starts at most 200 units from it: facing
  // right at 100, a target at 400 gives the start 200 and the speed 200, a target at 220 gives 100
  // and 120.
  prepareMissiles(meteor, [&unit, &meteor, &state](Projectile& stone) {
    constexpr double longestWay = 200;
    double target = meteor.target->position.x;
    double distance = std::abs(unit.position.x - target);
    double start = distance > longestWay ? target - longestWay * unit.direction : unit.position.x;
    stone.position = {start, unit.position.y};
    stone.height = 500;
    stone.zSpeed = -600;
    stone.velocity = {std::min(distance, longestWay) * unit.direction, 0};
    // Kept from the throw, so the roller goes the same way even if he has turned since.
    state.direction = unit.direction;
  });

  meteor.operations().takeEffectAt.replace(
      [&unit, &meteor, &state](const auto& base, Point location, Entity* source) {
        // Rollers strike through this same operation. Known ones take the plain path, or each of
        // their strikes would open a crater and start another roller.
        bool rolls = std::find(state.rollers.begin(), state.rollers.end(), source) != state.rollers.end();
        if (rolls) {
          base(location, source);
          return;
        }
        InfoChange crater(meteor);
        crater->pointEffect = "eff_point_Kael_atk2_2.cha";
        crater->pointZorder = layerTop;
        crater->tileOTTHeight = 50;
        crater->tileArt = "eff_tile_Kael_atk2.cha";
        base(location, source);
        if (!meteor.selectTarget(nullptr)) return;
        Projectile& roller = unit.engine.ProjectileCreate(meteor);
        state.rollers.push_back(&roller);
        roller.position = location;
        roller.height = 35;
        roller.velocity = {rollSpeed * state.direction, 0};
        roll(roller);
        unit.engine.addProjectile(&roller);
      });
}

}  // namespace

// The hero of the elements: ten spells, and energy balls of ice, fire and lightning that his attacks let
// fall.
void Kael(Unit& unit) {
  // Kept by the engine, since the hooks hold references to it after this function has returned.
  LyingBalls& balls = unit.engine.keep(LyingBalls(unit));
  gatherBalls(unit, balls);
  (unit.camp == emCampPlayer ? unit.engine.playerKaelHero : unit.engine.enemyKaelHero) = &unit;

  if (Skill* attack = unit.skill("Kael_atk")) attackWithBalls(unit, *attack, balls);
  if (Skill* book = unit.skill("Kael_book")) openBook(unit, *book, balls);
  if (Skill* all = unit.skill("Kael_all")) surge(unit, *all);
  if (Skill* ice3 = unit.skill("Kael_ice3")) chill(*ice3);
  if (Skill* ice2fire = unit.skill("Kael_ice2fire")) raiseWall(*ice2fire);
  if (Skill* fire3 = unit.skill("Kael_fire3")) dropSun(unit, *fire3);
  if (Skill* fire2ice = unit.skill("Kael_fire2ice")) summonFire(unit, *fire2ice);
  if (Skill* fire2lightning = unit.skill("Kael_fire2lightning")) throwMeteor(unit, *fire2lightning);
  if (Skill* lightning3 = unit.skill("Kael_lightning3")) strikeOnePlace(unit, *lightning3);
  if (Skill* lightning2fire = unit.skill("Kael_lightning2fire")) quickenTarget(*lightning2fire);
}

}  // namespace qv::battle::heroes
