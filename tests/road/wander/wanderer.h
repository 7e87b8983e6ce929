#pragma once

#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "engine/node.h"
#include "road/road.h"

namespace qv {

// A player who does whatever comes to his mind, and to whom everything happens that happens to people: a bad
// line, a crash, a second device, a day that ends. His dice are thrown from a seed, so that he can be sent on
// the same way again.
//
// He tells of each step. `fault` tells of what may not happen; the steps above it lead there.
class Wanderer : public Road {
 protected:
  explicit Wanderer(int seed);

  int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
  bool oneIn(int times) { return below(times) == 0; }
  template <typename Thing, size_t count>
  const Thing& anyOf(const Thing (&things)[count]) {
    return things[below(static_cast<int>(count))];
  }
  engine::Point somewhere() { return {double(below(800)), double(below(480))}; }

  void tell(const std::string& what);
  void fault(const std::string& what);
  // Such as "guild+chat" for a window over a screen.
  static std::string place();
  static std::vector<std::string> windows();
  // Of whoever plays now; none before his first login.
  practice::Account* account();
  // Seconds that he has played, without those that were skipped.
  double played() const { return device.now - begin - skipped; }
  void skip(double seconds);

  // past.cpp: who he is when his way begins.
  void setOut();

  // hand.cpp: what he does on the screen.
  void useHand();
  void useKeys();
  void press(engine::Point point);
  // False when there is none to see.
  bool press(const std::string& name);
  // The topmost of these that can be tapped, the first ones before the others; false without one.
  bool pressOpen(std::initializer_list<const char*> names);

  // mishaps.cpp: what happens to him.
  void meetMishap();
  void meetMishapWhileAsking();

  // watch.cpp: what may not happen.
  void watch();
  void watchBattle();
  void comparePlayers();
  // Closes whatever is open until the bare hub is there.
  bool goHome();
  void visitHub();

  const bool hasBadLine;
  std::map<std::string, int> faults;

 private:
  void beginAnew();
  void beginFarOn();
  void raise(Player& who);
  void joinOthers();
  void learn();

  struct Target {
    engine::NodePtr node;
    engine::Point middle;
  };
  static std::vector<Target> targets();
  std::optional<Target> choose();
  static std::string nameAt(engine::Point point);
  void useTwoFingers(engine::Point one, engine::Point other);

  void spoilLine();
  void reshapeWindow();
  void skipToMidnight();
  void leaveForAWhile();
  void signInElsewhere();
  void restartServer();
  void killGame(double secondsAway);
  void listen();

  std::mt19937 dice;
  std::map<std::string, int> tapped;
  double begin = 0, skipped = 0;
  int kills = 0;
  int stepsWaiting = 0;
  size_t nodesOfHub = 0;
};

}  // namespace qv
