// Scripts that are easy to get wrong: rebirth, transformation, summons, channels.
#include <algorithm>
#include <cmath>

#include "battle/duel.h"

namespace qv::battle {

namespace {

class HeroScriptsTest : public DuelTest {};

// Removing buff 129 ends the egg. Its health falls by a point with each death, 4, 3, 2, and
// custom_data counts the rebirths; at 3 the next death is final and sets the count back to 0.
TEST_F(HeroScriptsTest, ThePhoenixHatchesThreeTimesFromWeakerEggs) {
  face(52);
  // The health after hatching comes from this argument: 150 times the unit's hp_mod.
  unit->skill("Phoenix_pasv")->info->scriptArg[2] = 150;
  for (int eggHealth : {4, 3, 2}) {
    unit->die(foe);
    ASSERT_TRUE(unit->isAlive());
    EXPECT_EQ(unit->hp, eggHealth);
    // An egg loses one point for a hit of whatever size, so a million of damage counts as 1.
    EXPECT_EQ(unit->takeDamage({.amount = 1e6, .source = foe}), 1);
    EXPECT_EQ(unit->hp, eggHealth - 1);
    unit->removeBuff(*unit->buff(129));
    EXPECT_EQ(unit->hp, 150 * unit->config.hp_mod);
  }
  EXPECT_EQ(unit->custom_data, 3);
  unit->die(foe);
  EXPECT_FALSE(unit->isAlive());
  EXPECT_EQ(unit->custom_data, 0);
}

// Three hits use up the three points of this egg. Breaking it is a real death: no further egg
// follows, although only one rebirth was used, and the count is cleared.
TEST_F(HeroScriptsTest, ABrokenEggIsTheEnd) {
  face(52, 100, 1);
  unit->die(foe);
  EXPECT_EQ(unit->hp, 3);
  for (int i = 0; i < 3; ++i) unit->takeDamage({.amount = 1000, .source = foe});
  EXPECT_FALSE(unit->isAlive());
  EXPECT_EQ(unit->custom_data, 0);
}

TEST_F(HeroScriptsTest, AnEggStaysAnEggWhenTheTimeIsUp) {
  face(52);
  // With a limit of a single tick, the one tick below already brings the battle to its time-out.
  simulation.time_limit = tick_interval;
  simulation.tick();
  const EndState end = simulation.exitReport(resultTimeOut).self_heroes[0];
  // Health is reported in ten-thousandths of the maximum, rounded up. If the maximum were 3000,
  // the 4 points would give 13.3 and be reported as 14, so a small rest does not become zero.
  EXPECT_EQ(end.hp_perc, std::ceil(4 / unit->attribs[Attribute::HP] * 10000));
  EXPECT_EQ(end.custom_data, 1);
}

// The factor is not simply proportional to the length: KOTL_ult gives 0.4 after 2 s but 1 after 6
// s, and for BossKOTL_atk4 twice the time gives more than twice the factor, 0.8 against 1.8.
TEST_F(HeroScriptsTest, AChannelPaysByItsLength) {
  struct Case {
    int tid;
    const char* skill;
    double seconds, factor;
  };
  for (const Case& expected : {Case{39, "KOTL_ult", 2, 0.4},
                               {39, "KOTL_ult", 6, 1},
                               {140, "BossKOTL_atk4", 2.5, 0.8},
                               {140, "BossKOTL_atk4", 5, 1.8}}) {
    SCOPED_TRACE(expected.skill);
    face(expected.tid);
    Skill& light = *unit->skill(expected.skill);
    // Without plusRatio and with a basicNum of 100, the power is the factor in percent, such as 40
    // for 0.4.
    light.info->plusRatio = 0;
    light.info->basicNum = 100;
    unit->castSkill(light, foe);
    // The attack frame only opens the channel: nobody is hurt yet, but trigger becomes possible.
    // The length is counted from this moment, which is why the seconds are added to the 0.5 below.
    light.current_phase_elapsed = 0.5;
    light.onAttackFrame();
    EXPECT_TRUE(light.canTrigger());
    EXPECT_EQ(foe->hp, foe->attribs[Attribute::HP]);
    light.current_phase_elapsed += expected.seconds;
    light.trigger();
    // A release closes the channel, so it can't be triggered a second time.
    EXPECT_FALSE(light.canTrigger());
    EXPECT_LT(foe->hp, foe->attribs[Attribute::HP]);
    EXPECT_DOUBLE_EQ(light.power(*unit, *foe), 100 * expected.factor);
  }
}

// Before the attack frame a stun loses the cast without damage; after it, the stun lets the light
// go and the foe is struck. In both cases the freeze of the manual cast has to be lifted, or the
// battle would stand still.
TEST_F(HeroScriptsTest, AStunReleasesAnOpenChannelAndOpensAClosedOne) {
  face(39);
  Skill& light = *unit->skill("KOTL_ult");
  // With 8 here, a refund of half the cooldown would show as 4.
  light.info->cd = 8;
  for (bool opened : {false, true}) {
    unit->mp = 1000;
    unit->castManualSkill();
    EXPECT_EQ(simulation.freeze_level, 1);
    if (opened) light.onAttackFrame();
    light.current_phase_elapsed += 2;
    double before = foe->hp;
    unit->hurt();
    EXPECT_EQ(simulation.freeze_level, 0);
    EXPECT_EQ(light.cd_remaining, 8);  // no half of it back
    EXPECT_EQ(foe->hp < before, opened);
    light.cd_remaining = 0;
    // A skill remembers its answer about being castable for the current tick, so the next round
    // needs a new tick as well as a cleared cooldown.
    ++simulation.ticks;
  }
}

TEST_F(HeroScriptsTest, TbIsHimselfAgainWhenHisManaIsGone) {
  face(47);
  Skill& ultimate = *unit->skill("TB_ult");
  Skill& attack = *unit->skill("TB_atk");
  Skill& mirror = *unit->skill("TB_atk2");
  const double range = attack.info->maxRange, reach = unit->attack_range;
  unit->mp = 499;
  EXPECT_FALSE(ultimate.canCastWithTarget(foe));
  // The refusal at 499 mana is remembered for this tick; without a new one the question at 500
  // would not be judged afresh.
  ++simulation.ticks;
  unit->mp = 500;
  EXPECT_TRUE(ultimate.canCastWithTarget(foe));

  // The same skill is used before and after the transformation and has to bring forth a different
  // unit: first 129, then 130.
  mirror.takeEffectAt(unit->position);
  unit->addBuff(*ultimate.createBuff(*unit));
  mirror.takeEffectAt(unit->position);
  EXPECT_EQ(count(129), 1);
  EXPECT_EQ(count(130), 1);
  EXPECT_EQ(attack.info->maxRange, range + 150);
  EXPECT_EQ(attack.info->trackType, TrackType::Projectile);
  EXPECT_EQ(unit->attack_range, reach + 150);
  ++simulation.ticks;
  // In his changed form he can't cast the ultimate again, even with enough mana.
  EXPECT_FALSE(ultimate.canCastWithTarget(foe));

  unit->mp = 0;
  // With no regeneration, mana is still 0 when the buff looks at it. The buff's own update then
  // ends the form and takes back range, track type and reach together.
  unit->attribs[Attribute::MPR] = 0;
  unit->buff_list.back()->update(tick_interval);
  EXPECT_EQ(attack.info->maxRange, range);
  EXPECT_EQ(attack.info->trackType, TrackType::None);
  EXPECT_EQ(unit->attack_range, reach);
}

// Two changes overlap and the older one is taken back first. Putting back a saved copy of the
// whole info would also wipe out the younger change, so each has to be undone by itself.
TEST_F(HeroScriptsTest, ChangesOfASkillComeOffInAnyOrder) {
  face(48);
  Skill& attack = *unit->skill("Marine_atk");
  const double cd = attack.info->cd, range = attack.info->maxRange;
  int faster = attack.change([](SkillInfo& info) { info.cd = 0; });
  Buff* stim = unit->skill("Marine_atk2")->createBuff(*unit);
  unit->addBuff(*stim);
  EXPECT_EQ(attack.info->maxRange, range - 150);
  attack.takeBack(faster);
  EXPECT_EQ(attack.info->cd, cd);
  EXPECT_EQ(attack.info->maxRange, range - 150);
  // The squared range is kept apart from maxRange and must follow it: from 400, a change of -150
  // would give 250 and 62500.
  EXPECT_EQ(attack.max_range_sq, (range - 150) * (range - 150));
  unit->removeBuff(*stim);
  EXPECT_EQ(attack.info->maxRange, range);
}

TEST_F(HeroScriptsTest, TheMarinesButtonGivesTheStimulantUntilTheCannonIsReady) {
  face(48);
  Skill& stim = *unit->skill("Marine_atk2");
  stim.cd_remaining = 0;
  unit->mp = 600;
  // A tenth of full health is too little to pay for the stimulant, and the refusal names "hp" even
  // though mana and cooldown would allow it.
  unit->hp = 0.1 * unit->attribs[Attribute::HP];
  EXPECT_STREQ(stim.canCastWithTarget(foe).reason, "hp");
  ++simulation.ticks;
  unit->hp = unit->attribs[Attribute::HP];
  // One button serves two skills. At 600 mana it picks the stimulant, which does not freeze the
  // battle; at 1000 it picks the ultimate, which does.
  unit->castManualSkill();
  EXPECT_EQ(unit->current_skill, &stim);
  EXPECT_EQ(simulation.freeze_level, 0);
  ++simulation.ticks;
  unit->mp = 1000;
  unit->castManualSkill();
  EXPECT_EQ(unit->current_skill, unit->skill("Marine_ult"));
  EXPECT_EQ(simulation.freeze_level, 1);
}

TEST_F(HeroScriptsTest, AWarlockHasOneInfernalThatBurnsEverySecond) {
  face(43, 200);
  Skill& ultimate = *unit->skill("WL_ult");
  ultimate.target = foe;
  // The second meteor replaces the first infernal, so the count stays at 1 instead of growing to
  // 2.
  for (int i = 0; i < 2; ++i) {
    Projectile* meteor = ultimate.createProjectile();
    EXPECT_EQ(meteor->height, 300);
    ultimate.takeEffectAt(foe->position, meteor);
    EXPECT_EQ(count(128), 1);
  }
  Unit& infernal = *simulation.alive(emCampPlayer).back();
  EXPECT_EQ(infernal.position, (Point{440, 0}));
  ASSERT_NE(infernal.skill("Infernal_atk3"), nullptr);
  // Buffs left by the meteors would hide what the cloak does, so the foe starts clean.
  foe->removeAllBuffs();
  // The id of the burning buff is not fixed here but read from the skill's third script argument.
  Buff& cloak = *infernal.buff(static_cast<int>(infernal.skill("Infernal_atk3")->info->scriptArg[2]));
  // A tick is an eighth of a second: seven make 0.875 s and leave the foe alone, and the eighth
  // completes the second.
  for (int i = 0; i < 7; ++i) cloak.update(tick_interval);
  EXPECT_TRUE(foe->buff_list.empty());
  cloak.update(tick_interval);
  EXPECT_FALSE(foe->buff_list.empty());
  // The infernal does not outlive its summoner.
  unit->die();
  EXPECT_EQ(count(128), 0);
}

TEST_F(HeroScriptsTest, ACorpseIsRaisedOnce) {
  face(122);
  foe->die();
  wait(*foe, 2);
  ASSERT_TRUE(foe->hasCorpse);
  Skill& raise = *unit->skill("Necromancersr_atk2");
  EXPECT_EQ(raise.selectTarget(nullptr), foe);
  raise.onAttackFrame();
  EXPECT_EQ(count(111), 1);
  // The first frame has used up the corpse. A second one must add no further unit, and the
  // selector then finds no target.
  raise.onAttackFrame();
  EXPECT_EQ(count(111), 1);
  EXPECT_EQ(raise.selectTarget(nullptr), nullptr);
}

TEST_F(HeroScriptsTest, BossKotlLeavesTwoPointsOfHealth) {
  face(140);
  // The raised dps_mod, put into effect by rebuild, must not change the outcome: the foe keeps 2
  // points. The small tolerance allows for rounding on the way.
  unit->config.dps_mod = 1.7;
  unit->rebuild();
  unit->skill("BossKOTL_atk2")->takeEffectOn(*foe);
  EXPECT_NEAR(foe->hp, 2, 1e-6);
}

// What counts is whether the shield is used up when its buff goes. Removed with its 40000 left, it
// gives the foe nothing; removed at 0, it restores both health and mana.
TEST_F(HeroScriptsTest, WhoBreaksTheTitansShieldIsHealed) {
  face(141);
  Skill& shield = *unit->skill("TitanHead_atk5");
  Skill& stones = *unit->skill("TitanHead_atk4");
  for (bool broken : {false, true}) {
    Buff* buff = unit->addBuff(*shield.createBuff(*unit));
    EXPECT_EQ(buff->shield, 40000);
    foe->hp = 100;
    foe->mp = 0;
    if (broken) buff->shield = 0;
    unit->removeBuff(*buff);
    EXPECT_EQ(foe->hp > 100, broken);
    EXPECT_EQ(foe->mp > 0, broken);

    // Enough damage breaks the channel, and after the shield it takes three times as much.
    unit->config.hp_mod = 1e6;
    unit->rebuild();
    unit->hp = unit->attribs[Attribute::HP];
    unit->castSkill(stones, foe);
    unit->takeDamage({.amount = 60000, .damage_type = DamageType::Holy, .source = unit});
    // The skill looks at the damage taken during its update. No time passes here, so the channel
    // can't end by running out.
    stones.update(0, 0);
    // 60000 is enough to break the channel at first, but not once the shield has been broken.
    EXPECT_EQ(unit->current_skill == &stones, broken);
  }
}

// The broken shield and the finished rage may come in either order. Both must lead to the same
// state, with the sixth attack switched off and the seventh switched on.
TEST_F(HeroScriptsTest, TheTitanGrowsAngryOnceABattle) {
  for (bool shieldBreaksFirst : {true, false}) {
    face(141);
    wait(*unit, 2 * tick_interval);  // it enters its first stage
    Skill& rage = *unit->skill("TitanHead_atk6");
    Buff* shield = unit->addBuff(*unit->skill("TitanHead_atk5")->createBuff(*unit));
    if (shieldBreaksFirst) unit->removeBuff(*shield);
    unit->castSkill(rage, foe);
    rage.finish();
    if (!shieldBreaksFirst) unit->removeBuff(*shield);
    EXPECT_FALSE(rage.is_update);
    EXPECT_TRUE(unit->skill("TitanHead_atk7")->is_update);
  }
}

// The quake takes both parts out of their looping action. Ten ticks, 1.25 s, must be enough to
// bring them back to it.
TEST_F(HeroScriptsTest, ThePartsOfTheTitanMoveOnAfterAQuake) {
  face(141);
  ASSERT_EQ(simulation.npc_list.size(), 2u);
  unit->skill("TitanHead_atk3")->start(foe);
  for (Npc* part : simulation.npc_list) {
    EXPECT_FALSE(part->action_loop);
    for (int tick = 0; tick < 10; ++tick) part->update(tick_interval);
    EXPECT_TRUE(part->action_loop);
  }
}

TEST_F(HeroScriptsTest, KaelsBookDropsNineBallsAndStrikesThreeTimes) {
  face(53);
  Skill& book = *unit->skill("Kael_book");
  unit->castSkill(book, foe);
  int strikes = 0;
  for (int frame = 0; frame < 10; ++frame) {
    double before = foe->hp;
    book.onAttackFrame();
    // The comparison adds 1 for a frame that cost the foe health. Ten frames are played but only
    // three may do so.
    strikes += foe->hp < before;
  }
  EXPECT_EQ(strikes, 3);
  auto balls = [this] {
    const auto& used = simulation.usedDeliveredBallSlots;
    // The first eleven slots are left out of the count.
    return std::count(used.begin() + 11, used.end(), true);
  };
  EXPECT_EQ(balls(), 9);
  book.finish();
  // The balls lie for the time in the second script argument. One tick before its end they are
  // still there; two ticks later, just past it, they are gone.
  wait(*unit, book.info->scriptArg[1] - tick_interval);
  EXPECT_EQ(balls(), 9);
  wait(*unit, 2 * tick_interval);
  EXPECT_EQ(balls(), 0);
}

TEST_F(HeroScriptsTest, KaelsMeteorFallsTwoHundredAheadAtMost) {
  // Up to a distance of 200 the stone starts at 300 and its speed equals the distance. Beyond that
  // the start moves forward and the speed stays at 200: for 320 it is 300 + 120 = 420, and 420 +
  // 200 = 620 is again the foe's place.
  for (auto [apart, start, speed] : {std::tuple(120.0, 300.0, 120.0), {200, 300, 200}, {320, 420, 200}}) {
    face(53, apart);
    Skill& meteor = *unit->skill("Kael_fire2lightning");
    meteor.target = foe;
    const Projectile& stone = *meteor.createProjectile();
    EXPECT_EQ(stone.position, (Point{start, 0}));
    EXPECT_EQ(stone.velocity, (Point{speed, 0}));
  }
}

TEST_F(HeroScriptsTest, KaelPicksBallsThatRipenInHisHands) {
  face(53);
  unit->skill("Kael_book")->attack_counter = 1;
  for (int i = 0; i < 3; ++i) unit->skill("Kael_book")->onAttackFrame();
  simulation.stage_rect = {};
  for (int tick = 0; tick < 5; ++tick) unit->update(tick_interval);
  // This only writes the taps down as operations; no ball is taken until tapBall is called with
  // the two numbers of each.
  unit->operations().autoTapBall();
  ASSERT_EQ(simulation.operation_list.size(), 3);  // the player's side writes them into the log
  for (const BattleOperation& operation : simulation.operation_list) {
    unit->operations().tapBall(operation.ext[0], operation.ext[1]);
  }
  EXPECT_FALSE(unit->energy_ball_manager->isSlotsFull());
  // A tapped ball does not fill its slot at once. The slots become available within this quarter
  // of a second, and the cast below uses them up again.
  wait(*unit, 0.25);
  EXPECT_TRUE(unit->energy_ball_manager->isSlotsAvailable());
  unit->castSkill(*unit->skill("Kael_all"), foe);
  EXPECT_FALSE(unit->energy_ball_manager->isSlotsFull());
}

}  // namespace
}  // namespace qv::battle
