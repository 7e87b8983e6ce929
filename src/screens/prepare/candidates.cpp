/*
 * Gathers the heroes the player can choose from and judges a single one when asked. The lists
 * leave out only heroes that the limit excludes, so dead or unavailable ones can still appear in
 * them, and checkCondition has to answer for those.
 */
#include "screens/prepare/candidates.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/account.h"

namespace qv::ui {

PickAnswer checkCondition(const Occasion& occasion, const Hero& hero) {
  const auto refuse = [](const std::string& text) { return PickAnswer{PickAnswer::Kind::refuse, text}; };
  const std::string sort = hero.mercenaryData ? hero.mercenaryData->sort : "";
  if (isDead(hero, occasion.terms.wounds) || sort == "bHired") {
    return refuse(T(LSTR("BATTLEPREPARE.THIS_HERO_HAS_BEEN_KILLED_CAN_NOT_PARTICIPATE")));
  }
  if (sort == "bLevel") return refuse(T(LSTR("BATTLEPREPARE.PLEASE_SELECT_BATTLE_HERO")));
  // Only the player's own heroes are put to the occasion's further check; a hired one who gets
  // this far skips it.
  return hero.mercenaryData ? PickAnswer{} : occasion.checkHero(hero);
}

std::array<std::vector<HeroPtr>, heroLists> heroListsOf(const Terms& terms) {
  const auto heroesOf = [](const readhero::HeroList& list) {
    std::vector<HeroPtr> heroes;
    for (const readhero::HeroEntry& entry : list) heroes.push_back(entry.hero);
    return heroes;
  };
  const readhero::HeroList all = readhero::getAllListWithLimit(player, terms.heroLimit);
  const readhero::HeroGroups rows = readhero::classifyByPos(all);
  std::vector<HeroPtr> hired;
  if (terms.hiring && terms.hiring->stays) hired.push_back(terms.hiring->stays);
  // The order matters: HeroGrid uses the value of HeroList as the index into this array.
  return {heroesOf(all), heroesOf(rows[0]), heroesOf(rows[1]), heroesOf(rows[2]), hired};
}

std::vector<HeroPtr> mercenaryList(const std::vector<HeroPtr>& offers, const Terms& terms) {
  std::vector<HeroPtr> heroes;
  for (const HeroPtr& hero : offers) {
    if (readhero::meetsLimit(*hero, terms.heroLimit)) heroes.push_back(hero);
  }
  // Reads mercenaryData without a test, so every offer must carry it.
  const auto free = [](const HeroPtr& hero) { return hero->mercenaryData->sort == "cHired"; };
  std::stable_sort(heroes.begin(), heroes.end(), [free](const HeroPtr& first, const HeroPtr& second) {
    // Free heroes come first, then higher levels. Free ones of level 30 and 50 and another of
    // level 40 end up as 50, 30, 40; equals keep the order of the offers.
    return free(first) != free(second) ? free(first) : first->level() > second->level();
  });
  return heroes;
}

bool hasMercenaryTab(const Terms& terms) {
  return terms.hiring && getGuildId(player) != 0;
}

}  // namespace qv::ui
