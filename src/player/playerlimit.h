#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/datatable.h"

namespace qv {
class Player;
}

// Which areas of the game a player may use, and the limits that follow from the team level. Every answer is
// worked out from the tables and the player at the moment of the call.
//
// An area is named by a key, such as "PVP" or "Magic Soul Box". It opens with a team level, with a VIP level,
// or with a stage of the campaign.
namespace qv::playerlimit {

// The row of that team level, or of the player's, in `PlayerLevel`; nullptr when there is none.
const DataRow* row(int level);
const DataRow* row(const Player& player);

int heroLevelLimit(const Player& player);
int maxVitality(const Player& player);
int maxChapter(const Player& player);
// The first team level whose chapters reach that one; one past the last row when none does.
int chapterUnlockLevel(int chapter);
int maxVipLevel();
bool hasHighestVip(const Player& player);

// What opens the area; 0 when no row names it.
int getAreaUnlockLevel(std::string_view key);
int getAreaUnlockStage(std::string_view key);
// For a feature that no VIP level has: one that nobody reaches.
int getAreaUnlockvip(ColumnName key);
// The VIP level from which the feature is shown.
int getAreaShowvip(ColumnName key);

enum class Requirement { notopen, playerlevel, stage, vip };
struct AreaRequirement {
  Requirement type = Requirement::playerlevel;
  int value = 0;
  int current = 0;
};
AreaRequirement unlockRequire(const Player& player, std::string_view key);
bool checkAreaUnlock(const Player& player, std::string_view key);

// What the player is told about a closed area. For a VIP feature `vip` is the level that opens it.
struct UnlockPrompt {
  std::string text;
  std::optional<int> vip;
};
std::optional<UnlockPrompt> getAreaUnlockPrompt(const Player& player, std::string_view key);

// Closes an area for the life of the client. Dormant: nothing closes one yet.
void closeModule(std::string_view key);

}  // namespace qv::playerlimit
