#pragma once

#include <string>

#include "player/player.h"

// What the buildings of the hub ask of the player.
namespace qv::ui {

// The area that must be open before the building lets anybody in; nullptr when it always does.
const char* areaOf(const std::string& building);

// The two special merchants come and go. From a VIP level on a player may call them for good.
enum class SpecialShopState { into, summon, hidden };
SpecialShopState specialShopState(const Player& who, const std::string& building);
int shopIdOf(const std::string& building);
int summonPrice(const std::string& building);

// The star merchant leaves when everything is sold.
bool isStarshopOpen(const Player& who);

// A chest of the tavern can be opened for free now.
bool checkTavernTag(const Player& who);

}  // namespace qv::ui
