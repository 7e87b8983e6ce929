#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/message.h"
#include "player/player.h"

// What a player has reached in the campaign: stars, the daily limits of elite and trial stages, and what
// battles drop and pay.
namespace qv {

// "normal", "elite", "act", "pvp", "raid", or "" for no stage.
std::string_view stageType(int stage);
// The normal stage that an elite stage belongs to; any other stage itself. Elite counts are kept under it.
int elite2NormalStage(int stage);
// "hero", "equip", or "" for no item.
std::string_view itemType(int id);
// "hero", "monster", or "" for neither. Dormant.
std::string_view unitType(int id);

// Stars.
void loadStageStars(Player& player);
int getStageStar(const Player& player, int stage);
// Stars only ever rise.
void setStageStars(Player& player, int stage, int stars);
// The next stage to play.
int getStageProgress(const Player& player);
int getEliteStageProgress(const Player& player);

// Entries of elite stages today, and the paid resets of them.
int getStageLimit(const Player& player, int stage);
int getStageLimitResetTimes(const Player& player, int stage);
bool checkStageLimitResetTimesMax(const Player& player, int stage);
// Diamonds for one more reset; nothing when none is sold.
std::optional<int> getResetEliteCost(const Player& player, int stage);
void addStageLimit(Player& player, int stage, int n = 1);
void refreshStageEliteLimit(Player& player, int stage);  // after a paid reset
void resetEliteLimit(Player& player);                    // after the daily one
std::int64_t getEliteResetTime(const Player& player);
void refreshEliteResetTime(Player& player);

// Entries of trial stages today, by stage group.
int getActTimes(const Player& player, int group);
std::int64_t getActcd(const Player& player, int group);  // when the group was last entered
void addActTimes(Player& player, int group, int n = 1);
// Whether the group is open on this game day, and whether it may be entered now.
bool isActOpen(const Player& player, int group);
bool mayEnterAct(const Player& player, int group);
std::int64_t getActResetTime(const Player& player);  // dormant
void refreshActResetTime(Player& player);

// What the battle in progress drops. `player.loots` and `player.hpLoots` come with its start.
struct Loot {
  std::string_view type;  // "hero" or "equip"
  int id = 0;
};
HpLoot readHpLoot(const Message& message);
std::vector<Loot> getStageLoots(const Player& player);
std::vector<Loot> getStageLootOfMonster(const Player& player, int wave, int monster);
// What a raid boss drops as its health falls: each entry once, when a hit crosses its threshold. The losses
// are percentages of the full health, before and after the hit.
std::vector<Loot> getHpLootOfMonster(Player& player, int wave, int monster, double lost, double previous);

// Pays a won stage. Hired heroes take their part of the experience and get nothing; without stars the stage
// keeps those it has.
void takeStageReward(Player& player, int stage, std::optional<int> stars, const std::vector<HeroPtr>& heroes,
                     const std::vector<Loot>& loots);
void takeStageExp(Player& player, int stage);

// What a fight of a guild raid pays besides: gold for the damage, and guild points for a finished stage.
std::int64_t raidGold(const Player& player, std::int64_t damage);
inline constexpr int raidStagePoints = 30;

}  // namespace qv
