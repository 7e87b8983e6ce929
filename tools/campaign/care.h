#pragma once

#include <optional>
#include <vector>

#include "player/player.h"
#include "tools/campaign/visitor.h"

// What makes heroes stronger, as players come by it: gear and the ranks that it leads to, skills, experience
// potions, stars and new heroes.
namespace campaign {

// The five who fight: the strongest that he has.
std::vector<qv::HeroPtr> bestTeam(const qv::Player& player);
int powerOf(const std::vector<qv::HeroPtr>& team);

// Takes one step with this hero, and tells whether there was one to take.
bool improve(Visitor& visitor, const qv::HeroPtr& hero);
// Calls heroes for whom there are enough soul stones.
void summonHeroes(Visitor& visitor);

// The won stage that is worth another fight: where gear drops that these heroes could wear, or else their
// soul stones. Otherwise the last one, for experience and gold; it does not help when nobody has a use for
// them before the next team level.
struct Search {
  int stage = 0;
  bool helps = true;
};
Search whereToSearch(const qv::Player& player, const std::vector<qv::HeroPtr>& team);
// It may be entered now, with the vitality that he has.
bool mayEnter(const qv::Player& player, int stage);

// Experience potions, as what they hold together.
int potionExperience(const qv::Player& player);

}  // namespace campaign
