// One script of each kind: a changed missile, summoned images, a death that is none.

#include "battle/fixture.h"
#include "battle/heroes/script.h"

namespace qv::battle {

class ScriptsTest : public BattleTest {
 protected:
  // Begins a new battle, so unit and foe of an earlier call must not be used afterwards. The foe's
  // million of health lets it outlive the blows.
  void face(int own, double x) {
    enterArena({hero(own)}, {hero(1)});
    unit = engine.unit_list[0];
    foe = engine.unit_list[1];
    foe->hp = foe->attribs[Attribute::HP] = 1e6;
    unit->position = {300, 0};
    foe->position = {x, 0};
  }
  int images() const {
    int count = 0;
    for (const Unit* other : engine.alive(emCampPlayer)) count += other->tid == 147;
    return count;
  }
  Unit* unit = nullptr;
  Unit* foe = nullptr;
};

TEST_F(ScriptsTest, AreFoundByTheEndOfTheirPath) {
  EXPECT_NE(heroes::findScript("battle/heroes/SNK"), nullptr);
  EXPECT_EQ(heroes::findScript("battle/heroes/Nobody"), nullptr);
  EXPECT_EQ(heroes::findScript(""), nullptr);
}

TEST_F(ScriptsTest, SnipersShellComesDownOnItsTargetFromAnywhere) {
  // The distances run from 10 to 340. The shell must end at the target's x in each case, so its
  // flight has to be fitted to the distance.
  for (double x : {310.0, 345.0, 420.0, 500.0, 640.0}) {
    face(10, x);
    Skill* shot = unit->skill("Sniper_atk3");
    shot->info->tileOTTHeight = 0.1;  // it flies over everybody
    shot->target = foe;
    Projectile* missile = shot->createProjectile();
    missile->birthtick = -1;
    while (!missile->terminated) missile->update(tick_interval);
    EXPECT_NEAR(missile->position.x, x, 1e-9);
    EXPECT_LT(foe->hp, 1e6) << x;
  }
  unit->skill("Sniper_ult")->start(foe);
  EXPECT_NE(foe->buff(14), nullptr);
}

TEST_F(ScriptsTest, TheLancerLungesAtTheFarAndSweepsTheNear) {
  // The unit stands at 300: a distance of 136 leads to the lunge in phase 1, and 135 to the sweep
  // in phase 2.
  for (auto [x, phase] : {std::pair(436.0, 1), {435.0, 2}}) {
    face(54, x);
    Skill* attack = unit->skill("Lancer_atk");
    const double own = attack->info->shapeArg1;
    unit->castSkill(*attack, foe);
    EXPECT_EQ(attack->current_phase_idx, phase);
    EXPECT_EQ(attack->info->shapeArg1, phase == 1 ? 231 : 140);
    attack->onPhaseFinished();
    // The shape is changed for this cast only; left in place, it would carry over to the next one.
    EXPECT_EQ(attack->info->shapeArg1, own);
    EXPECT_EQ(unit->current_skill, nullptr);
  }
}

TEST_F(ScriptsTest, TheLancersImagesLastTwelveSecondsAndDieWithIt) {
  face(54, 500);
  Skill* second = unit->skill("Lancer_atk2");
  second->target = foe;
  second->takeEffectAt(foe->position);
  ASSERT_EQ(images(), 2);
  // The images follow the two fighters in the list. They appear 40 behind the foe and 30 to either
  // side, while the lancer itself falls back by 40.
  EXPECT_EQ(engine.unit_list[2]->position, (Point{540, 30}));
  EXPECT_EQ(engine.unit_list[3]->position, (Point{540, -30}));
  EXPECT_DOUBLE_EQ(unit->position.x, 260);
  Unit* image = engine.unit_list[2];
  // 95 ticks are 11.875 s; the next one completes the twelve.
  for (int i = 0; i < 95; ++i) image->update(tick_interval);
  EXPECT_TRUE(image->isAlive());
  image->update(tick_interval);
  EXPECT_FALSE(image->isAlive());
  // Only the first image was updated and has expired, so this death has to take the second with
  // it.
  unit->die();
  EXPECT_EQ(images(), 0);
}

TEST_F(ScriptsTest, SnkFallsOnceAndRises) {
  face(19, 700);
  unit->die(foe);
  EXPECT_TRUE(unit->isAlive());
  EXPECT_EQ(unit->custom_data, 1);
  EXPECT_EQ(foe->mp, 0);  // nobody gets a kill
  // It lies at 1 health for 19 ticks and rises with the twentieth, after 2.5 s. The rebirth is
  // then spent, so the next death is final.
  for (int i = 0; i < 19; ++i) unit->update(tick_interval);
  EXPECT_EQ(unit->hp, 1);
  unit->update(tick_interval);
  EXPECT_EQ(unit->hp, 120);
  EXPECT_EQ(unit->state, emUnitState_Birth);
  unit->die(foe);
  EXPECT_FALSE(unit->isAlive());
}

TEST_F(ScriptsTest, SnkDiesUnderUnheal) {
  face(19, 700);
  // The buff forbids the rebirth, so the very first death is real.
  unit->addBuff(*engine.tables->buff("unheal"), *foe);
  unit->die(foe);
  EXPECT_FALSE(unit->isAlive());
}

}  // namespace qv::battle
