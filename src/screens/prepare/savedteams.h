#pragma once

#include <string>
#include <vector>

#include "screens/prepare/lineup.h"

// The team of the last fight of a kind, as the device keeps it; `getTeamData` names the kinds.
namespace qv::ui {

// Whom this fight does not admit is forgotten.
std::vector<HeroPtr> storedTeam(const std::string& kind, const readhero::HeroLimit& limit);
// Hired heroes are not stored.
void storeTeam(const std::string& kind, const Lineup& lineup);

// Nothing at the places of heroes who are gone.
std::vector<HeroPtr> heroesOf(const std::vector<int>& tids);

}  // namespace qv::ui
