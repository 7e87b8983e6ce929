/*
 * Answers whether an area of the game is open to a player and which limits the player's level and
 * VIP level set. unlockRequire turns a key into a kind of requirement with the value needed and
 * the value held, and checkAreaUnlock and getAreaUnlockPrompt compare that same pair, so they
 * agree. The one piece of state is the set of closed keys, which closeModule fills and
 * unlockRequire asks first. The table scans go level by level and stop at the first missing row,
 * so they rely on levels without gaps.
 */
#include "player/playerlimit.h"

#include <algorithm>
#include <set>

#include "core/localstring.h"
#include "core/text.h"
#include "host/log.h"
#include "player/player.h"
#include "player/stages.h"

namespace qv::playerlimit {

namespace {

constexpr int shopStage = 39;

constexpr ColumnName vipAreas[] = {"Skill Upgrade CD Reset", "Item One-Click-Upgrade", "Raid One Function",
                                   "Raid Ten Function",      "Magic Soul Box",         "Multiple Midas"};

// The set is built on first use. std::less<> lets it be searched with a string_view without making
// a string.
std::set<std::string, std::less<>>& closedAreas() {
  static std::set<std::string, std::less<>> closed;
  return closed;
}

int levelColumn(const Player& player, ColumnName name) {
  const DataRow* found = row(player);
  return found ? found->integer(name) : 0;
}

}  // namespace

const DataRow* row(int level) {
  return getDataTable("PlayerLevel")->row(level);
}
const DataRow* row(const Player& player) {
  return row(player.getLevel());
}

int heroLevelLimit(const Player& player) {
  return levelColumn(player, "Max Hero Level");
}

int maxVitality(const Player& player) {
  return levelColumn(player, "Max Vitality") +
         lookupDataTable("VIP", "User Vitality Max", player.vipLevel()).integer();
}

int maxChapter(const Player& player) {
  // Rows with no chapter of their own take that of the nearest lower level: with 0 at levels 10
  // and 9 and 3 at level 8, a player of level 10 gets 3.
  for (int level = player.getLevel(); const DataRow* found = row(level); --level) {
    if (found->integer("Chapter") >= 1) return found->integer("Chapter");
  }
  return 0;
}

int chapterUnlockLevel(int chapter) {
  int level = 1;
  while (const DataRow* found = row(level)) {
    if (found->integer("Chapter") >= chapter) break;
    ++level;
  }
  return level;
}

int maxVipLevel() {
  auto table = getDataTable("VIP");
  int level = 0;
  while (table->row(level + 1)) ++level;
  return level;
}

bool hasHighestVip(const Player& player) {
  return player.vipLevel() >= maxVipLevel();
}

int getAreaUnlockLevel(std::string_view key) {
  for (int level = 1; const DataRow* found = row(level); ++level) {
    std::vector<std::string> keys = found->texts("Unlock");
    if (std::find(keys.begin(), keys.end(), key) != keys.end()) return level;
  }
  host::KorvaxLog("Are you sure the " + std::string(key) + " is limited by the player level?");
  return 0;
}

int getAreaUnlockStage(std::string_view key) {
  if (key == "shop") return shopStage;
  host::KorvaxLog("Are you sure the " + std::string(key) + " is limited by the stage?");
  return 0;
}

int getAreaUnlockvip(ColumnName key) {
  auto table = getDataTable("VIP");
  int level = 0;
  while (const DataRow* found = table->row(level)) {
    // The scan starts at VIP 0. If rows 0 to 15 all lack the flag, the result is 16.
    if (found->flag(key)) break;
    ++level;
  }
  return level;
}

int getAreaShowvip(ColumnName key) {
  // Two levels ahead of the unlock, but not below 0: 5 gives 3, and 1 gives 0.
  return std::max(getAreaUnlockvip(key) - 2, 0);
}

AreaRequirement unlockRequire(const Player& player, std::string_view key) {
  if (closedAreas().contains(key)) return {Requirement::notopen, 0, 0};
  // One is taken off the progress, so a required 39 is met once getStageProgress gives 40.
  if (key == "shop") return {Requirement::stage, getAreaUnlockStage(key), getStageProgress(player) - 1};
  if (const auto area = std::find(std::begin(vipAreas), std::end(vipAreas), key); area != std::end(vipAreas))
    return {Requirement::vip, getAreaUnlockvip(*area), player.vipLevel()};
  return {Requirement::playerlevel, getAreaUnlockLevel(key), player.getLevel()};
}

bool checkAreaUnlock(const Player& player, std::string_view key) {
  AreaRequirement required = unlockRequire(player, key);
  // A closed area carries 0 and 0, which would pass the comparison, so its type has to be tested
  // too.
  return required.type != Requirement::notopen && required.value <= required.current;
}

std::optional<UnlockPrompt> getAreaUnlockPrompt(const Player& player, std::string_view key) {
  AreaRequirement required = unlockRequire(player, key);
  if (required.type != Requirement::notopen && required.value <= required.current) return std::nullopt;
  switch (required.type) {
    case Requirement::notopen:
      return UnlockPrompt{T(LSTR("playerlimit.2.0.1.001")), {}};
    case Requirement::playerlevel:
      return UnlockPrompt{T(LSTR("PLAYERLIMIT.OPEN_AT__D_TEAM_LEVEL"), required.value), {}};
    case Requirement::stage:
      return UnlockPrompt{T(LSTR("PLAYERLIMIT.OPEN_BY_FINISHING_CHAPTER_TWO")), {}};
    case Requirement::vip:
      break;
  }
  return UnlockPrompt{T(LSTR("PLAYERLIMIT.OPEN_BY_UPGRADING_VIP_LEVEL_TO__D"), required.value),
                      required.value};
}

void closeModule(std::string_view key) {
  closedAreas().emplace(key);
}

}  // namespace qv::playerlimit
