#pragma once

#include <optional>

#include "core/columnname.h"
#include "player/player.h"

// What a player may do so many times a day, and the skill points, which come back over time. Counts start
// anew when they are first read after the daily reset.
namespace qv {

// The price of the n-th purchase of a kind within a day, such as "Midas"; nothing when there is no n-th.
std::optional<int> gradientPrice(ColumnName kind, int n);

// Purchases of vitality.
int getVitalityBuyTimes(const Player& player);
bool canBuyVitality(const Player& player);
// Diamonds for the next one; nothing past the last price.
std::optional<int> getBuyVitalityCost(const Player& player);

// Uses of the golden hand.
int getMidasMaxTimes(const Player& player);
int getMidasTimes(const Player& player);
void useMidasTimes(Player& player, int n = 1);

// Free messages in the world channel.
int getChatFreeTime(Player& player);
void subChatFreeTime(Player& player);

// Skill points.
struct SkillPoints {
  int points = 0;
  std::int64_t since = 0;  // start of the running interval
};
// Adds the points due by now and tells how many there are.
SkillPoints getSkillLvupChance(Player& player);
void addSkillPoint(Player& player, int n);
std::int64_t getSkillLvupNextCount(Player& player);
int getMaxSkillChance(const Player& player);
bool checkSkillChanceMax(Player& player);
int getSkillResetTimes(const Player& player);  // purchases today
std::optional<int> getSkillResetCost(const Player& player);

// Adds the vitality and the skill points that are due by now. Whoever keeps a player does so before anything
// is given to him or taken: a full store would swallow what is due, and higher limits would bring more of it.
void growWithTime(Player& player);

// Completions of tutorial steps, by step id.
int getTutorialRecord(const Player& player, int step);
void setTutorialRecord(Player& player, int step, int value);
void increaseTutorial(Player& player, int step);  // dormant

// Sweep coins.
int getSweepTimes(const Player& player);
void useSweepTimes(Player& player, int n);

}  // namespace qv
