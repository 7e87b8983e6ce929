/*
 * Turns a battle's outcome into the figures for the result screens and opens the right one.
 * account() copies outcome and preparation, adds loot, gold and heroes through addVictory after a
 * victory, and works out the team's experience from the player's present state. initialize() hands
 * the account to the victory or the defeat screen. The stage must have a profile wherever one is
 * read, as the pointer is used unchecked.
 */
#include "screens/result/stageaccount.h"

#include <algorithm>

#include "core/datatable.h"
#include "player/mercenary.h"
#include "player/playerlimit.h"
#include "screens/result/stagedone.h"
#include "screens/result/stagefailed.h"
#include "tables/stages.h"
#include "view/app.h"

namespace qv::ui::stageaccount {

namespace {

constexpr int arena = -1;

int teamExp(int level) {
  return lookupDataTable("PlayerLevel", "Exp", level).integer();
}

bool hasTeamLevel(int level) {
  return getDataTable("PlayerLevel")->row(level) != nullptr;
}

// Each entry counts as one, and an item keeps the place where it was first found: ids 7, 3, 7 give
// 7 twice, then 3 once. The type is only a view, so the text behind it has to outlive the counts.
std::vector<LootCount> countLoots(const std::vector<Loot>& loots) {
  std::vector<LootCount> counts;
  for (const Loot& loot : loots) {
    auto known =
        std::find_if(counts.begin(), counts.end(), [&](const LootCount& one) { return one.id == loot.id; });
    if (known == counts.end()) {
      counts.push_back({loot.id, 1, loot.type});
    } else {
      ++known->amount;
    }
  }
  return counts;
}

// A hired hero is looked up under the lender's uid, so mercenaryInfo must be set when hired is
// true. If no hero is found, the id and the hired flag come back with defaults for the rest.
HeroInfo getHeroInfo(Player& player, const Account& account, int id, bool hired) {
  const HeroPtr hero =
      hired ? mercenary::getMercenaryHero(player, account.mercenaryInfo->uid, id) : player.getHero(id);
  HeroInfo info;
  info.id = id;
  info.bMercenary = hired;
  if (!hero) return info;
  const auto need = [](int level) { return lookupDataTable("Levels", "Exp", level); };
  info.rank = hero->rank();
  info.stars = hero->stars();
  info.tLevel = hero->level();
  info.tExp = hero->exp();
  info.tMaxExp = need(info.tLevel).integer();
  if (hired) {
    // The battle teaches a hired hero nothing here: before and now are the same, and addHeroExp
    // stays 0, which leaves out the label of the gain.
    info.level = info.tLevel;
    info.exp = info.tExp;
  } else {
    auto note = player.heroCache.find(id);
    if (note != player.heroCache.end()) {
      info.level = note->second.preLevel;
      info.exp = note->second.preExp;
    }
    info.addHeroExp = account.heroExp;
  }
  info.maxExp = need(info.level).integer(info.tMaxExp);
  // The highest level allowed is not enough; its bar must be full as well.
  info.isMaxLevel = info.tLevel >= playerlimit::heroLevelLimit(player) && info.tExp >= info.tMaxExp;
  if (const auto& carried = hero->carried(CarryMode::crusade)) {
    info.hp = carried->hp_perc;
    info.mp = carried->mp_perc;
  }
  return info;
}

void addVictory(Player& player, Account& account) {
  const auto stage = stageProfile(account.stage_id);
  account.isKeyStage = stage->keyStage;
  account.chapter = stage->chapter;
  account.gold = account.guildInstanceData ? account.guildInstanceData->gold : stage->money;
  account.lootList = countLoots(account.loots);
  const int totalExp = account.stage_id == arena
                           ? lookupDataTable("PlayerLevel", "Arena Hero Exp", player.getLevel()).integer()
                           : stage->heroExp;
  // Whole numbers only: 100 among three heroes gives 33 each, and the rest is dropped. Without
  // heroes the share stays 0.
  if (!account.heroes.empty()) account.heroExp = totalExp / static_cast<int>(account.heroes.size());
  for (size_t i = 0; i < account.heroes.size(); ++i) {
    // The index of the hired hero counts from 1, the list from 0.
    const bool hired = account.mercenaryInfo && account.mercenaryInfo->index == static_cast<int>(i) + 1;
    account.heroInfos.push_back(getHeroInfo(player, account, account.heroes[i], hired));
  }
}

}  // namespace

// Walks back through the levels that the gain has filled.
PlayerInfo getPlayerInfo(const Player& player, int exp, int level, int addExp) {
  PlayerInfo info;
  info.exp = exp;
  info.level = level;
  info.maxExp = teamExp(level);
  info.addExp = player.teamAlreadyMaxLevel ? 0 : addExp;

  int left = info.addExp;
  // Take level 5 with 30 earned, a gain of 200, and levels 4 and 3 needing 100 and 80. Level 5
  // accounts for 30 and level 4 for 100, which leaves 70; level 3 then runs from 10 to 80. Each
  // piece goes to the front, so the list reads from the oldest level to the present one.
  while (exp < left) {
    info.animList.insert(info.animList.begin(), {0, exp, teamExp(level), level});
    left -= exp;
    exp = 0;
    // More than was ever earned: the first level began empty.
    if (!hasTeamLevel(level - 1)) {
      left = 0;
      break;
    }
    --level;
    exp = teamExp(level);
  }
  // No gain at all still yields one segment, from exp to exp, so that the list is never empty.
  if (left > 0 || info.animList.empty()) {
    info.animList.insert(info.animList.begin(), {exp - left, exp, teamExp(level), level});
  }
  info.oriExp = exp - left;
  info.oriLevel = level;
  info.oriMaxExp = teamExp(level);
  return info;
}

Account account(Player& player, const BattleOutcome& result, const Preparation& preparation) {
  Account account{result, preparation};
  // A defeat brings experience only in excavate mode; otherwise the rewards and playerInfo keep
  // their defaults.
  if (!result.victory && !result.excavate_mode) return account;
  account.exp = stageProfile(result.stage_id)->exp;
  if (result.victory) addVictory(player, account);
  account.playerInfo = getPlayerInfo(player, player.getExp(), player.getLevel(), account.exp);
  return account;
}

void initialize(const BattleOutcome& result, const Preparation& preparation) {
  Account shown = account(player, result, preparation);
  if (result.victory) {
    replaceScene(std::make_shared<StageDone>(std::move(shown)));
  } else {
    replaceScene(std::make_shared<StageFailed>(std::move(shown)));
  }
}

std::string getBattleBgRes(int stage) {
  // The background is that of the stage's last wave, where a victory ends.
  const int lastWave = stageProfile(stage)->waves;
  return "UI/alpha/HVGA/" + lookupDataTable("Battle", "Background Pic", stage, lastWave).text();
}

int getStageVitalityCost(int stage) {
  return stageProfile(stage)->vitalityCost;
}

std::string getLoseTitleRes(LoseType type) {
  return type == LoseType::timeout ? "UI/alpha/HVGA/overtime_title.png" : "UI/alpha/HVGA/failed_title.png";
}

}  // namespace qv::ui::stageaccount
