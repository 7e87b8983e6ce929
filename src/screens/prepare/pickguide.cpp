/*
 * Moves the tutorial finger over the hero list by the taps it is told of. listShown starts the
 * lesson, and clicked keeps the set of picked places and passes on to the start button when enough
 * are picked. A separate hint for one particular hero runs beside it.
 */
#include "screens/prepare/pickguide.h"

#include <algorithm>

#include "screens/prepare/herogrid.h"
#include "ui/guide.h"

namespace qv::ui {

namespace {
constexpr size_t firstTeam = 3;
constexpr int hintedHero = 4;
}  // namespace

void PickGuide::listShown(const HeroGrid& grid, const Lineup& team, const NodePtr& container,
                          const NodePtr& go) {
  const std::vector<HeroPtr>& heroes = grid.heroes(grid.shown());
  if (heroes.empty()) return;
  if (!picking && !team.empty() && canTeach("selectHero")) {
    endTeach("selectHero");
    teach("gotoBattle", {.node = go, .container = container});
  }
  if (!picking && teach("selectHero", {.node = grid.iconOf(heroes.front()), .container = container})) {
    picking = true;
    picks.clear();
  }
  for (const HeroPtr& hero : heroes) {
    if (hero->tid() != hintedHero || hero->mercenaryData) continue;
    // Only a hero who could join now is pointed at, so a full team or one that has him already
    // gets no hint.
    if (team.check(hero) != Lineup::Refusal::none) continue;
    addHeroHint = true;
    teach("addHeroToTeam", {.node = grid.iconOf(hero), .container = container});
  }
}

void PickGuide::leaveNewHero() {
  breakTeach("addHeroToTeam");
}

void PickGuide::clicked(const HeroGrid& grid, size_t place, int tid, const NodePtr& container,
                        const NodePtr& go) {
  if (addHeroHint && tid == hintedHero) {
    endTeach("addHeroToTeam");
    addHeroHint = false;
  }
  if (!picking) return;
  // A second tap on a place takes the pick back; it is then neither reported nor followed by a new
  // hint.
  const bool cancelled = picks.erase(place) > 0;
  if (!cancelled) {
    picks.insert(place);
    reportTeach("selectHero");
  }
  // Whoever owns fewer than three heroes is done earlier: with two heroes, two picks are enough.
  const size_t needed = std::min(firstTeam, grid.heroes(HeroList::all).size());
  if (picks.size() == needed) {
    endTeach("selectHero");
    teach("gotoBattle", {.node = go, .container = container});
    picking = false;
    return;
  }
  if (cancelled) return;
  // The lowest place that is not picked: with 0 and 2 taken, the finger goes to 1.
  size_t next = 0;
  while (picks.contains(next)) ++next;
  teach("selectHero",
        {.node = grid.iconOf(grid.heroes(HeroList::all)[next]), .container = container, .force = true});
}

}  // namespace qv::ui
