/*
 * Picks an action for a hero's figure from the AnimDuration table, plays it and lets a delayed
 * call lead back to idling. The choice and its length are returned even when there is no puppet to
 * play it. preActor carries the last choice into the next pick, and rest holds the pending return
 * to idle.
 */
#include "screens/heroes/herofigure.h"

#include <set>
#include <vector>

#include "core/datatable.h"
#include "core/random.h"
#include "tables/units.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

namespace {

// What a hero does not play for the fun of it.
const std::set<std::string, std::less<>> excluded = {"Death", "Idle",   "Damaged", "Cheer",
                                                     "Rage",  "Switch", "Temp"};

std::string puppetOf(int tid) {
  auto profile = unitProfile(tid);
  return profile ? profile->puppet : "";
}

}  // namespace

HeroFigure::HeroFigure(int tid) : puppet(readhero::getActor(tid)), cha(puppetOf(tid)) {}

HeroFigure::Played HeroFigure::change(const std::string& name) {
  std::vector<Played> candidates;
  auto table = getDataTable("AnimDuration");
  if (const DataLevel* actions = table->level(cha)) {
    for (const auto& [key, entry] : actions->entries) {
      if (!entry.row) continue;
      // A chance pick leaves out the excluded actions and the last one played. A named action may
      // be either of these.
      const bool fits =
          name.empty() ? !excluded.contains(key.text) && key.text != preActor : key.text == name;
      if (fits) candidates.push_back({key.text, (*entry.row)["Duration"].number()});
    }
  }
  if (candidates.empty()) return {};
  const Played chosen = candidates[generalRandom().between(0, static_cast<int>(candidates.size()) - 1)];
  preActor = chosen.action;
  if (puppet) play(chosen);
  return chosen;
}

void HeroFigure::play(const Played& chosen) {
  const bool walks = chosen.action == "Move";
  puppet->setAction(chosen.action);
  puppet->setLoop(walks);
  // The return to idling left from the action before would cut this one short.
  puppet->stopAction(rest);
  rest = nullptr;
  if (walks) return;
  // The puppet runs this action itself, so a shared pointer in it would keep the puppet alive.
  rest = engine::sequence({engine::delay(chosen.duration), engine::call([figure = std::weak_ptr(puppet)] {
                             const auto idler = figure.lock();
                             if (!idler) return;
                             idler->setAction("Idle");
                             idler->setLoop(true);
                           })});
  puppet->run(rest);
}

}  // namespace qv::ui
