// What may not happen to anybody, whatever he does: an error in any handler, a client that holds another
// player than the server, a screen without a way out, a wait without an end. `tools/wander` sends out many.
#include <cstdlib>
#include <iostream>

#include "engine/director.h"
#include "net/request.h"
#include "road/wander/wanderer.h"
#include "tables/units.h"

namespace qv {
namespace {

// Text that is no number counts as 0.
int setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

class Wander : public Wanderer {
 protected:
  Wander() : Wanderer(setting("SEED", 1)) {}

  void act() {
    const std::string screen = currentScreen();
    if (screen == "serverlogin" && oneIn(2) && find("entergame")) {
      tap("entergame");
      return play(3);
    }
    if (std::exchange(lastScreen, screen) != screen) {
      std::cout << "on " << screen << "\n";
      if (screen == "battle" && below(3)) return watchBattle();
    }
    const std::string here = place();
    // Counts the steps since the last change of place, 0 on arrival. Windows belong to the place,
    // so opening one starts the count anew.
    stays = std::exchange(lastPlace, here) == here ? stays + 1 : 0;
    const bool isBareHub = here == "main";
    constexpr int longEnough = 25;
    // Once stays has passed 25, about half of the steps go back; the bare hub is exempt, as there
    // is nothing to leave. One step in forty goes back anywhere.
    if ((stays > longEnough && !isBareHub && oneIn(2)) || oneIn(40)) {
      tell("presses the back key");
      return engine::director().backKey();
    }
    if (isBareHub && oneIn(3)) return goSomewhere();
    if (oneIn(6) && goDeeper()) return;
    if (screen == "battlePrepare" && oneIn(2)) return goIntoFight();
    oneIn(40) ? useKeys() : useHand();
  }

  void goSomewhere() {
    if (oneIn(2)) {
      const bool left = oneIn(2);
      drag({left ? 650. : 100., 60}, {left ? 100. : 650., 60});
      play(0.5);
    }
    press(anyOf({"handbook", "volcano", "pvp", "excavate", "guild", "exercise", "act", "stage", "tavern",
                 "estren", "mailbox", "ranklist", "shop"}));
  }

  // What leads to fights, rather than anything else.
  bool goDeeper() {
    // Draws one name only, so it may well find nothing, and act then goes on to the hand.
    return press(anyOf({"go_battle_button", "start", "go", "fight", "next", "battle1", "battle2", "raid",
                        "raid_enter", "enter", "attack", "defense_point_1", "change_team_button", "select"}));
  }

  void goIntoFight() {
    tell("picks a team");
    constexpr int most = 5;
    const std::vector<int> heroes = heroIds();
    const int count = static_cast<int>(heroes.size()), first = below(count);
    // Goes once round the ring of ids from a random start: with 10 ids and first 8 the indices are
    // 8, 9, 0, 1 and so on. Only a hero that could be tapped counts as picked.
    for (int next = 0, picks = 0; next < count && picks < most; ++next) {
      const std::string hero = "hero" + std::to_string(heroes[(first + next) % count]);
      if (pressOpen({hero.c_str()})) ++picks;
    }
    play(0.5);
    press("go");
    play(0.5);
    if (currentScreen() == "battlePrepare") pressOpen({"right_button", "dialog_right"});
  }

  // Somebody in a hurry does not wait for the answer.
  void hurry() {
    play(0.1 * below(6));
    oneIn(2) ? engine::director().backKey() : useHand();
  }

  std::string lastScreen, lastPlace;
  int stays = 0;
};

TEST_F(Wander, FindsNothingBroken) {
  setOut();
  constexpr double betweenVisits = 600;
  const double end = 60 * setting("MINUTES", 5);
  // In played seconds. With the default of 5 minutes the loop ends near 300, so the visit after it
  // is usually the only one.
  double nextVisit = betweenVisits;
  while (played() < end) {
    act();
    // goHome, watchBattle and comparePlayers clear the delay; on a bad line it comes back here as
    // 0.2 to 0.9, which keeps requests open long enough for hurry.
    if (hasBadLine && server->mischief.delay == 0) server->mischief.delay = 0.2 + 0.1 * below(8);
    if (openRequests() > 0 && hasBadLine && oneIn(2)) hurry();
    if (openRequests() > 0 && oneIn(15)) meetMishapWhileAsking();
    play(0.05 * below(oneIn(4) ? 60 : 12));
    watch();
    if (oneIn(40)) meetMishap();
    if (oneIn(60)) comparePlayers();
    if (played() < nextVisit) continue;
    nextVisit += betweenVisits;
    visitHub();
  }
  visitHub();
  comparePlayers();
  // Picks up failures from the last visit and comparison before the faults are printed.
  watch();
  for (const auto& [fault, count] : faults) std::cout << "FAULT " << count << "x " << fault << "\n";
  EXPECT_TRUE(faults.empty());
}

}  // namespace
}  // namespace qv
