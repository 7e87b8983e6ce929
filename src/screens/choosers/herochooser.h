#pragma once

#include <cstdint>
#include <map>

#include "screens/choosers/selectwindow.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// A hero to choose from; when heroes are offered for a time, with how long.
struct OfferedHero {
  int id = 0;
  std::int64_t endPoint = 0;  // server time
  int splitTimes = 0;         // above 0 the hero is gone from the offer
};

struct HeroChoice {
  std::optional<std::vector<OfferedHero>> heroList = std::nullopt;  // by default all heroes of the player
  std::vector<int> noShowList = {};
  bool withState = false;  // heroes that are busy are marked and cannot be chosen
  // For splitting: a line below each hero tells how long it can be split, and this says whether it can.
  std::function<bool(int hero)> canSplit = {};
  std::function<void(int hero)> callback = {};
  std::string explain = "";
};

// The heroes that the window lists.
std::vector<OfferedHero> heroesToChoose(const HeroChoice& choice, const Player& player);
// In whole days when there is one left, else in hours: "2d", "20h".
std::string splitTimeLeft(std::int64_t endPoint, std::int64_t now);

class HeroChooser : public SelectWindow {
 public:
  explicit HeroChooser(const HeroChoice& choice);

 private:
  void createHero(int place);
  void addSplitTime(const OfferedHero& hero, Point position);
  int heroAt(Point point) const;
  void choose(int hero);

  const HeroChoice choice;
  const std::vector<OfferedHero> heroes;
  std::map<int, readhero::HeroIconPtr> icons;
  std::map<int, double> scales;  // at rest
};

}  // namespace qv::ui
