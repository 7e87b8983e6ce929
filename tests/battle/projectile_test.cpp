/*
 * Checks how missiles and chains move, whom they strike and when they end. An archer at x = 100
 * faces three enemies at 200, 240 and 280, all 50 to the side. Most tests take a missile from
 * fire(), give it a velocity and update it by hand; the engine itself does not tick, so the units
 * stay where they were put. Hits are read from lost health or from the missile's own count of
 * them.
 */
#include "battle/fixture.h"

namespace qv::battle {

class ProjectileTest : public BattleTest {
 protected:
  ProjectileTest() {
    enterArena({hero(2)}, {hero(1), hero(2), hero(3)});
    archer = engine.unit_list[0];
    near = engine.findMonster("Axe");
    middle = engine.findMonster("Mage");
    far = engine.findMonster("Bow");
    attack = archer->skill("Bow_atk");
    archer->position = {100, 0};
    int x = 200;
    for (Unit* unit : {near, middle, far}) {
      // The previous position is set as well, so that the units count as standing still.
      unit->position = unit->previous_position = {static_cast<double>(x), 50};
      x += 40;
    }
    attack->target = far;
  }

  // A missile in its first tick of flight, with nothing to stop it.
  Projectile& fire() {
    Projectile& missile = engine.ProjectileCreate(*attack);
    engine.addProjectile(&missile);
    missile.position = missile.previous_position = {100, 0};
    missile.height = 20;
    // A missile does not move in the tick of its birth. An earlier birth tick lets the first
    // update count.
    missile.birthtick = -1;
    return missile;
  }
  // Counts the units below full health, not the blows: one struck twice counts once, and damage
  // from an earlier missile still counts.
  int struck() {
    int count = 0;
    for (Unit* unit : {near, middle, far}) count += unit->hp < unit->attribs[Attribute::HP];
    return count;
  }

