#pragma once

#include <array>
#include <vector>

#include "screens/prepare/occasion.h"

// Whom the player can choose from.
namespace qv::ui {

PickAnswer checkCondition(const Occasion& occasion, const Hero& hero);

// One list a tab.
std::array<std::vector<HeroPtr>, heroLists> heroListsOf(const Terms& terms);
// The offers that the terms admit, those that can be hired first.
std::vector<HeroPtr> mercenaryList(const std::vector<HeroPtr>& offers, const Terms& terms);
bool hasMercenaryTab(const Terms& terms);

}  // namespace qv::ui
