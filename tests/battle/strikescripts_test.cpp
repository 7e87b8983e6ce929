// Scripts that are easy to get wrong: blocked damage, bouncing and steering missiles, pulls, swaps and
// blinks.
#include <vector>

#include "battle/duel.h"
#include "battle/heroes/script.h"

namespace qv::battle {

namespace {

class StrikeScriptsTest : public DuelTest {
 protected:
  // A blow that nothing softens.
  static double strike(Unit& target, double amount, Unit& source, DamageType type = DamageType::Holy) {
    // Holy damage is cut neither by armor nor by immunity. A test that needs those to count passes
    // another type, as the one about the open back does with AD.
    return target.takeDamage({.amount = amount, .damage_type = type, .source = &source});
  }
  // Lays the buff of one of the unit's own skills on the target, which may be the unit itself.
  // Both pointers are followed unchecked, so the skill must exist and the target must not refuse
  // the buff.
  Buff& lay(Unit& target, const char* skill) {
    return *target.addBuff(*unit->skill(skill)->createBuff(target));
  }
  // What each hit of a missile is worth, from its launch to its end.
  std::vector<double> powersOfHits(Skill& skill) {
    std::vector<double> powers;
    // Notes the amount and returns 1 without calling the original, so no target loses health or
    // dies from these hits and the missile can go through all its leaps.
    skill.operations().getDamage.replace([&powers](const auto&, Unit&, Damage damage) {
      powers.push_back(damage.amount);
      return 1.0;
    });
    skill.target = foe;
    simulation.addProjectile(skill.createProjectile());
    // Only the missile is updated, not the whole battle, so the units stay where the test put
    // them. The limit of 200 ticks keeps a missile that never ends from hanging the test.
    for (int i = 0; i < 200 && !simulation.projectile_list.empty(); ++i) {
      ++simulation.ticks;
      Entity* missile = simulation.projectile_list.front();
      missile->update(tick_interval);
      if (missile->terminated) break;
    }
    return powers;
  }
};

TEST_F(StrikeScriptsTest, ARefractionTakesUpOneHitEachAndPaysEnergy) {
  face(51);
  SkillInfo& info = *unit->skill("TA_atk2")->info;
  info.scriptArg[2] = 2;
  info.scriptArg[3] = 40;
  info.buff_info->shieldValue = 100;
  Buff& charges = lay(*unit, "TA_atk2");
  // Sets the strength by hand, so that the sums below start from exactly 100. The blow of 60 is
  // swallowed whole, pays 40 mana times PDM and leaves the shield full for the next charge. The
  // blow of 130 uses up the second and last charge: 100 is taken, 30 passes and the buff goes.
  charges.shield = 100;
  unit->mp = 0;
  EXPECT_EQ(charges.onDamaged(60, DamageType::AD), 0);
  EXPECT_DOUBLE_EQ(unit->mp, 40 * unit->attribs[Attribute::PDM]);
  EXPECT_EQ(charges.shield, 100);
  EXPECT_EQ(charges.onDamaged(130, DamageType::AP), 30);
  EXPECT_TRUE(unit->buff_list.empty());
}

TEST_F(StrikeScriptsTest, ThePoisonOfTheSpiderWaitsForWhoCastsByHand) {
  face(138);
  Skill& bite = *unit->skill("BossHuskar_atk2");
  // The new name and argument must be in place before the script is applied and the buff created,
  // since both work from this skill.
  bite.info->skillName = "ExBossSpider_atk4";
  bite.info->scriptArg[1] = 1000;
  heroes::findScript("ExBossSpider")(*unit);
  Buff& poison = *foe->addBuff(*bite.createBuff(*foe));
  for (bool casting : {true, false}) {
    foe->manually_casting = casting;
    const double before = foe->hp;
    // The same poison is updated for a full second each time: first while its victim casts by
    // hand, which costs nothing, then after the cast, when it bites.
    poison.update(1);
    EXPECT_EQ(foe->hp < before, !casting);
  }
}

TEST_F(StrikeScriptsTest, AGraveTakesUpOnlyWhatWouldKill) {
  face(22);
  // With 500 health, a blow of 300 is not deadly and passes untouched. Of 800 only 499 passes,
  // leaving 1 health, and the shield pays the other 301, so 699 remains. Of 1600 it would have to
  // take 1101 but has 1000, so 600 passes and the buff is spent.
  for (auto [blow, passes, left] : {std::tuple(300.0, 300.0, 1000.0), {800, 499, 699}, {1600, 600, 0}}) {
    unit->removeAllBuffs();
    Buff& grave = lay(*unit, "SP_atk3");
    grave.shield = 1000;
    unit->hp = 500;
    EXPECT_EQ(grave.onDamaged(blow, DamageType::AD), passes);
    EXPECT_EQ(grave.shield, left);
    EXPECT_EQ(unit->buff_list.empty(), left == 0);
  }
}

TEST_F(StrikeScriptsTest, TheBackOfBbIsOpen) {
  face(49);
  // The factor counts only after the rebuild, and the current health must then be filled by hand.
  // With that much health the two blows of 1000 are small wounds.
  unit->config.hp_mod = 1000;
  unit->rebuild();
  unit->hp = unit->attribs[Attribute::HP];
  Skill& ultimate = *unit->skill("BB_ult");
  ultimate.info->buff_info->attributes[Attribute::PIMU] = 50;
  ultimate.info->buff_info->attributes[Attribute::MIMU] = 50;
  lay(*unit, "BB_ult");
  EXPECT_STREQ(ultimate.canCastWithTarget(unit).reason, "ult");
  // A critical hit on just one of the two blows would spoil the comparison of front and back.
  foe->attribs[Attribute::CRIT] = 0;
  foe->direction = -unit->direction;
  double fromTheFront = strike(*unit, 1000, *foe, DamageType::AD);
  // Facing the same way means that the foe stands behind. The immunity of 50 that halves the
  // frontal blow does not count there, hence the factor of two, and yet the attribute still reads
  // 50 afterwards.
  foe->direction = unit->direction;
  EXPECT_NEAR(strike(*unit, 1000, *foe, DamageType::AD), 2 * fromTheFront, 1e-6);
  EXPECT_EQ(unit->attribs[Attribute::PIMU], 50);
}

TEST_F(StrikeScriptsTest, QuillsGoOffForEveryFifthOfHealthLost) {
  face(49, 50);
  int volleys = 0;
  unit->skill("BB_atk3")->operations().takeEffectAt.replace([&](const auto&, Point, Entity*) { ++volleys; });
  // Half the health is two and a half fifths, so two volleys are owed. They go off one per update,
  // and the tenth left over is not enough for a third.
  unit->getLostHPAfterImmunity(0.5 * unit->attribs[Attribute::HP], 0);
  for (int expected : {1, 2, 2}) {
    unit->update(tick_interval);
    EXPECT_EQ(volleys, expected);
  }
}

TEST_F(StrikeScriptsTest, AShieldOfLoaBurstsUnlessItIsTakenAway) {
  face(42, 50);
  struct Case {
    double time, shield;
    bool bursts;
  };
  // Removal alone does not tell why a shield ends, so the script judges by what is left. With time
  // and strength remaining it was taken away and stays quiet; with either below zero it ran out or
  // broke, and bursts.
  for (const Case& end : {Case{2, 10, false}, {-0.1, 10, true}, {2, -1, true}}) {
    Buff& shield = lay(*unit, "LOA_atk3");
    shield.timer = end.time;
    shield.shield = end.shield;
    double before = foe->hp;
    unit->removeBuff(shield);
    EXPECT_EQ(foe->hp < before, end.bursts);
  }
}

TEST_F(StrikeScriptsTest, AGlaiveLosesPowerAtEachLeap) {
  face(31, 100, {}, 4);
  Skill& glaive = *unit->skill("Luna_atk3");
  glaive.info->plusRatio = 0;
  glaive.info->basicNum = 100;
  double x = 400;
  // The four foes stand at 470, 540, 610 and 680, each 70 from the next. The previous position is
  // moved along with the current one.
  for (Unit* each : simulation.alive(emCampEnemy)) each->position.x = each->previous_position.x = x += 70;
  EXPECT_EQ(powersOfHits(glaive), (std::vector<double>{100, 85, 75, 65}));
}

TEST_F(StrikeScriptsTest, ABallOfFrostSwingsBetweenTwo) {
  face(35, 100, {}, 2);
  Skill& frost = *unit->skill("Lich_ult");
  frost.target = foe;
  Projectile& ball = *frost.createProjectile();
  Unit* other = simulation.unit_list[2];
  other->position.x += 60;
  // Each call to terminate stands for the end of one flight. Three times the ball survives it and
  // goes on from the other of the two; the fourth call ends it for good.
  for (Unit* next : {other, foe, other}) {
    ball.terminate();
    EXPECT_EQ(ball.source, next);
    EXPECT_FALSE(ball.terminated);
  }
  ball.terminate();
  EXPECT_TRUE(ball.terminated);
}

TEST_F(StrikeScriptsTest, RocketsBrakeBeforeTheySteer) {
  face(9, 200);
  Skill& rockets = *unit->skill("TK_atk3");
  // Without gravity, only the braking of the script changes the rise: 75 per update brings 300
  // down to 0 in four updates. Until then the ground velocity stays as aimed; the fifth update
  // turns the rocket down and speeds it up.
  rockets.info->tileGravity = 0;
  rockets.info->tileZSpeed = 300;
  rockets.target = foe;
  Projectile& rocket = *rockets.createProjectile();
  const Point aimed = rocket.velocity;
  for (double rise : {225.0, 150.0, 75.0, 0.0}) {
    rocket.update(tick_interval);
    ++simulation.ticks;
    EXPECT_EQ(rocket.zSpeed, rise);
    EXPECT_EQ(rocket.velocity, aimed);
  }
  rocket.update(tick_interval);
  EXPECT_LT(rocket.zSpeed, 0);
  EXPECT_GT(rocket.velocity.x, aimed.x);
}

TEST_F(StrikeScriptsTest, AVolleyThinsOutAndNeverHitsTheFirstTargetTwice) {
  face(2, 100, {}, 1);
  Skill& volley = *unit->skill("DR_ult");
  volley.info->scriptArg[1] = 11;
  volley.target = foe;
  // The list is emptied before each frame, so the sizes count the arrows of one frame only. With a
  // single foe there is one arrow at frames 1 and 11, and none at 12, which lies past the 11 set
  // in scriptArg.
  for (auto [frame, arrows] : {std::pair(1, 1), {11, 1}, {12, 0}}) {
    simulation.projectile_list.clear();
    volley.attack_counter = frame;
    volley.createProjectile();
    EXPECT_EQ(simulation.projectile_list.size(), arrows) << frame;
  }
}

TEST_F(StrikeScriptsTest, TradingPlacesNeedsATargetThatCanBeMoved) {
  face(32, 300);
  Skill& trade = *unit->skill("VS_ult");
  trade.level = 100;
  trade.takeEffectOn(*foe, unit);
  EXPECT_EQ(unit->position, (Point{600, 0}));
  EXPECT_EQ(foe->position, (Point{300, 0}));
  EXPECT_EQ(simulation.projectile_list.size(), 1);
  // After the swap the foe stands at 300 and the caster at 600. A second swap would send the foe
  // back to 600, so staying at 300 proves that the stable effect holds it.
  foe->buff_effects.set(ControlEffect::stable);
  trade.info->buffId = 0;
  trade.takeEffectOn(*foe, unit);
  EXPECT_EQ(foe->position, (Point{300, 0}));
}

TEST_F(StrikeScriptsTest, PandaPullsHisTargetBeforeHim) {
  for (bool stable : {false, true}) {
    face(44, 200);
    if (stable) foe->buff_effects.set(ControlEffect::stable);
    Skill& keg = *unit->skill("Panda_ult");
    keg.target = foe;
    // The counter is set just short of the frame that pulls. The caster moves to 315 in both
    // cases, while a stable foe keeps its place at 500 and is not knocked up.
    keg.attack_counter = 5;
    keg.onAttackFrame();
    EXPECT_EQ(foe->position.x, stable ? 500 : 370);
    EXPECT_EQ(unit->position.x, 315);
    EXPECT_EQ(foe->knockup_time, stable ? -1 : 0.6);
  }
}

TEST_F(StrikeScriptsTest, AmBlinksToTheFarAndBehindThoseOfHisUltimate) {
  // The border between the phases lies at a distance of 120, still near enough for phase 2 without
  // a blink. At 121 he jumps to 70 before the foe, from 300 to 351.
  for (auto [way, phase] : {std::pair(120.0, 2), {121.0, 1}}) {
    face(46, way);
    Skill& strike = *unit->skill("AM_atk2");
    unit->castSkill(strike, foe);
    EXPECT_EQ(strike.current_phase_idx, phase);
    strike.onAttackFrame();
    EXPECT_EQ(unit->position.x, phase == 1 ? foe->position.x - 70 : 300);
  }
  Skill& ultimate = *unit->skill("AM_ult");
  // He lands 70 behind a foe at 600. Behind one at 760 he would stand at 830, off the field, so he
  // lands 70 before it.
  for (auto [x, landing] : {std::pair(600.0, 670.0), {760.0, 690.0}}) {
    foe->position.x = x;
    ultimate.target = foe;
    ultimate.attack_counter = 1;
    ultimate.takeEffectAt(foe->position);
    EXPECT_EQ(unit->position.x, landing);
  }
}

TEST_F(StrikeScriptsTest, AvIsBackAfterItsRun) {
  face(36, 300);
  Skill& run = *unit->skill("AV_atk3");
  unit->castSkill(run, foe);
  run.onAttackFrame();
  EXPECT_DOUBLE_EQ(unit->walk_v.x, 500 / 2.3);
  EXPECT_FALSE(unit->skill("AV_ult")->willCast());
  for (int shot = 2; shot <= 11; ++shot) run.onAttackFrame();
  // The battle is not ticked here, so the run is imitated by moving him. The twelfth attack frame
  // must bring him back to where he began and stop his walk.
  unit->position.x = 700;
  run.onAttackFrame();
  EXPECT_EQ(unit->position, (Point{300, 0}));
  EXPECT_EQ(unit->walk_v, qvpZero);
}

TEST_F(StrikeScriptsTest, SfBlastsFartherEachTimeAndOnceMoreInDeath) {
  face(25, 500);
  Skill& raze = *unit->skill("SF_atk2");
  raze.info->xShift = 100;
  raze.info->shapeArg1 = 10;
  raze.target = foe;
  // The foe stands exactly where the next blast falls, and the narrow shape keeps a blast at the
  // wrong reach from hitting. Only the third blast starts the cooldown of 12, after which the row
  // begins again at 100.
  for (double reach : {100, 200, 300, 100}) {
    foe->position.x = 300 + reach;
    double before = foe->hp;
    raze.cd_remaining = 0;
    raze.takeEffectAt(foe->position);
    EXPECT_LT(foe->hp, before) << reach;
    raze.finish();
    EXPECT_EQ(raze.cd_remaining == 12, reach == 300);
  }
  int blasts = 0;
  unit->skill("SF_ult")->operations().takeEffectAt.replace([&](const auto&, Point, Entity*) { ++blasts; });
  unit->die();
  // The dead unit is still updated. Its blast waits for the seventh update, 0.875 seconds after
  // death, and the count must then stay at one.
  for (int update = 1; update <= 9; ++update) {
    unit->update(tick_interval);
    EXPECT_EQ(blasts, update >= 7) << update;
  }
}

TEST_F(StrikeScriptsTest, AxeCullsTheWeak) {
  face(28);
  Skill& cull = *unit->skill("Axe_ult");
  cull.target = foe;
  cull.info->plusRatio = 0;
  std::vector<double> powers;
  cull.operations().getDamage.replace([&](const auto&, Unit&, Damage damage) {
    powers.push_back(damage.amount);
    return 1.0;
  });
  cull.info->basicNum = 100;
  cull.info->noDodge = true;
  // Two borders are told apart: at 0.315 of its health the foe already takes threefold damage, but
  // the skill is only cast of its own accord at 0.31. At 0.33 neither holds.
  for (auto [health, casts] : {std::pair(0.33, false), {0.315, false}, {0.31, true}}) {
    foe->hp = health * foe->attribs[Attribute::HP];
    EXPECT_EQ(cull.willCast(), casts);
    cull.takeEffectOn(*foe, unit);
  }
  EXPECT_EQ(powers, (std::vector<double>{100, 300, 300}));
}

TEST_F(StrikeScriptsTest, EachHitOfAnAwakenedUrsaHurtsMoreUpToTheSixth) {
  // Nobody has awakened so far: the skills of another hero stand in for his.
  face(38);
  Skill& attack = *unit->skill("THD_atk");
  attack.info->skillName = "Ursa_atk";
  Skill& awakening = *unit->skill("THD_atk2");
  awakening.info->skillName = "Ursa_awake";
  awakening.info->basicNum = 10;
  std::vector<double> powers;
  // Watches the target rather than the skill, because the script raises the damage on its way
  // there. The original is still called, so the blow lands as usual.
  foe->operations().takeDamage.replace([&](const auto& base, Damage damage) {
    powers.push_back(damage.amount);
    return base(damage);
  });
  unit->proto.awakened = true;
  heroes::findScript("Ursa")(*unit);
  for (int hit = 0; hit < 7; ++hit) attack.getDamage(*foe, {.amount = 100, .source = unit});
  EXPECT_EQ(powers, (std::vector<double>{100, 110, 120, 130, 140, 150, 150}));
}

TEST_F(StrikeScriptsTest, SpiritsBringHalfOfWhatTheyTookHome) {
  face(40);
  unit->skill("DP_ult")->info->buff_info->time = 1;
  Buff& spirits = lay(*unit, "DP_ult");
  unit->hp = 1;
  unit->attribs[Attribute::PDM] = 1;
  double before = foe->hp;
  int strikes = 0;
  for (int update = 1; update <= 9; ++update) {
    double health = foe->hp;
    spirits.update(tick_interval);
    strikes += foe->hp < health;
    // Whole division: the spirits strike at updates 3, 6 and 9, that is every 0.375 seconds. The
    // ninth update also passes their time of one second, so they leave and pay out the healing,
    // for which the unit was set to 1 health.
    EXPECT_EQ(strikes, update / 3);
  }
  EXPECT_NEAR(unit->hp, 1 + (before - foe->hp) / 2, 1e-6);
  EXPECT_TRUE(unit->buff_list.empty());
}

}  // namespace
}  // namespace qv::battle
