/*
 * Follows a skill from the question whether it may be cast, through the choice of a target and the
 * timing of its phases, to the damage, buffs and knocks it deals. The caster stands at 300 with
 * one enemy 40 away and another 200 away. Tests alter the info of the caster's attack directly and
 * then call single steps of the skill, so the battle as a whole does not tick. Where time matters,
 * they update the skill by steps of 0.125 s.
 */
#include "battle/fixture.h"

namespace qv::battle {

class SkillTest : public BattleTest {
 protected:
  SkillTest() {
    enterArena({hero(1)}, {hero(1), hero(2)});
    caster = engine.unit_list[0];
    foe = engine.findMonster("Axe");
    bow = engine.findMonster("Bow");
    attack = caster->skill("Axe_atk");
    caster->position = {300, 0};
    foe->position = {340, 0};
    bow->position = {500, 0};
    // A chance critical hit would disturb the expected results.
    for (Unit* unit : engine.unit_list) unit->attribs[Attribute::CRIT] = 0;
  }

  // A camp of -1 means the enemies. A range of 0 sets no limit: the selectors below then find the
  // enemy 200 away, while a range of 10 shuts out the one at 40.
  void change(TargetType type, int camp = -1, double range = 0) {
    attack->info->targetType = type;
    attack->info->targetCamp = attack->info->affectedCamp = camp;
    attack->info->maxRange = range;
    // The range in use is derived from maxRange and has to be brought up to date after the change.
    attack->updateRange();
  }

