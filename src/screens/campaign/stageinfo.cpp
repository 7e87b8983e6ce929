/*
 * Works out what the details of a stage show and allow, from the data tables and the player's
 * current state. getStageInformation gathers the fixed costs and limits once, and the functions
 * for going and sweeping take that record together with the player, so their answers follow his
 * vitality, tickets and fights of today. Nothing is stored here: whoever shows an answer must ask
 * again after the player has changed. The enemy and reward lists depend on the stage alone.
 */
#include "screens/campaign/stageinfo.h"

#include <algorithm>

#include "core/datatable.h"
#include "player/gamerules.h"
#include "player/stages.h"
#include "tables/parameter.h"
#include "tables/stages.h"
#include "tables/units.h"

namespace qv::ui {

namespace {

constexpr int highestEnemyRank = 8;
constexpr int lastWave = 3;
constexpr int rewardColumns = 7;
constexpr int anyNumber = 999;

std::string numbered(const char* before, int number, const char* after = "") {
  return before + std::to_string(number) + after;
}

// The partition is stable, so within the bosses and within the others the order stays as it was.
void putBossesLast(std::vector<EnemyInfo>& enemies) {
  std::stable_partition(enemies.begin(), enemies.end(), [](const EnemyInfo& enemy) { return !enemy.isBoss; });
}

}  // namespace

StageInformation getStageInformation(const Player& player, int stage) {
  StageInformation info;
  info.stage = stage;
  const auto profile = stageProfile(stage);
  info.chapter = profile->chapter;
  info.title = profile->name;
  info.detail = profile->description;
  info.star = getStageStar(player, stage);
  info.power = profile->vitalityCost;
  info.countLimit = profile->dailyLimit;
  info.unlockLevel = profile->unlockLevel;
  info.isKeyStage = profile->keyStage;
  return info;
}

std::vector<EnemyInfo> getEnemyInformation(int stage, int wave) {
  std::vector<EnemyInfo> enemies;
  // A stage with fewer waves has no row for the later ones. The empty list lets the walk through
  // all waves pass over them.
  const DataRow* row = getDataTable("Battle")->row(stage, wave);
  if (!row) return enemies;
  const int level = stageProfile(stage)->monsterLevel;
  const int boss = row->integer("Boss Position");
  for (int slot = 1; slot <= 5; ++slot) {
    const int id = row->integer(numbered("Monster ", slot, " ID"));
    // An empty slot is skipped but still counted, so index names the real place in the wave. With
    // slots 1, 2 and 4 filled and the boss in 2, the result has the indices 1, 4, 2.
    if (id == 0) continue;
    enemies.push_back({.id = id,
                       .level = level,
                       .rank = std::min(heroLevel2Rank(level), highestEnemyRank),
                       .stars = row->integer(numbered("Stars ", slot)),
                       .index = slot,
                       .isBoss = slot == boss});
  }
  putBossesLast(enemies);
  return enemies;
}

std::vector<EnemyInfo> getEnemyInformation(int stage) {
  std::vector<EnemyInfo> kinds;
  for (int wave = 1; wave <= lastWave; ++wave) {
    for (const EnemyInfo& enemy : getEnemyInformation(stage, wave)) {
      // Of one kind a boss beats the rest, then the higher stars win. A monster met with 1 star,
      // then with 3, then as a boss with 2 ends as the boss with 2 stars. It keeps the place of
      // the first meeting, hence the second sorting below.
      const auto met = std::ranges::find(kinds, enemy.id, &EnemyInfo::id);
      if (met == kinds.end()) {
        kinds.push_back(enemy);
      } else if (enemy.isBoss || (enemy.stars > met->stars && !met->isBoss)) {
        *met = enemy;
      }
    }
  }
  putBossesLast(kinds);
  return kinds;
}

std::vector<RewardInfo> getRewardInformation(int stage) {
  std::vector<RewardInfo> rewards;
  const auto profile = stageProfile(stage);
  int column = 0;
  for (const int id : profile->rewards) {
    // Counted before the skip, so that rewards keep their columns: ids 5, 0, 9 give columns 1 and
    // 3 if both items have a type.
    ++column;
    const std::string_view type = id > 0 ? itemType(id) : "";
    if (type.empty()) continue;
    RewardInfo reward{.id = id, .column = column, .heroRank = std::nullopt};
    if (type == "hero" && column < rewardColumns) {
      const auto hero = unitProfile(id);
      reward.heroRank = hero ? hero->initialRank : 1;
    }
    rewards.push_back(reward);
  }
  return rewards;
}

int getLeftTimes(const Player& player, const StageInformation& info) {
  // Gives 0 for a stage without a daily limit too, so callers look at countLimit first.
  return std::max(info.countLimit - getStageLimit(player, info.stage), 0);
}

GoState getGoState(const Player& player, const StageInformation& info) {
  return {player.getVitality() >= info.power, info.countLimit <= 0 || getLeftTimes(player, info) > 0};
}

RepeatInfo getRepeatInformation(const Player& player, const StageInformation& info) {
  RepeatInfo repeat;
  repeat.cLimit = info.countLimit == 0 ? anyNumber : getLeftTimes(player, info);
  repeat.tLimit = player.getEquipAmount(parameter::sweep_coin_id);
  // For elite stages this can fall to 0 when the day's fights are used up; for others it is a
  // fixed number, and chooseSweep still holds it against cLimit.
  repeat.limit = stageType(info.stage) == "elite"
                     ? std::min(repeat.cLimit, parameter::default_elite_sweep_times)
                     : parameter::default_normal_sweep_times;
  return repeat;
}

bool canBeSwept(const StageInformation& info) {
  const std::string_view type = stageType(info.stage);
  return info.star >= 3 && (type == "normal" || type == "elite");
}

bool isSweepShown(const Player& player) {
  return player.vipLevel() > 0 || player.getEquipAmount(parameter::sweep_coin_id) > 0;
}

SweepAnswer chooseSweep(const Player& player, const StageInformation& info, int times) {
  const RepeatInfo repeat = getRepeatInformation(player, info);
  // Hard limits come before the question of payment, so nobody is asked to pay for a sweep that
  // can't happen. Tickets must cover all the times: 10 sweeps with 4 tickets lead to askToPay, not
  // to a mix.
  if (times > repeat.cLimit) return SweepAnswer::noFightsLeft;
  if (times < 1) return SweepAnswer::nothing;
  if (info.power * times > player.getVitality()) return SweepAnswer::noVitality;
  return times > repeat.tLimit ? SweepAnswer::askToPay : SweepAnswer::useTickets;
}

}  // namespace qv::ui
