#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "road/road.h"

namespace qv {

// A player to whom everything is open, and the way to each place of the game. A screen that is yet to be
// written joins by itself.
class EveryScreen : public Road {
 protected:
  // Somebody with heroes, items, a guild and mines, who has used much of what there is for a day.
  void enterRich();
  practice::Account& account() { return *server->accounts.find("newcomer"); }

  // Every screen, those to come included, and what lies deeper.
  std::set<std::string> places();
  // Opens it over an empty screen.
  void open(const std::string& name);
  void enter(const std::string& name);
  void close();

  Message start = downmsg("user");  // the player as he was

 private:
  // The ways to those screens that do not open by their name alone, and to what lies deeper in them.
  std::map<std::string, std::function<void()>> ways();
};

// Every text and every picture that can be seen, a line for each, without times that run on. What moves has
// no place.
std::vector<std::string> whatIsSeen();
// The lines that only one of them has.
std::string difference(const std::vector<std::string>& old, const std::vector<std::string>& anew);

}  // namespace qv
