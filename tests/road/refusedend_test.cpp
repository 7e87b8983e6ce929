/*
 * Leads strong heroes into a fight of the crusade or the mines, has the server refuse its end, and
 * then looks for wounds on the heroes that the client holds. The heroes are raised on the server
 * first, so the client has to sign in again before it can use them. A test then walks to the
 * preparation, and either fightInVain() plays the fight to its end or the pause menu breaks it
 * off. The refusal must be set after the fight has begun and before its end is sent.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "player/excavation.h"
#include "player/stages.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/mines/minerequests.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

// What heroes lose in the crusade and in the mines stays lost, unless the server refuses the end of their
// fight.
class RefusedEnd : public Road {
 protected:
  // Signs in twice: theirs() has no account to change before the first time, and the client
  // fetches the changed record with the second.
  void enterWithStrongHeroes() {
    enterHub();
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    theirs().record()["_vitality"]["_current"] = 100;
    for (int hero : heroes) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      Message& data = theirs().getHero(hero)->data;
      data["_level"] = 80;
      data["_rank"] = 9;
      data["_stars"] = 5;
    }
    enterHub();
  }

  void prepareCrusade() {
    enterWithStrongHeroes();
    tap("volcano");
    arrive("crusade");
    tap("battle1");
    waitAndTap("start");
  }

  // From the preparation into the fight.
  void march() {
    arrive("battlePrepare");
    for (int hero : heroes) tap("hero" + std::to_string(hero));
    play(0.5);
    tap("go");
    arrive("battle");
  }

  // From the preparation back to where the fight began.
  void fightInVain(const std::string& home) {
    // A failed ASSERT leaves just this function, and the test that called it goes on to its
    // checks.
    march();
    // Three seconds keep the refusal away from whatever is sent as the fight begins.
    play(3);
    ASSERT_TRUE(until(
        [this] {
          const auto battle = std::dynamic_pointer_cast<ui::BattleScene>(getCurrentScene());
          if (!battle || battle->simulation().stage_ended) return true;
          // Set again before each frame, so that it still stands when the stage ends, even if
          // another request has used it up.
          server->mischief.refusal = "excav_battle_check_fail";
          return false;
        },
        150));
    ASSERT_TRUE(until([] { return currentScreen() != "battle" || find("dialog_ok"); }, 30));
    if (find("dialog_ok")) tap("dialog_ok");
    play(8);
    for (int i = 0; i < 4 && currentScreen() != home; ++i) {
      engine::director().backKey();
      play(1);
    }
    ASSERT_EQ(currentScreen(), home);
    play(2);
  }

  static constexpr int heroes[] = {1, 2, 3, 4, 5};
};

TEST_F(RefusedEnd, WoundsNobodyInTheCrusade) {
  prepareCrusade();
  fightInVain("crusade");
  for (const HeroPtr& hero : player.ownHeroes()) {
    // Heroes without data of the crusade count as unhurt, and so does an absent hp_perc, which
    // reads as the full 10000.
    if (!hero->crusadeData) continue;
    EXPECT_EQ(hero->crusadeData->hp_perc.value_or(10000), 10000) << hero->tid();
  }
}

TEST_F(RefusedEnd, WoundsNobodyWhoLeavesAFightOfTheCrusade) {
  prepareCrusade();
  march();
  play(2);
  engine::director().backKey();
  play(1);
  server->mischief.refusal = "excav_battle_check_fail";
  EXPECT_TRUE(shows(T(LSTR("BATTLE_SCENE.SOUND__ON"))));
  tap(engine::Point{255, 265});  // leaves in the pause menu
  play(2);
  if (find("dialog_ok")) tap("dialog_ok");
  arrive("crusade");
  play(2);
  // Leaving has to use the refusal up; were it still set, the test would have proved nothing.
  ASSERT_TRUE(server->mischief.refusal.empty()) << "the fight was over before";
  for (const HeroPtr& hero : player.ownHeroes()) EXPECT_FALSE(hero->crusadeData) << hero->tid();
}

TEST_F(RefusedEnd, WoundsNobodyInTheMines) {
  enterWithStrongHeroes();
  bool searched = false;
  ui::searchTreasure({}, [&](const ui::SearchResult&) { searched = true; });
  // The answer comes some frames later, and the mine is read from the client's data after it.
  ASSERT_TRUE(until([&] { return searched; }));
  ui::openScreen("excavatemap");
  play(0.5);
  const Message& mine = excavation::getData(player).back();
  ui::openScreen("excavateteam",
                 Value::record({{"excavateId", mine["_id"].integer()},
                                {"teamId", mine["_team"].records().front()["_team_id"].integer()},
                                {"skipWindow", false}}));
  play(0.5);
  tap("go_battle_button");
  fightInVain("excavatemap");
  for (const HeroPtr& hero : player.ownHeroes()) {
    if (!hero->excavateData) continue;
    EXPECT_EQ(hero->excavateData->hp_perc.value_or(10000), 10000) << hero->tid();
  }
}

}  // namespace
}  // namespace qv
