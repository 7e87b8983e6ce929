#pragma once

#include <array>
#include <optional>
#include <set>
#include <vector>

#include "core/lifetime.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// The places of the team at the foot of the preparation. Heroes fly in from the list, make room for each
// other, and fade back when they leave. The first place is the one at the right, where the fight begins.
class TeamBar {
 public:
  explicit TeamBar(const NodePtr& parent);

  // At once, without any show.
  void put(const readhero::HeroIconPtr& icon);
  // From a point of the parent's space into the place, from 0.
  void flyIn(const readhero::HeroIconPtr& icon, size_t place, Point from);
  // Back towards a point.
  void flyOut(size_t place, Point to);
  // He left a moment ago and can still be seen.
  bool isLeaving(int tid) const { return leaving.contains(tid); }
  void flashAll();

  // The place under a finger; nothing while the heroes move.
  std::optional<size_t> placeAt(Point screen) const;
  const readhero::HeroIconPtr& icon(size_t place) const { return icons[place]; }

 private:
  void closeRanks(size_t from);
  void flash(size_t place);

  NodePtr parent;
  std::array<NodePtr, 5> halos;
  std::vector<readhero::HeroIconPtr> icons;
  std::set<int> leaving;
  Lifetime lifetime;
};

}  // namespace qv::ui
