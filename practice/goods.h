#pragma once

#include <initializer_list>
#include <optional>
#include <vector>

#include "practice/visit.h"

// What the server chooses for a player.
namespace practice {

// Items of use that a player of that level may find, up to a quality.
std::vector<int> findable(const Visit& visit, int quality,
                          std::initializer_list<qv::ItemCategory> categories);
// One of them by chance. Refuses the request when there is none.
int pick(Visit& visit, const std::vector<int>& ids);

// The kind of a hero's soul stones, and how many somebody gets who has him already.
int stoneOf(int hero);
ItemAmount stonesFor(int tid);
// Lets a hero join. Where he is already, soul stones come in his place, and are what is answered.
std::optional<ItemAmount> welcomeHero(Visit& visit, int tid);

}  // namespace practice