  Unit* caster;
  Unit* foe;
  Unit* bow;
  Skill* attack;
};

TEST_F(SkillTest, GrowsWithItsLevelAndSoDoesItsBuff) {
  HeroRecord record = hero(1);
  record.skill_levels = std::vector<int>{10, 3};
  const Unit& unit = engine.UnitCreate(record, emCampPlayer);
  EXPECT_DOUBLE_EQ(unit.skill("Axe_ult")->info->basicNum, 235);
  const BuffInfo& buff = *unit.skill("Axe_stun")->info->buff_info;
  EXPECT_DOUBLE_EQ(buff.time, 2);
  EXPECT_DOUBLE_EQ(buff.attributes[Attribute::HPR], -2);
  // The unit's buff lasts 2 s, while the shared table still says 1: growth is worked into a copy
  // of the unit's own.
  EXPECT_DOUBLE_EQ(engine.tables->buff("stunned")->time, 1);
}

TEST_F(SkillTest, TellsWhyItCannotBeCastAndAnswersOnceATick) {
  auto reason = [&](Unit* target) {
    // Throws away the remembered answer, so that each question is judged anew within the same
    // tick.
    attack->can_cast_tick = -1;
    return std::string(attack->canCastWithTarget(target).reason);
  };
  EXPECT_EQ(reason(foe), "");
  // Without a target this would be refused, but the skill repeats its success from the line before
  // and says so in the reason.
  EXPECT_STREQ(attack->canCastWithTarget(nullptr).reason, "same tick");
  EXPECT_TRUE(attack->canCastWithTarget(nullptr));
  EXPECT_EQ(reason(nullptr), "no target");
  EXPECT_EQ(reason(bow), "too far");
  EXPECT_EQ(reason(caster), "target camp");
  foe->buff_effects.set(ControlEffect::untargetable);
  EXPECT_EQ(reason(foe), "untargetable");
  foe->buff_effects.clear();
  caster->buff_effects.set(ControlEffect::disarm);
  EXPECT_EQ(reason(foe), "disarm");
  caster->buff_effects.clear();
  caster->position.x = -1;
  // The foe comes along so that the distance of 11 does not give "too far" instead.
  foe->position.x = 10;
  EXPECT_EQ(reason(foe), "outside stage");
  attack->info->costMp = 10;
  // The caster still stands outside the stage, so mana is evidently looked at before the place.
  EXPECT_EQ(reason(foe), "mp");
}

TEST_F(SkillTest, SelectorsPickTheirFavourite) {
  foe->hp = 100;
  foe->mp = 1000;
  bow->hp = 150;
  bow->mp = 1;
  struct Case {
    TargetType type;
    Unit* choice;
  };
  for (const Case& c : {Case{TargetType::Nearest, foe},
                        {TargetType::Farthest, bow},
                        {TargetType::Minhp, foe},
                        {TargetType::Strongest, bow},
                        {TargetType::Maxmp, bow},
                        {TargetType::Minmp, bow}}) {
    change(c.type);
    EXPECT_EQ(attack->selectTarget(nullptr), c.choice) << static_cast<int>(c.type);
  }
  change(TargetType::Nearest, -1, 10);
  // The foe handed in as the present target is 40 away and is not kept once the range is 10.
  EXPECT_EQ(attack->selectTarget(foe), nullptr);

  // An enchanted caster turns on its own side, but never on itself.
  change(TargetType::Nearest);
  caster->buff_effects.set(ControlEffect::enchanted);
  caster->foecamp = caster->camp;
  // The caster is the only one in its camp, which leaves nobody to choose.
  EXPECT_EQ(attack->selectTarget(nullptr), nullptr);
}

TEST_F(SkillTest, StrikesOnceItsMomentHasPassed) {
  caster->castSkill(*attack, foe);
  double before = foe->hp;
  // Four steps make exactly 0.5 s, without rounding, as 0.125 is exact in binary. The frame must
  // be passed and not just reached, so the fifth step strikes.
  for (int i = 0; i < 4; ++i) attack->update(0.125, 0.125);
  EXPECT_EQ(foe->hp, before);  // exactly at the attack frame
  attack->update(0.125, 0.125);
  EXPECT_LT(foe->hp, before);
  EXPECT_DOUBLE_EQ(caster->mp, 90);
  EXPECT_DOUBLE_EQ(attack->cd_remaining, 1);
}

TEST_F(SkillTest, AnInterruptedCastCostsHalfUntilItHasStruck) {
  // One update is before the strike and costs half the cooldown of 1; five are after it and cost
  // the whole. The global cooldown follows the same rule.
  for (int updates : {1, 5}) {
    caster->castSkill(*attack, foe);
    for (int i = 0; i < updates; ++i) attack->update(0.125, 0.125);
    attack->interrupt();
    EXPECT_DOUBLE_EQ(attack->cd_remaining, updates == 1 ? 0.5 : 1);
    EXPECT_DOUBLE_EQ(caster->global_cd, updates == 1 ? 0.5 : 1);
    EXPECT_EQ(caster->current_skill, nullptr);
    EXPECT_EQ(caster->state, emUnitState_Idle);
  }
}

// With no phase to run out, the cast must be ended by its start, or the caster would be stuck in
// it.
TEST_F(SkillTest, ACastWithoutPhasesEndsAtOnce) {
  attack->phase_list.clear();
  caster->castSkill(*attack, foe);
  EXPECT_EQ(caster->current_skill, nullptr);
  EXPECT_EQ(caster->state, emUnitState_Idle);
}

TEST_F(SkillTest, ShapesHoldTheirBorders) {
  struct Case {
    AreaShape shape;
    Point point;
    bool inside;
  };
  // The borders belong to the shapes. The rectangle is 100 long and reaches 20 to each side, half
  // of its 40. For the circle, 60 and 80 give exactly the radius of 100. The half circle needs x
  // of at least 0, and the quarter circle a y no larger than x in either direction, so 51 against
  // 50 is outside.
  for (const Case& c : {Case{AreaShape::Rectangle, {100, 20}, true},
                        {AreaShape::Rectangle, {100, 21}, false},
                        {AreaShape::Rectangle, {-1, 0}, false},
                        {AreaShape::Circle, {-60, 80}, true},
                        {AreaShape::HalfCircle, {-60, 80}, false},
                        {AreaShape::HalfCircle, {0, 100}, true},
                        {AreaShape::QuarterCircle, {50, 50}, true},
                        {AreaShape::QuarterCircle, {50, -51}, false}}) {
    EXPECT_EQ(Skill::testPointInShape(c.point, c.shape, 100, 40), c.inside) << c.point.x << " " << c.point.y;
  }
}

TEST_F(SkillTest, AnAreaSparesItsCasterUnlessItHeals) {
  // Camp 0 takes in both sides here: the foe can be hurt and the caster healed by the same
  // setting.
  change(TargetType::Self, 0);
  attack->info->aoeOrigin = AreaOrigin::Self;
  attack->info->aoeShape = AreaShape::Circle;
  // A radius of 50 around the caster holds the foe at 40 but not the bow at 200.
  attack->info->shapeArg1 = 50;
  double full = caster->hp;
  attack->takeEffectAt({});
  EXPECT_EQ(caster->hp, full);
  EXPECT_LT(foe->hp, foe->attribs[Attribute::HP]);
  EXPECT_EQ(bow->hp, bow->attribs[Attribute::HP]);
  caster->hp = 1;
  attack->info->damageType = DamageType::Heal;
  attack->takeEffectAt({});
  EXPECT_GT(caster->hp, 1);
}

TEST_F(SkillTest, ADodgedOrAbsorbedHitLaysNothing) {
  attack->info->buffId = 1;
  BuffInfo stunned = *engine.tables->buff("stunned");
  attack->info->buff_info = &stunned;
  // So large a value makes a dodge all but certain.
  foe->attribs[Attribute::DODG] = 1e12;
  EXPECT_FALSE(attack->takeEffectOn(*foe));
  foe->attribs[Attribute::DODG] = 0;
  foe->attribs[Attribute::PIMU] = 100;
  EXPECT_FALSE(attack->takeEffectOn(*foe));
  EXPECT_TRUE(foe->buff_list.empty());
  foe->attribs[Attribute::PIMU] = 0;
  // The same hit lands once nothing stops it, which proves that the buff was held back before and
  // not merely missing.
  EXPECT_TRUE(attack->takeEffectOn(*foe));
  EXPECT_EQ(foe->buff_list.size(), 1u);
}

TEST_F(SkillTest, NoFoeReachesWhoCastsByHandButAnEnchantedFriendDoes) {
  foe->manually_casting = true;
  EXPECT_FALSE(attack->takeEffectOn(*foe));
  foe->manually_casting = false;
  EXPECT_TRUE(attack->takeEffectOn(*foe));
  bow->manually_casting = true;
  // The foe now has its own camp as its enemy, as under enchantment. Casting by hand shields from
  // the other side's hits but not from those of a friend.
  foe->foecamp = foe->camp;
  EXPECT_TRUE(foe->skill("Axe_atk")->takeEffectOn(*bow));
}

TEST_F(SkillTest, KnocksAwayFromTheCaster) {
  attack->info->knockUp = 0.5;
  attack->info->knockBack = 30;
  foe->hp = foe->attribs[Attribute::HP] = 1e6;
  // The knock back of 30 is spread over the 0.5 s in the air, which gives 60. Its sign depends on
  // the side the foe stands on, and at the same x it goes to the right.
  for (auto [x, way] : {std::pair(310.0, 60.0), {290.0, -60.0}, {300.0, 60.0}}) {
    foe->position = {x, 20};
    attack->takeEffectOn(*foe);
    EXPECT_DOUBLE_EQ(foe->knockup_v.x, way) << x;
  }
}

// While the change lives, the skill points to other info; afterwards the very same pointer is
// back. A pointer to info taken before the block therefore does not show the change.
TEST_F(SkillTest, ATemporaryChangeEndsWithItsBlock) {
  SkillInfo* before = attack->info;
  {
    InfoChange change(*attack);
    change->basicNum = 99;
    EXPECT_EQ(attack->info->basicNum, 99);
  }
  EXPECT_EQ(attack->info, before);
  EXPECT_EQ(attack->info->basicNum, 0);
}

}  // namespace qv::battle
