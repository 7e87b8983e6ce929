#pragma once

#include <set>

#include "view/resources.h"

namespace qv::ui {

class HeroGrid;
class Lineup;

// Leads a new player through his first team: three heroes one after the other, and then on to the fight.
class PickGuide {
 public:
  // A list has been laid out. Whoever has a team from his last fight need not choose it again, and only one
  // with room for him is shown the new hero.
  void listShown(const HeroGrid& grid, const Lineup& team, const NodePtr& container, const NodePtr& go);
  // The finger leaves him when another list comes, or when the team is full.
  void leaveNewHero();
  // The finger goes from one to the next in the list of all heroes.
  bool needsAllHeroes() const { return picking; }
  // A tap on the place of the list, from 0.
  void clicked(const HeroGrid& grid, size_t place, int tid, const NodePtr& container, const NodePtr& go);

 private:
  bool picking = false;
  bool addHeroHint = false;
  std::set<size_t> picks;
};

}  // namespace qv::ui
