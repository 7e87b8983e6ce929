#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "road/everyscreen/everyscreen.h"

namespace qv {

// Seconds between the clicks of people who click on.
inline constexpr double paces[] = {0.15, 0.3, 0.45, 0.6, 0.8, 0.95};

struct Spot {
  std::string name;
  engine::Point point;
  engine::Rect area = {};
};

// Somebody who clicks on and on, wherever that leads him.
//
//     enterWithPurse(6);                // a player who has everything, and that VIP level
//     for (const std::string& screen : places()) walk(screen);
//     EXPECT_EQ(losses, std::vector<std::string>());
//
// He goes to whatever answers a click on the screen, in what opens from there, and in what opens from that.
class ClickWalk : public EveryScreen {
 protected:
  void enterWithPurse(int vipLevel);
  void walk(const std::string& screen);
  void click(engine::Point point);
  // From a click, which takes a frame, to the next at that pace.
  void pause(double pace);
  // Whatever has happened has not.
  void comeBack();

  // A line for each place where more clicks cost more than one.
  std::vector<std::string> losses;
  bool triesEachPace = false;  // at each place, not one of them
  int tried = 0, skipped = 0;

 private:
  // Gold, items and whatever else somebody can spend, by name.
  using Purse = std::map<std::string, std::int64_t>;
  // The clicks that lead somewhere from a screen.
  struct Way {
    std::string screen;
    std::vector<Spot> steps;
  };
  // What was spent after each click. Nothing at all for a place where a click does nothing.
  using Cost = std::vector<Purse>;

  std::vector<Spot> clickOnAll(const Way& way, const std::vector<Spot>& spots);
  void compare(const Way& way, const Spot& spot, double pace);
  Cost clickOn(const Spot& spot, int clicks, double pace);
  void reach(const Way& way);
  void signInAnew();
  void pass(double seconds);
  void settle();
  Purse purse();

  std::string before;  // the account
  double begin = 0;
  bool isChanged = false;       // since then
  bool isHeard = false;         // by the server, since the last click
  int fights = 0, sweeps = 0;   // that have begun
  std::set<std::string> known;  // places, by what can be seen there
};

}  // namespace qv
