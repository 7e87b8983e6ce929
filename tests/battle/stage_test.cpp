// What single stages add to their waves, with the packaged tables.
#include "battle/duel.h"

namespace qv::battle {

class StageRuleTest : public DuelTest {
 protected:
  // Picks the mode from the stage number: 40021 lies above 40000 and runs as a GuildRaid, while
  // 21003 remains a Stage. Tests enter several times over, so they look their units up again after
  // each call.
  void enter(int stage, int wave) {
    BattleSetup setup;
    setup.mode = stage > 40000 ? BattleMode::GuildRaid : BattleMode::Stage;
    setup.stage_id = stage;
    setup.wave = wave;
    setup.heroes = {hero(2, 20)};
    simulation.enter(setup);
  }
};

TEST_F(StageRuleTest, TheFirstStagesHelpAndTheirBossesHurry) {
  enter(1, 2);
  EXPECT_EQ(simulation.findHero("DR")->mp, 150);
  enter(4, 2);
  EXPECT_EQ(simulation.findHero("DR")->mp, 0);
  enter(1, 3);
  EXPECT_FALSE(simulation.findBoss()->ai.will_cast_manual_skill);
  // At wave 3 the mana of the boss depends on the stage, 800 in 6 and 23 but 950 in 7. These
  // bosses may also cast by hand, which the boss of stage 1 may not.
  for (auto [stage, mana] : {std::pair(6, 800), std::pair(7, 950), std::pair(23, 800)}) {
    enter(stage, 3);
    EXPECT_EQ(simulation.findBoss()->mp, mana);
    EXPECT_TRUE(simulation.findBoss()->ai.will_cast_manual_skill);
  }
}

TEST_F(StageRuleTest, MonstersOfSomeTrialsBearBladesOrSpells) {
  for (auto [stage, immunity] : {std::pair(21003, Attribute::PIMU), std::pair(22004, Attribute::MIMU)}) {
    for (int wave = 1; wave <= 3; ++wave) {
      enter(stage, wave);
      for (const Unit* monster : simulation.alive(emCampEnemy)) EXPECT_GT(monster->attribs[immunity], 0);
      // The first unit is the hero, who must gain nothing from a rule meant for the other camp.
      EXPECT_EQ(simulation.unit_list[0]->attribs[immunity], 0);
    }
  }
}

TEST_F(StageRuleTest, RaidBossesStandLikeBuildings) {
  struct Place {
    int stage, boss;
    Point point;
  };
  for (const Place& place :
       {Place{40021, 135, {705, -70}}, Place{40049, 141, {631, -50}}, Place{40055, 142, {730, -40}}}) {
    enter(place.stage, 3);
    for (const Unit* monster : simulation.alive(emCampEnemy)) {
      EXPECT_TRUE(monster->has(ControlEffect::unheal));
      // Comparing two truths checks both directions: the boss must have the effect and its
      // companions must not.
      EXPECT_EQ(monster->has(ControlEffect::building), monster->tid == place.boss);
    }
    EXPECT_EQ(count(place.boss, emCampEnemy), 1);
    EXPECT_EQ(simulation.findBoss()->position, place.point);
  }
}

}  // namespace qv::battle
