#pragma once

#include <vector>

#include "core/message.h"
#include "player/player.h"

// What keeps heroes busy, and the wounds that crusade and excavation carry from fight to fight.
namespace qv {

// From a `tbc_hero` or an `excavate_hero`. Heroes that the player lacks are skipped.
void setHeroCrusadeData(Player& player, const Message& data);
void setHeroExcavateData(Player& player, const Message& data);
void clearAllCrusadeData(Player& player);
void initAllExcavateData(Player& player);
void clearAllExcavateData(Player& player);

// The guild's camp.
bool isMercenaryHero(const Player& player, int tid);
void cancelMercenary(Player& player, int tid);
void cancelAllMercenary(Player& player);

// Mining for an excavation.
void sendHeroesMining(Player& player, const std::vector<int>& tids);
void releaseHeroes(Player& player, const std::vector<int>& tids);

// Reports of defended treasures: how many are new, and which hold a reward. Changes fire
// "excavateBeAttacked".
void setExcavateHistoryAmount(Player& player, int count);
void readExcavateHistory(Player& player);
void setExcavateHistoryRewardTag(Player& player, const std::string& key);
void removeExcavateHistoryRewardTag(Player& player, const std::string& key);
bool checkUnreadExcavateHistory(const Player& player);

}  // namespace qv