  Unit* archer;
  Unit* near;
  Unit* middle;
  Unit* far;
  Skill* attack;
};

TEST_F(ProjectileTest, FliesLevelUnlessItAimsAndWaitsForTheNextTick) {
  Projectile& aimed = engine.ProjectileCreate(*attack);
  EXPECT_GT(aimed.velocity.y, 0);
  Point start = aimed.position;
  aimed.update(tick_interval);
  // Born in this very tick, the missile has to wait for the next.
  EXPECT_EQ(aimed.position, start);
  attack->info->aimTarget = false;
  EXPECT_EQ(engine.ProjectileCreate(*attack).velocity, (Point{600, 0}));
  // With both at the same x, a level flight has no direction to take from the distance, so a
  // velocity of 1 to the right is expected instead of 0.
  archer->position.x = far->position.x;
  EXPECT_EQ(engine.ProjectileCreate(*attack).velocity, (Point{1, 0}));
}

TEST_F(ProjectileTest, StopsAtTheFirstItCrossesOrPiercesThemAll) {
  Projectile& missile = fire();
  // At 1600 a tick covers 200, from 100 to 300, so one update sweeps past all three enemies.
  missile.velocity = {1600, 0};
  missile.update(tick_interval);
  EXPECT_TRUE(missile.terminated);
  EXPECT_LT(near->hp, near->attribs[Attribute::HP]);
  EXPECT_EQ(struck(), 1);

  attack->info->tilePiercing = true;
  Projectile& lance = fire();
  lance.velocity = {1600, 0};
  lance.update(tick_interval);
  // The nearest was already hurt by the first missile; the lance adds the other two.
  EXPECT_EQ(struck(), 3);
  EXPECT_FALSE(lance.terminated);
}

TEST_F(ProjectileTest, OnlyAPiercingMissileHitsWhoStaysBesideIt) {
  // The plain missile has to go first, as the damage of the piercing one would remain and be
  // counted in the next round.
  for (bool piercing : {false, true}) {
    attack->info->tilePiercing = piercing;
    Projectile& missile = fire();
    missile.position = missile.previous_position = {near->position.x, 0};
    // It flies straight up along the enemy's own x and so never crosses it from one side to the
    // other.
    missile.velocity = {0, 100};
    missile.update(tick_interval);
    EXPECT_EQ(struck(), piercing ? 1 : 0);
  }
}

TEST_F(ProjectileTest, HitsNobodyButWhomItTracks) {
  Projectile& missile = fire();
  missile.enableTrack(*far);
  // The way to 300 leads past the two nearer enemies, who must stay unhurt.
  missile.velocity = {1600, 0};
  missile.update(tick_interval);
  EXPECT_EQ(struck(), 1);
  EXPECT_LT(far->hp, far->attribs[Attribute::HP]);
}

TEST_F(ProjectileTest, FliesOverUnitsUntilItSinks) {
  attack->info->tileOTTHeight = 15;
  attack->info->tileGravity = -100;
  Projectile& missile = fire();
  // Each update moves it by 50. It passes 200 and 250 while still too high, and the fourth update
  // covers 250 to 300, where the farthest stands at 280.
  missile.velocity = {400, 0};
  int updates = 0;
  while (struck() == 0 && updates < 20) {
    missile.update(tick_interval);
    ++updates;
  }
  EXPECT_LT(missile.height, 15);
  EXPECT_EQ(updates, 4);  // below 15 for the first time
  EXPECT_LT(far->hp + middle->hp, far->attribs[Attribute::HP] + middle->attribs[Attribute::HP]);
}

TEST_F(ProjectileTest, BouncesToTheLeastStruck) {
  Projectile& missile = fire();
  missile.enableTrack(*near);
  attack->target = near;
  missile.enableJump(3);
  for (int i = 0; i < 40 && !missile.terminated; ++i) missile.update(tick_interval);
  EXPECT_TRUE(missile.terminated);
  int hits = 0;
  // Blows are summed from the missile's own count, because struck() would miss a second blow on
  // the same unit.
  for (Unit* unit : {near, middle, far}) hits += missile.affect_times.of(*unit);
  EXPECT_EQ(hits, 3);
}

TEST_F(ProjectileTest, TurnsToTheLeastStruckAndThenToWhoStandsAPaceAway) {
  // This is a reach of 100, squared.
  attack->max_range_sq = 1e4;
  struct Case {
    double middleAt, farAt;  // from the last one struck
    int middleHits, farHits;
    const Unit* next;
  };
  // Fewer hits decide first. Among equals the distance closest to 80 wins: 40 and 90 are off by 40
  // and 10, so the far one is next; 75 and 90 are off by 5 and 10, so the middle one is. At 90 on
  // both sides the middle one wins the tie. A unit at exactly 80 is passed over, as the last two
  // cases show, and 200 is out of reach.
  for (const Case& c : {Case{40, 90, 0, 0, far}, Case{75, 90, 0, 0, middle}, Case{75, 90, 1, 0, far},
                        Case{75, 90, 2, 2, middle}, Case{90, -90, 0, 0, middle}, Case{80, 90, 0, 0, far},
                        Case{200, 80, 0, 0, nullptr}}) {
    middle->position = {near->position.x + c.middleAt, near->position.y};
    far->position = {near->position.x + c.farAt, near->position.y};
    HitCounts hits;
    for (int i = 0; i < c.middleHits; ++i) hits.add(*middle);
    for (int i = 0; i < c.farHits; ++i) hits.add(*far);
    EXPECT_EQ(findNextTaeget(*attack, near, hits), c.next) << c.middleAt << " " << c.farAt;
  }
}

TEST_F(ProjectileTest, EndsAtItsDistanceOrTheEdge) {
  attack->info->tileDistance = 100;
  // Moves the nearest enemy out of the missile's way.
  near->position.x = near->previous_position.x = 700;
  Projectile& missile = fire();
  missile.velocity = {100, 0};
  missile.update(tick_interval);
  EXPECT_FALSE(missile.terminated);
  missile.update(tick_interval);
  EXPECT_TRUE(missile.terminated);
}

TEST_F(ProjectileTest, AChainStrikesAtIntervalsOnceAnUpdate) {
  Skill& chainSkill = *engine.UnitCreate(hero(3), emCampPlayer).skill("Mage_ult");
  // Nobody may die of the chain, or it would have fewer units to leap between.
  for (Unit* unit : {near, middle, far}) unit->hp = unit->attribs[Attribute::HP] = 1e6;
  // A gap of 0.25 is two ticks, so three strikes take six updates. A gap of 0.05 is shorter than a
  // tick, but an update still strikes only once, which makes three.
  for (auto [gap, updates] : {std::pair(0.25, 6), {0.05, 3}}) {
    chainSkill.info->chainGap = gap;
    chainSkill.target = near;
    Chain& chain = *chainSkill.createChain();
    int count = 0;
    for (; !chain.terminated; ++count) chain.update(tick_interval);
    EXPECT_EQ(count, updates);
    int hits = 0;
    for (Unit* unit : {near, middle, far}) hits += chain.affect_times.of(*unit);
    EXPECT_EQ(hits, 3);
  }
}

}  // namespace qv::battle
