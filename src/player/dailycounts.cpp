/*
 * Keeps a player's daily purchases and uses, the skill points that refill over time, and the
 * tutorial counts, all in fields of the player's record. Purchases and uses are stored beside a
 * time and read as 0 once the day has turned, so nothing has to clear them. Limits come from the
 * VIP table, and prices from `GradientPrice` with today's count plus one. Some getters need a
 * player they can change, because reading the free chat lines or the skill points also brings the
 * stored values up to date.
 */
#include "player/dailycounts.h"

#include <algorithm>

#include "core/datatable.h"
#include "tables/parameter.h"

namespace qv {

using namespace parameter;

namespace {

constexpr int freeChatTimes = 10;
constexpr int lastSkillPointPrice = 30;

int vipColumn(const Player& player, ColumnName column) {
  return lookupDataTable("VIP", column, player.vipLevel()).integer();
}

// A count of today: 0 when the day has turned since it was made.
int todaysCount(const Player& player, const Field& count, const Field& made) {
  return player.dayTurned(made.integer()) ? 0 : static_cast<int>(count.integer());
}

}  // namespace

std::optional<int> gradientPrice(ColumnName kind, int n) {
  Value price = lookupDataTable("GradientPrice", kind, n);
  if (price.isNil()) return std::nullopt;
  return price.integer();
}

// Vitality

int getVitalityBuyTimes(const Player& player) {
  const Field vitality = player.record()["_vitality"];
  return todaysCount(player, vitality["_todaybuy"], vitality["_lastbuy"]);
}

bool canBuyVitality(const Player& player) {
  return getVitalityBuyTimes(player) < vipColumn(player, "Buy Vit Max");
}

std::optional<int> getBuyVitalityCost(const Player& player) {
  return gradientPrice("Vitality", getVitalityBuyTimes(player) + 1);
}

// Golden hand

int getMidasMaxTimes(const Player& player) {
  return vipColumn(player, "Midas");
}

int getMidasTimes(const Player& player) {
  const Field midas = player.record()["_usermidas"];
  return todaysCount(player, midas["_today_times"], midas["_last_change"]);
}

void useMidasTimes(Player& player, int n) {
  // Read before the time below is renewed: after that, yesterday's uses would count as today's.
  int times = getMidasTimes(player) + n;
  player.record()["_usermidas"]["_today_times"] = times;
  player.record()["_usermidas"]["_last_change"] = player.now();
}

// World channel

int getChatFreeTime(Player& player) {
  if (!player.record().has("_chat")) return 0;
  Field chat = player.record()["_chat"];
  if (player.dayTurned(chat["_last_reset_world_chat_time"].integer())) {
    chat["_last_reset_world_chat_time"] = player.now();
    chat["_world_chat_times"] = freeChatTimes;
  }
  return chat["_world_chat_times"].int32();
}

// Lowers the stored count as it stands. The daily refill happens in getChatFreeTime, so call that
// first.
void subChatFreeTime(Player& player) {
  if (!player.record().has("_chat")) return;
  Field times = player.record()["_chat"]["_world_chat_times"];
  times = std::max<std::int64_t>(times.integer() - 1, 0);
}

// Skill points

int getMaxSkillChance(const Player& player) {
  return vipColumn(player, "Max Skill Points");
}

SkillPoints getSkillLvupChance(Player& player) {
  Field skill = player.record()["_skill_level_up"];
  int most = getMaxSkillChance(player);
  int points = skill["_skill_levelup_chance"].int32();
  // For a full store the interval starts now, so time spent at the maximum earns nothing later.
  std::int64_t since = player.now();
  if (points < most) {
    // A stored time ahead of the clock counts as no time passed, so points are never taken away
    // here.
    std::int64_t elapsed = std::max<std::int64_t>(player.now() - skill["_skill_levelup_cd"].integer(), 0);
    points = static_cast<int>(std::min<std::int64_t>(points + elapsed / skill_level_up_chance_cd, most));
    // Keeps the part of the interval already waited. With an interval of 300, a start at 1000 and
    // the clock at 1700, 2 points are added and the new start is 1600.
    if (points < most) since -= elapsed % skill_level_up_chance_cd;
    skill["_skill_levelup_chance"] = points;
  }
  skill["_skill_levelup_cd"] = since;
  return {points, since};
}

// Applies no maximum. getSkillLvupChance leaves a surplus alone and adds nothing until the points
// fall below the limit.
void addSkillPoint(Player& player, int n) {
  Field points = player.record()["_skill_level_up"]["_skill_levelup_chance"];
  points = points.integer() + n;
}

std::int64_t getSkillLvupNextCount(Player& player) {
  // In the example above 200 seconds are left; with a full store it is the whole interval.
  return skill_level_up_chance_cd - (player.now() - getSkillLvupChance(player).since);
}

bool checkSkillChanceMax(Player& player) {
  return getSkillLvupChance(player).points >= getMaxSkillChance(player);
}

int getSkillResetTimes(const Player& player) {
  const Field skill = player.record()["_skill_level_up"];
  return todaysCount(player, skill["_reset_times"], skill["_last_reset_date"]);
}

std::optional<int> getSkillResetCost(const Player& player) {
  // From the 30th purchase on the price stays that of row 30.
  return gradientPrice("Skill Upgrade Reset", std::min(getSkillResetTimes(player) + 1, lastSkillPointPrice));
}

// The second call is made for what it writes; its result isn't needed.
void growWithTime(Player& player) {
  player.refreshVitality();
  getSkillLvupChance(player);
}

// Tutorial

int getTutorialRecord(const Player& player, int step) {
  std::vector<std::int64_t> counts = player.record()["_tutorial"].integers();
  // Steps count from 1, and one beyond the stored list has not been done yet.
  return step >= 1 && step <= static_cast<int>(counts.size()) ? static_cast<int>(counts[step - 1]) : 0;
}

void setTutorialRecord(Player& player, int step, int value) {
  if (step < 1) return;
  Field field = player.record()["_tutorial"];
  std::vector<std::int64_t> counts = field.integers();
  // Grows the list but never shortens it: setting step 5 in a list of two leaves 0 for steps 3 and
  // 4.
  counts.resize(std::max(counts.size(), static_cast<size_t>(step)));
  counts[step - 1] = value;
  field = counts;
}

void increaseTutorial(Player& player, int step) {
  setTutorialRecord(player, step, getTutorialRecord(player, step) + 1);
}

// Sweep coins

int getSweepTimes(const Player& player) {
  return player.getEquipAmount(sweep_coin_id);
}
// Sweep coins are ordinary items in the player's stock, so they have no daily reset.
void useSweepTimes(Player& player, int n) {
  player.consumeEquip(sweep_coin_id, n);
}

}  // namespace qv
