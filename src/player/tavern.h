#pragma once

#include <optional>
#include <string_view>

#include "core/packing.h"
#include "player/player.h"

// The tavern's boxes, as a player has used them: "bronze", "silver", "gold" and "magic".
namespace qv {

// Whoever lacks only one more soul stone of this hero finds it in the bronze box, and the guide sends him
// there.
inline constexpr int awaitedHero = 45;

// The record of a box; a first one is made when there is none.
Message getTavernRecord(Player& player, std::string_view box);
// Free draws left today.
int getTavernLeftTimes(const Player& player, std::string_view box);
void useFreeTavern(Player& player, std::string_view box);
// Seconds until the next free draw; 0 or less when it is due.
std::int64_t tavernCooldown(const Player& player, std::string_view box);
// The next single draw costs nothing.
bool isTavernFree(const Player& player, std::string_view box);
// Whether the first single draw, or the first ten draw, of a box is still to come.
bool isFirstTavern(const Player& player, std::string_view box, bool ten);
void refreshFirstTavern(Player& player, std::string_view box, bool ten);

// What a draw costs. The magic box knows one kind of draw, which is that of ten.
struct TavernCost {
  bool gold = false;  // else diamonds
  int number = 0;
};
TavernCost getTavernCost(std::string_view box, bool ten);
// What is this good, or better, is shown with a flash.
int getTavernRank(std::string_view box);
// Its number in requests.
int tavernBoxType(std::string_view box);

// The hero that a reward stands for: he joined, or he was there already and came as soul stones.
std::optional<int> isHero(const ItemAmount& reward);

}  // namespace qv
