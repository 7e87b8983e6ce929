#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/player.h"
#include "screens/battle/outcome.h"

// What the result screen shows of a battle. The rewards are in the player model already, so what was before
// the battle is worked out backwards.
namespace qv::ui::stageaccount {

struct HeroInfo {
  int id = 0, rank = 1, stars = 0;
  int level = 0, exp = 0, maxExp = 0;     // before the battle
  int tLevel = 0, tExp = 0, tMaxExp = 0;  // now
  bool isMaxLevel = false;
  std::optional<double> hp, mp;  // carried, in ten-thousandths
  int addHeroExp = 0;            // as it is shown
  bool bMercenary = false;
};

// The team's experience, as the bar of each level that it filled.
struct PlayerInfo {
  struct Segment {
    int be = 0, ee = 0;  // from, to
    int len = 0;         // of the whole level
    int lv = 0;
    bool operator==(const Segment&) const = default;
  };
  int oriExp = 0, oriLevel = 0, oriMaxExp = 0;  // before
  int exp = 0, level = 0, maxExp = 0;           // now
  int addExp = 0;
  std::vector<Segment> animList;
};
PlayerInfo getPlayerInfo(const Player& player, int exp, int level, int addExp);

struct LootCount {
  int id = 0;
  int amount = 0;
  std::string_view type;
};

// Everything that a result screen shows.
struct Account : BattleOutcome, Preparation {
  bool isKeyStage = false;
  int chapter = 0;
  int exp = 0, gold = 0;
  std::vector<LootCount> lootList;  // in the order in which they were found
  int heroExp = 0;                  // one hero's share
  std::vector<HeroInfo> heroInfos;
  PlayerInfo playerInfo;
};
Account account(Player& player, const BattleOutcome& result, const Preparation& preparation);

// Opens the victory or the defeat screen in the place of the battle.
void initialize(const BattleOutcome& result, const Preparation& preparation);

// For both screens.
std::string getBattleBgRes(int stage);
int getStageVitalityCost(int stage);  // dormant
std::string getLoseTitleRes(LoseType type);

}  // namespace qv::ui::stageaccount
