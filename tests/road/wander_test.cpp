// A player who taps whatever he finds. What may not happen: an error in any handler, a client that holds
// another player than the server, a screen without a way out. `tools/wander` sends out many.

#include <array>
#include <cstdlib>
#include <iostream>
#include <map>
#include <random>

#include "engine/director.h"
#include "player/stages.h"
#include "road.h"
#include "view/app.h"

namespace qv {
namespace {

int setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

class Wander : public Road {
 protected:
  Wander() : seed(setting("SEED", 1)), hasBadLine(seed % 2 == 0), dice(static_cast<unsigned>(seed)) {}

  int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
  engine::Point somewhere() { return {static_cast<double>(below(800)), static_cast<double>(below(480))}; }

  // Far enough that most of the game is open.
  void raise() {
    Player& player = theirs();
    Message record = player.record();
    record["_level"] = 20 + below(60);
    record["_money"] = 5000000;
    record["_rmb"] = 20000;
    record["_vitality"]["_current"] = 400;
    if (below(2)) record["_recharge_sum"] = 3000;
    for (int hero = 1; hero <= 54; ++hero) {
      if (below(2) && !player.getHero(hero)) player.addHero(hero);
    }
    for (Message hero : record["_heroes"].records()) {
      hero["_level"] = 1 + below(40);
      hero["_stars"] = 1 + below(5);
      hero["_rank"] = 1 + below(8);
    }
    for (int item = 0; item < 150; ++item) player.addEquip(101 + below(340), 1 + below(30));
    for (int stage = 1 + below(120); stage > 0; --stage) setStageStars(player, stage, 3);
  }

  // One knows nothing yet, one has been led to his first fight, one is no longer led.
  void learn() {
    constexpr int lessons = 96, openingBattle = 83;
    const int known = std::array{0, 16, lessons}[static_cast<size_t>(below(3))];
    std::vector<std::int64_t> done(lessons);
    std::fill_n(done.begin(), known, 10);
    done[openingBattle - 1] = 1;
    theirs().record()["_tutorial"] = done;
    guided = true;
  }

  void act() {
    const int kind = below(12);
    if (kind < 7) return tapSomething();
    if (kind < 10) return tap(somewhere());
    if (kind == 10) return drag(somewhere(), somewhere(), 0.05 * below(8));
    if (below(4) == 0) engine::director().backKey();
    if (below(4) == 0) type("a<b|c>" + std::to_string(below(10)));
  }

  // Of three named nodes that can be seen, the one tapped least so far.
  void tapSomething() {
    std::vector<std::string> names;
    if (auto scene = engine::director().runningScene()) collect(*scene, names);
    if (names.empty()) return;
    std::string chosen = names[static_cast<size_t>(below(static_cast<int>(names.size())))];
    for (int draw = 0; draw < 2; ++draw) {
      const std::string& other = names[static_cast<size_t>(below(static_cast<int>(names.size())))];
      if (tapped[other] < tapped[chosen]) chosen = other;
    }
    ++tapped[chosen];
    if (auto area = find(chosen)) {
      tap(engine::Point{area->x + area->width / 2, area->y + area->height / 2});
    }
  }

  static void collect(const engine::Node& node, std::vector<std::string>& names) {
    if (!node.visible()) return;
    if (!node.name().empty()) names.push_back(node.name());
    for (const auto& child : node.children()) collect(*child, names);
  }

  void disturb() {
    practice::Mischief& mischief = server->mischief;
    switch (below(9)) {
      case 0:
        mischief.delay = below(8);
        break;
      case 1:
        mischief.lose = 1 + below(2);
        break;
      case 2:
        mischief.drop = 1 + below(2);
        break;
      case 3:
        mischief.cut = 1;
        break;
      case 4:
        mischief.refusal = "operation_not_permit";
        break;
      case 5:
        mischief.errorCode = 3 + below(6);
        break;
      case 6:
        return leaveForAWhile();
      case 7:
        return sleep(3600 * below(12));
      default:
        mischief = {};
    }
  }

  // Hours without a tap, the turn of the game day perhaps among them.
  void sleep(double seconds) {
    device.now += seconds;
    end += seconds;
  }

  // Another program is in front for a while.
  void leaveForAWhile() {
    applicationDidEnterBackground();
    for (int second = below(100); second > 0; --second) {
      device.now += 1;
      server->poll();
      applicationInBackground();
    }
    applicationWillEnterForeground();
  }

  void fault(const std::string& what) {
    if (++faults[what] == 1) look("fault");
  }

  void collectFailures() {
    for (const std::string& failure : failures) {
      fault("failure on " + currentScreen() + ": " + failure.substr(0, 160));
    }
    failures.clear();
  }

  // Who closes what lies on top, again and again, comes back to the hub.
  void leave() {
    server->mischief = {};
    const std::string screen = currentScreen();
    for (int step = 0; step < 60 && currentScreen() == screen; ++step) {
      engine::director().backKey();
      play(2);
      if (screen == "battle") tap(engine::Point{255, 265});  // gives up in the pause menu
      if (screen == "serverlogin" && find("entergame")) tap("entergame");
      // A lost line and an alert want their one button, and some lessons have to be followed to their end.
      // Now and then is enough: what a finger shows may lie beneath a window that has yet to be closed.
      for (const char* button : {"ok_button", "tryAgain", "pointer"}) {
        if (button == std::string("pointer") && step % 4 != 0) continue;
        if (currentScreen() == screen && find(button)) tap(std::string(button));
      }
    }
    if (currentScreen() == screen) {
      fault("no way out of " + screen);
      enterHub();
    }
  }

  // Once every answer is there.
  void compare() {
    server->mischief = {};
    play(hasBadLine ? 40 : 4);
    const std::string found = differencesFromServer();
    if (found.empty()) return;
    std::cout << found;
    fault("another player than the server's on " + currentScreen());
  }

  const int seed;
  const bool hasBadLine;  // and a server in a bad mood
  std::mt19937 dice;
  double end = 0;
  std::map<std::string, int> faults, tapped;
};

TEST_F(Wander, FindsNothingBroken) {
  enterHub();
  raise();
  learn();
  enterHub();
  end = device.now + 60 * setting("MINUTES", 5);
  std::string screen;
  double since = 0;
  while (device.now < end) {
    if (currentScreen() != screen) {
      screen = currentScreen();
      since = device.now;
      std::cout << "on " << screen << "\n";
    }
    if (device.now - since > 480 && screen != "main") leave();
    act();
    if (hasBadLine && below(25) == 0) disturb();
    play(0.05 * below(25));
    collectFailures();
    if (below(40) == 0 && currentScreen() != "serverlogin") compare();
  }
  for (const auto& [fault, count] : faults) std::cout << "FAULT " << count << "x " << fault << "\n";
  EXPECT_TRUE(faults.empty());
}

}  // namespace
}  // namespace qv
