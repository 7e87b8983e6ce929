/*
 * Holds what occasions share unless they override it: the icon options, the cleaning of the first
 * team, the refusal of an empty team, and the way onto the screen.
 */
#include "screens/prepare/occasion.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "screens/prepare/battleprepare.h"

namespace qv::ui {

// Heroes who are busy elsewhere fight all the same.
readhero::HeroIconOptions Occasion::iconOptions() const {
  return {.hmMode = terms.wounds, .state = "idle"};
}

std::vector<HeroPtr> Occasion::firstTeam() const {
  std::vector<HeroPtr> team = lastTeam();
  // Cut before the fallen are taken out, so nobody moves up from behind: of seven heroes with two
  // fallen among the first five, three remain.
  if (team.size() > Lineup::most) team.resize(Lineup::most);
  // The null check must come first, as lastTeam leaves null for heroes who are gone.
  std::erase_if(team, [this](const HeroPtr& hero) { return !hero || isDead(*hero, terms.wounds); });
  return team;
}

std::optional<StartRefusal> Occasion::checkStart(const Lineup& lineup) const {
  if (!lineup.empty()) return std::nullopt;
  return StartRefusal{T(LSTR("BATTLEPREPARE.PLEASE_SELECT_BATTLE_HERO"))};
}

void prepareFor(std::shared_ptr<const Occasion> occasion) {
  pushScene(std::make_shared<BattlePrepare>(std::move(occasion)));
}

}  // namespace qv::ui
