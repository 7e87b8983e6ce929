/*
 * Checks single units: how attributes, levels and skills are worked out, how damage, shields and
 * buffs change them, and how actions and movement advance with each update. Most tests start from
 * two opposing heroes, set attributes or states directly and then call one method or update a unit
 * by hand, so that the expected numbers can be followed on paper. Attributes written by hand hold
 * only until something rebuilds them, so they are set just before they are used. Random numbers
 * are counted through a log, because the number of draws is itself part of the behaviour.
 */
#include <cmath>

#include "battle/fixture.h"

namespace qv::battle {

namespace {
using enum Attribute;
}

class UnitTest : public BattleTest {
 protected:
  // Two heroes far apart who leave each other alone.
  UnitTest() {
    enterArena({hero(1)}, {hero(1)});
    own = engine.unit_list[0];
    foe = engine.unit_list[1];
  }
  // A boss whose fight has stages.
  Unit& summonBoss() {
    UnitConfig config;
    config.is_monster = config.estimate_rank = config.estimate_skill = true;
    Unit& boss = engine.UnitCreate(hero(102), emCampEnemy, config);
    // The attribute tests are content with a unit that has merely been created. A boss that is to
    // act must also be summoned onto the field.
    engine.summonUnit(boss, {700, 0}, nullptr);
    return boss;
  }
  // Both belong to the arena entered by the constructor. A test that enters another one has to
  // look up its units itself.
  Unit* own;
  Unit* foe;
};

// --- attributes ---

TEST_F(UnitTest, AttributesOfHeroesComeFromTableGrowthItemsAndMainAttribute) {
  const Unit& newcomer = engine.UnitCreate(hero(1, 0), emCampPlayer);
  EXPECT_DOUBLE_EQ(newcomer.attribs[HP], 180);
  EXPECT_DOUBLE_EQ(newcomer.attribs[ARM], 1.5);
  EXPECT_DOUBLE_EQ(newcomer.attribs[AD], 10);

  HeroRecord record = hero(1, 10, 3);
  record.items = {{101, 30}, {0, 0}, {102, 0}};  // the first at enhancement level 2
  const Unit& equipped = engine.UnitCreate(record, emCampPlayer);
  EXPECT_DOUBLE_EQ(equipped.attribs[STR], 40);
  EXPECT_DOUBLE_EQ(equipped.attribs[AD], 40 + 14 + 5);
  // The original attributes keep only the 40 that come with the strength of 40; the 14 and 5 on
  // top stay out of them.
  EXPECT_DOUBLE_EQ(equipped.orig_attribs[AD], 40);

  // A rank beyond the highest is cut down to 12 instead of being refused.
  record.rank = 14;
  EXPECT_EQ(engine.UnitCreate(record, emCampPlayer).rank, 12);
}

// Worked out by hand for two heroes who wear nothing.
TEST_F(UnitTest, MainAttributesGiveToTheOthers) {
  struct Case {
    int tid;
    std::vector<std::pair<Attribute, double>> attributes;
  };
  for (const Case& c : {Case{2,
                             {{STR, 20},
                              {AGI, 10},
                              {HP, 460},
                              {MP, 1000},
                              {AD, 14},
                              {ARM, 3.8},
                              {CRIT, 4},
                              {PDM, 1},
                              {TDM, 1}}},
                        {3,
                         {{STR, 20},
                          {INT, 20},
                          {HP, 360},
                          {MP, 1000},
                          {AD, 20},
                          {AP, 48},
                          {ARM, 3},
                          {MR, 2},
                          {PDM, 1},
                          {TDM, 1}}}}) {
    const Unit& unit = engine.UnitCreate(hero(c.tid), emCampPlayer);
    AttributeValues expected;
    for (auto [attribute, value] : c.attributes) expected[attribute] = value;
    // Every attribute is compared, not just those listed, so one that is raised by mistake fails
    // the test too.
    for (size_t i = 0; i < attributeCount; ++i) {
      EXPECT_NEAR(unit.attribs.values[i], expected.values[i], 1e-9) << c.tid << " " << attrib_names[i];
    }
  }
}

TEST_F(UnitTest, MonstersTakeTheirStrengthFromTheRankOfTheirLevel) {
  struct Case {
    double level;
    int stars;
    double health;
  };
  // Each level adds 100 health, which holds across the step from 10 to 11 as well, and three stars
  // give a quarter more. The factor hp_mod of 2 then doubles the result, so level 10 ends at 3800.
  for (const Case& c : {Case{1, 1, 1000}, {10, 1, 1900}, {11, 1, 2000}, {1, 3, 1250}}) {
    UnitConfig config;
    config.is_monster = config.estimate_rank = config.estimate_skill = true;
    config.hp_mod = 2;
    HeroRecord record = hero(101, c.level, c.stars);
    EXPECT_DOUBLE_EQ(engine.UnitCreate(record, emCampEnemy, config).attribs[HP], 2 * c.health) << c.level;
  }
}

TEST_F(UnitTest, SkillsOpenByRankAndLearnFromItems) {
  HeroRecord record = hero(1, 10, 1, 2);
  // A skill at level 0 is missing from the unit, as Axe_ult shows, but the basic attack is there
  // at level 1 in spite of its 0.
  record.skill_levels = std::vector<int>{0, 3, 0, 0};
  const Unit& unit = engine.UnitCreate(record, emCampPlayer);
  EXPECT_EQ(unit.skill("Axe_stun")->level, 3);
  EXPECT_EQ(unit.skill("Axe_ult"), nullptr);
  EXPECT_EQ(unit.skill("Axe_atk")->level, 1);

  // The rank has not changed, so it was only the level of 0 that kept Axe_ult away; the bonus of
  // the item is enough to open it.
  record.items = {{102, 0}};  // raises every skill by one
  const Unit& taught = engine.UnitCreate(record, emCampPlayer);
  EXPECT_EQ(taught.skill("Axe_ult")->level, 1);
  EXPECT_EQ(taught.skill("Axe_stun")->level, 4);
  EXPECT_DOUBLE_EQ(taught.attribs[ARM] - unit.attribs[ARM], 5);  // the passive skill, learned too
}

// --- damage ---

TEST_F(UnitTest, DamageFallsWithDefence) {
  struct Case {
    DamageType type;
    double defence, penetration, coefficient, immunity, lost;
  };
  // Eight times the defence is added to a divisor of 100: 10 armor gives 180, and with a
  // coefficient of 0.25 only 120. Penetration beyond the armor gains nothing, so 15 against 10
  // leaves the full 100 and no more. Holy damage ignores even an immunity of 100, which stops AD
  // entirely.
  for (const Case& c : {Case{DamageType::AD, 10, 0, 1, 0, 10000.0 / 180},
                        {DamageType::AD, 10, 0, 0.25, 0, 10000.0 / 120},
                        {DamageType::AD, 10, 15, 1, 0, 100},
                        {DamageType::AP, 10, 4, 1, 0, 10000.0 / 172},
                        {DamageType::Holy, 10, 0, 1, 100, 100},
                        {DamageType::AD, 0, 0, 1, 50, 50},
                        {DamageType::AD, 0, 0, 1, 100, 0}}) {
    // Health for any blow, so that neither a death nor earlier losses touch the next case.
    foe->setHP(1e9);
    for (Attribute attribute : {ARM, MR}) foe->attribs[attribute] = c.defence;
    for (Attribute attribute : {ARMP, MRI}) own->attribs[attribute] = c.penetration;
    for (Attribute attribute : {CRIT, MCRIT}) own->attribs[attribute] = 0;
    foe->attribs[PIMU] = c.immunity;
    double lost =
        foe->takeDamage({.amount = 100, .damage_type = c.type, .source = own, .coefficient = c.coefficient});
    EXPECT_NEAR(lost, c.lost, 1e-9);
  }
}

TEST_F(UnitTest, EveryHitOnTheLivingDrawsOneNumber) {
  int draws = 0;
  // The log is called once per draw. Even a blow of 0 draws, while healing and blows on the dead
  // do not. One draw more or less would shift all later random results of the battle.
  engine.random.log = [&](const std::string&) { ++draws; };
  foe->takeDamage({.amount = 0, .damage_type = DamageType::Holy, .source = own});
  foe->takeDamage({.amount = 10, .source = own});
  foe->takeHeal(10);
  EXPECT_EQ(draws, 2);
  foe->die();
  EXPECT_EQ(foe->takeDamage({.amount = 10, .source = own}), 0);
  EXPECT_EQ(draws, 2);
}

TEST_F(UnitTest, DamageGivesManaAndInterruptsAboveAShare) {
  foe->attribs[HP] = foe->hp = 1000;
  foe->attribs[ARM] = 0;
  own->attribs[CRIT] = 0;
  // The share is 8 percent of 1000 health and must be exceeded: 80 does not interrupt, 80.5 does.
  foe->takeDamage({.amount = 80, .source = own});
  EXPECT_NE(foe->state, emUnitState_Hurt);
  EXPECT_DOUBLE_EQ(foe->mp, 80);
  foe->takeDamage({.amount = 80.5, .source = own});
  EXPECT_EQ(foe->state, emUnitState_Hurt);
}

TEST_F(UnitTest, AKillCreditsTheHealthThatWasLeftAndPaysMana) {
  foe->hp = 10;
  own->attribs[CRIT] = 0;
  foe->attribs[ARM] = 0;
  // The result is the full blow of 50, though only 10 health was left. The statistics credit just
  // those 10, and the dying foe earns no mana from the blow.
  EXPECT_DOUBLE_EQ(foe->takeDamage({.amount = 50, .source = own}), 50);
  EXPECT_FALSE(foe->isAlive());
  EXPECT_DOUBLE_EQ(own->dmg_statistics, 10);
  EXPECT_DOUBLE_EQ(own->mp, 300);
  EXPECT_DOUBLE_EQ(foe->mp, 0);
}

// --- buffs ---

TEST_F(UnitTest, BuffsAddUpAndLeaveInAnyOrder) {
  const BuffInfo& strong = *engine.tables->buff("strong");
  double plain = own->attribs[AD];
  Buff* a = own->addBuff(strong, *own);
  Buff* b = own->addBuff(strong, *own);
  Buff* c = own->addBuff(strong, *own);
  EXPECT_DOUBLE_EQ(own->attribs[AD], plain + 30);
  EXPECT_DOUBLE_EQ(own->attribs[PDM], 1);  // no buff raises it
  own->removeBuff(*a);
  // The last buff moves into the gap, so removal does not keep the order of the list. Code that
  // walks the list while removing must reckon with that.
  EXPECT_EQ(own->buff_list, (std::vector<Buff*>{c, b}));
  own->removeAllBuffs();
  EXPECT_DOUBLE_EQ(own->attribs[AD], plain);
}

TEST_F(UnitTest, ABuffKeepsWhatItsCasterHadWhenItWasLaid) {
  own->attribs[AD] = 40;
  Buff* buff = foe->addBuff(*engine.tables->buff("scaled"), *own);
  double power = foe->attribs[AP];
  // The buff was worth 20 at 40 attack. Had the rebuild worked it out again from 400, the foe's
  // power would have grown.
  own->attribs[AD] = 400;
  foe->rebuild();
  EXPECT_DOUBLE_EQ(foe->attribs[AP], power);
  foe->removeBuff(*buff);
  EXPECT_DOUBLE_EQ(foe->attribs[AP], power - 20);
}

TEST_F(UnitTest, ATimedBuffEndsInTheUpdateAfterItsTime) {
  Buff* buff = own->addBuff(*engine.tables->buff("scaled"), *own);
  // Eight updates of 0.125 make exactly one second, and the buff is still there when its time is
  // just used up.
  for (int i = 0; i < 8; ++i) buff->update(tick_interval);
  EXPECT_EQ(own->buff_list.size(), 1u);
  buff->update(tick_interval);
  EXPECT_TRUE(own->buff_list.empty());
}

TEST_F(UnitTest, AShieldTakesDamageOfItsKindAndPassesOnTheRest) {
  Buff* shield = foe->addBuff(*engine.tables->buff("shield"), *foe);
  shield->shield = 100;  // the arena's health factor off
  EXPECT_EQ(shield->onDamaged(30, DamageType::AP), 30);
  // The shield is now at 0 but stays on the unit. Only the next blow of its kind finds it empty,
  // passes whole and removes it.
  EXPECT_EQ(shield->onDamaged(100, DamageType::AD), 0);
  EXPECT_EQ(foe->buff_list.size(), 1u);
  EXPECT_EQ(shield->onDamaged(25, DamageType::AD), 25);
  EXPECT_TRUE(foe->buff_list.empty());
}

TEST_F(UnitTest, AnUncontrollableUnitRefusesAndShakesOffControl) {
  const BuffInfo& stunned = *engine.tables->buff("stunned");
  own->addBuff(stunned, *foe);
  EXPECT_TRUE(own->has(ControlEffect::silence));
  EXPECT_EQ(own->state, emUnitState_Hurt);
  // The one buff that remains is the new one: laying it removes the stun already there. Later
  // control is refused with a null pointer, so callers must check what addBuff returns.
  own->addBuff(*engine.tables->buff("steadfast"), *own);
  EXPECT_EQ(own->buff_list.size(), 1u);
  EXPECT_FALSE(own->has(ControlEffect::stun));
  EXPECT_EQ(own->addBuff(stunned, *foe), nullptr);
  EXPECT_EQ(own->buff_list.size(), 1u);
}

TEST_F(UnitTest, WhetherASkillsBuffTakesHoldDrawsOneToThreeNumbers) {
  int draws = 0;
  auto verdict = [&](const char* buff, double level, std::int64_t seed) {
    // Seeding afresh makes every verdict start from the same known draws, whatever was drawn
    // before it.
    engine.random.srand(seed);
    draws = 0;
    return Buff::checkAddBuff(*engine.tables->buff(buff), level, *foe);
  };
  engine.random.log = [&](const std::string&) { ++draws; };
  foe->level = 31;
  foe->attribs[ARM] = 100;
  std::int64_t high = 34359738337 / 3125;  // its first draw lies just below 1, its second near 0
  EXPECT_EQ(verdict("resisted", 1, high), Buff::Verdict::Resisted);
  EXPECT_EQ(draws, 2);
  EXPECT_EQ(verdict("leveled", 15, high), Buff::Verdict::Missed);  // reaches level 20 to 30
  EXPECT_EQ(draws, 2);
  EXPECT_EQ(verdict("leveled", 31, high), Buff::Verdict::Taken);
  EXPECT_EQ(verdict("leveled", 1, 1), Buff::Verdict::Taken);  // a low first draw settles it
  EXPECT_EQ(draws, 1);
}

// --- actions and movement ---

TEST_F(UnitTest, HasteMovesActionsCooldownsAndFeet) {
  struct Case {
    double mspd, hast, speeder, cooldown;
  };
  // A bonus adds to the pace and a malus divides it: haste 50 makes 0.125 seconds count as 0.1875,
  // haste -50 as 0.125 / 1.5. Speed 100 doubles the steps and -100 halves them, giving 325 and
  // 306.25 from a start at 300.
  for (const Case& c : {Case{100, 50, 2, 0.1875}, {-100, -50, 0.5, 12.5 / 150}, {0, 0, 1, 0.125}}) {
    own->position = {300, 0};
    own->attribs[MSPD] = c.mspd;
    own->attribs[HAST] = c.hast;
    own->global_cd = 1;
    own->walk_v = {100, 0};
    // A hurt unit makes no decisions of its own, so the walking speed set above survives the
    // update.
    own->state = emUnitState_Hurt;
    own->update(tick_interval);
    EXPECT_DOUBLE_EQ(own->speeder, c.speeder);
    EXPECT_DOUBLE_EQ(own->global_cd, 1 - c.cooldown);
    EXPECT_DOUBLE_EQ(own->position.x, 300 + 100 * 0.125 * c.speeder);
  }
}

TEST_F(UnitTest, NobodyWalksOffTheFieldButAnybodyCanBeThrownBack) {
  own->state = emUnitState_Hurt;
  own->position = {760, 0};
  own->walk_v = {100, 0};
  own->update(tick_interval);
  EXPECT_DOUBLE_EQ(own->position.x, 760);
  own->walk_v = {};
  own->knockup(0.5, {-100, 0});
  own->update(tick_interval);
  // The throw of 100 is spread over half a second, so one update covers a quarter of it, from 760
  // to 735.
  EXPECT_DOUBLE_EQ(own->position.x, 735);
}

// A skill may have set both down there. Each sees the other beyond itself at every step.
TEST_F(UnitTest, FoesBehindOneEdgeComeBackOntoTheField) {
  // One place beyond the right edge, one beyond the left and one beyond the side, with the foes
  // only 16 apart.
  for (Point place : {Point{866, 0}, Point{-60, 0}, Point{400, 140}}) {
    own->position = place;
    foe->position = qvpAdd(place, {0, 16});
    tickUntil([&] { return !own->isOutOfStage() && !foe->isOutOfStage(); });
  }
}

TEST_F(UnitTest, AWalkBendsTowardsTheLargerWay) {
  own->position = {0, 0};
  own->walkTowards({100, 10});
  // Each part of the way is squared before the direction is taken, so 100 and 10 become 10000 and
  // 100. The walk rises by a hundredth instead of a tenth, still at the full speed of 240.
  double length = std::sqrt(10000.0 * 10000 + 100 * 100);
  EXPECT_NEAR(own->walk_v.x, 240 * 10000 / length, 1e-9);
  EXPECT_NEAR(own->walk_v.y, 240 * 100 / length, 1e-9);
}

TEST_F(UnitTest, AnActionCarriesItsOverrunIntoTheNext) {
  own->state = emUnitState_Hurt;
  own->setAction("Birth", false, true);
  // The action lasts one second: 0.95 and a tick of 0.125 make 1.075, and the 0.075 left over
  // counts for the next action.
  own->action_elapsed = 0.95;
  own->update(tick_interval);
  EXPECT_EQ(own->state, emUnitState_Walk);  // idle for a moment, then off to the foe
  EXPECT_DOUBLE_EQ(own->action_elapsed, 0.075);
}

TEST_F(UnitTest, AnUnknownActionIsReportedAndEndsAtOnce) {
  own->state = emUnitState_Hurt;
  own->setAction("Dance", false, true);
  expectedFaults = {"nil action duration in table AnimDuration puppetName -> Axe.cha",
                    "nil action duration in table AnimDuration action_name -> Dance"};
  own->update(tick_interval);
  EXPECT_NE(own->state, emUnitState_Hurt);
}

TEST_F(UnitTest, AGrowingUnitGrowsOnceATickAndWithoutAScreen) {
  own->startScalingAction(1.2, 1);
  // Four updates are half of the second, so the scale is halfway from 1 to 1.2. Asking twice shows
  // that reading it does not advance the growth, and the eight further updates show that it stops
  // at 1.2.
  for (int i = 0; i < 4; ++i) own->update(tick_interval);
  for (int look = 0; look < 2; ++look) EXPECT_EQ(own->getRuntimeScale(), (Point{1.1, 1.1}));
  for (int i = 0; i < 8; ++i) own->update(tick_interval);
  EXPECT_EQ(own->getRuntimeScale(), (Point{1.2, 1.2}));
  own->endScalingAction();
  EXPECT_EQ(own->getRuntimeScale(), (Point{1, 1}));
}

TEST_F(UnitTest, ABossEntersItsStagesOneAtATime) {
  Unit& boss = summonBoss();
  boss.update(tick_interval);
  EXPECT_EQ(boss.currentActionStage, 1);
  EXPECT_FALSE(boss.skill("Giant_slam")->is_update);
  // So little health is already enough for stage 3, but each update climbs one stage only, so that
  // the transition and the new look of stage 2 are not skipped.
  boss.hp = 0.3 * boss.attribs[HP];
  boss.update(tick_interval);
  EXPECT_EQ(boss.currentActionStage, 2);
  EXPECT_EQ(boss.state, emUnitState_ActionTransition);
  EXPECT_EQ(boss.puppet()->name, "Giant2.cha");
  EXPECT_TRUE(boss.skill("Giant_slam")->is_update);
  boss.update(tick_interval);
  EXPECT_EQ(boss.currentActionStage, 3);
}

TEST_F(UnitTest, ABossWhomItsOwnStrikeKillsStaysDead) {
  Unit& boss = summonBoss();
  boss.update(tick_interval);
  // The boss dies in the middle of its own update. What follows in that update must not put it
  // back into another state or action.
  boss.skill("Giant_slam")->operations().update.replace([&](const auto&, double, double) { boss.die(); });
  boss.update(tick_interval);
  EXPECT_EQ(boss.state, emUnitState_Dying);
  EXPECT_EQ(boss.action_name, "Death");
}

TEST_F(UnitTest, LooksComeOffInAnyOrder) {
  const PuppetInfo* base = own->puppet();
  const PuppetInfo other = *base;
  // The same look is laid on twice, so only the returned numbers tell the layers apart. Taking
  // away the lower one must leave the upper one showing.
  int first = own->pushPuppet(&other);
  int second = own->pushPuppet(&other);
  own->removePuppet(first);
  EXPECT_EQ(own->puppet(), &other);
  own->removePuppet(second);
  EXPECT_EQ(own->puppet(), base);
}

TEST_F(UnitTest, AurasGoWithTheirHolder) {
  enterArena({hero(1), hero(3, 10, 1, 2)}, {hero(1)});
  Unit* ally = engine.findHero("Axe");
  Unit* enemy = engine.findMonster("Axe");
  // Both sides field the same Axe, so any difference between the two comes from the aura: 7 armor
  // for the ally and 3 less magic resistance for the enemy. Once the holder dies, all values must
  // agree again.
  EXPECT_DOUBLE_EQ(ally->attribs[ARM] - enemy->attribs[ARM], 7);
  EXPECT_DOUBLE_EQ(enemy->attribs[MR] - ally->attribs[MR], -3);
  engine.findHero("Mage")->die();
  EXPECT_EQ(ally->attribs.values, enemy->attribs.values);
}

}  // namespace qv::battle
