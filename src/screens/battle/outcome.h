#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "player/player.h"
#include "player/stages.h"
#include "screens/battle/battlemode.h"

// What a battle hands to the screen that shows its result.
namespace qv::ui {

// A hired hero in the team: whose it is, and its place in it, from 1.
struct MercenaryInfo {
  int index = 0;
  std::int64_t uid = 0;
};

// What the arena pays for a new best rank.
struct BestRankReward {
  int reward = 0;  // diamonds, by mail
  int bestRank = 0;
  int currentRank = 0;
};

// What a fight brought a guild raid. Progress is in ten-thousandths of the stage.
struct GuildInstanceData {
  std::int64_t damage = 0;
  int oldProgress = 0, nowProgress = 0;
  int guildCoin = 0;
  int gold = 0;
  std::optional<Message> breakHistory;
  std::map<int, int> specialLoots;
};

enum class LoseType { fail, timeout };

// How a battle ended, as whoever ended it knows it.
struct BattleOutcome {
  int stage_id = 0;
  bool victory = false;
  int levelBefore = player.getLevel();  // of the team, as the fight began
  std::vector<int> heroes;              // unit ids in team order, a hired one included
  std::optional<int> stars;
  std::vector<Loot> loots;
  std::optional<BestRankReward> bestRankReward;
  std::optional<MercenaryInfo> mercenaryInfo;
  std::optional<GuildInstanceData> guildInstanceData;
  bool excavate_mode = false;
  LoseType loseType = LoseType::fail;
};

// Opens the victory or the defeat screen in the place of the battle. Those screens fill it in when they load.
std::function<void(const BattleOutcome&, const Preparation&)>& resultScreen();

}  // namespace qv::ui
