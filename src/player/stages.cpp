/*
 * Keeps a player's stage progress in the `_userstage` part of the record and works out what
 * battles drop and pay. Stars live twice: packed in the record, and unpacked in
 * `player.stage_stars`, which loadStageStars must fill before stars or progress are read and which
 * setStageStars keeps in step. Elite counts are packed words that EliteDay reads and writes, while
 * trial counts are records with a time stamp of their own. During a battle getHpLootOfMonster
 * marks raid drops as given, and getStageLoots relies on those marks.
 */
#include "player/stages.h"

#include <algorithm>
#include <string>

#include "core/datatable.h"
#include "core/packing.h"
#include "core/time.h"
#include "host/protect.h"
#include "player/dailycounts.h"
#include "tables/stages.h"
#include "tables/units.h"

namespace qv {

namespace {

constexpr int eliteBase = 10000;
// Two bits for each stage, so a word uses 32. Another number here would misread the stars already
// stored.
constexpr int stagesPerWord = 16;

// Where the record keeps the stars of a stage.
struct StarPlace {
  const char* field = nullptr;
  size_t word = 0;
  int shift = 0;
};

// Stages count from 1 and places from 0. Stage 18 has position 17, so word 1 and shift 2; elite
// stage 10018 gets the same place in the other field. Callers pass only normal and elite stages,
// since any other kind would land in the normal field.
StarPlace starPlace(int stage) {
  int position = elite2NormalStage(stage) - 1;
  return {stageType(stage) == "elite" ? "_elite_stage_stars" : "_normal_stage_stars",
          static_cast<size_t>(position / stagesPerWord), 2 * (position % stagesPerWord)};
}

// The one after it; the last one stays.
int nextStage(int stage) {
  // A profile with id 0 means that there is no such stage.
  return stageProfile(stage + 1)->id != 0 ? stage + 1 : stage;
}

// The day of one elite stage, as the record packs it.
struct EliteDay {
  int stage = 0, entries = 0, resets = 0;

  static EliteDay read(std::int64_t word) {
    // Ten bits hold a stage up to 1023, so only the normal number fits, not 10001 and up.
    auto [stage, entries, resets] = splitbits(word, 10, 4, 4);
    return {stage, entries, resets};
  }
  // Both counts stop at 15, the most that four bits hold; 16 would need a fifth.
  std::int64_t word() const { return makebits(10, stage, 4, std::min(entries, 15), 4, std::min(resets, 15)); }
};

// Takes the elite or the normal number: 10005 and 5 find the same word. A stage without a word has
// zero counts. The result is a copy, so changes last only through writeEliteDay.
EliteDay eliteDay(const Player& player, int stage) {
  stage = elite2NormalStage(stage);
  for (std::int64_t word : player.record()["_userstage"]["_elite_daily_record"].integers()) {
    EliteDay day = EliteDay::read(word);
    if (day.stage == stage) return day;
  }
  return {stage, 0, 0};
}

// Replaces the word of the stage or appends a first one. `day.stage` must be the normal number, as
// eliteDay returns it, or the search would miss the word that is there.
void writeEliteDay(Player& player, const EliteDay& day) {
  Field field = player.record()["_userstage"]["_elite_daily_record"];
  std::vector<std::int64_t> words = field.integers();
  auto known = std::find_if(words.begin(), words.end(),
                            [&](std::int64_t word) { return EliteDay::read(word).stage == day.stage; });
  if (known == words.end()) {
    words.push_back(day.word());
  } else {
    *known = day.word();
  }
  field = words;
}

std::optional<Message> actRecord(const Player& player, int group) {
  for (const Message& record : player.record()["_userstage"]["_act_daily_record"].records()) {
    if (record["_id"].integer() == group) return record;
  }
  return std::nullopt;
}

// The monster that a loot word belongs to, and the item.
struct LootWord {
  int wave = 0, monster = 0, item = 0;
  explicit LootWord(std::int64_t word) {
    // Three bits each for wave and monster, so up to 7, and ten for the item, so up to 1023.
    auto fields = splitbits(word, 3, 3, 10);
    wave = fields[0], monster = fields[1], item = fields[2];
  }
};

Loot lootOf(int id) {
  return {itemType(id), id};
}

}  // namespace

// Kinds

std::string_view stageType(int stage) {
  if (stage == -1) return "pvp";
  if (stage > 0 && stage < 10000) return "normal";
  // The bounds themselves belong to no kind: 10000 gives "", and elite stages run from 10001 to
  // 19998.
  if (stage > 10000 && stage < 19999) return "elite";
  if (stage > 20000 && stage < 30000) return "act";
  if (stage > 40000 && stage < 50000) return "raid";
  return "";
}

int elite2NormalStage(int stage) {
  return stageType(stage) == "elite" ? stage - eliteBase : stage;
}

// Heroes are 1 to 99 and equipment is 100 to 599. A higher id is reported and gets no type; 0 or
// less gets none silently.
std::string_view itemType(int id) {
  if (id <= 0) return "";
  if (id < 100) return "hero";
  if (id < 600) return "equip";
  host::reportFailure("Invalid item ID: " + std::to_string(id));
  return "";
}

std::string_view unitType(int id) {
  return isHeroId(id) ? "hero" : isMonsterId(id) ? "monster" : "";
}

// Stars

void loadStageStars(Player& player) {
  player.stage_stars.clear();
  const Field stages = player.record()["_userstage"];
  // The keys must match the field names that starPlace gives, or the lookup below would make an
  // empty list and the stars would read as 0.
  std::map<std::string_view, std::vector<std::int64_t>> words = {
      {"_normal_stage_stars", stages["_normal_stage_stars"].integers()},
      {"_elite_stage_stars", stages["_elite_stage_stars"].integers()}};
  for (const DataRow* row : getDataTable("Stage")->rows()) {
    int stage = row->integer("Stage ID");
    std::string_view type = stageType(stage);
    if (type != "normal" && type != "elite") continue;
    StarPlace place = starPlace(stage);
    const std::vector<std::int64_t>& list = words[place.field];
    // setStageStars lengthens the list only as far as it needs, so a place beyond the end means no
    // stars.
    const int stars = place.word < list.size() ? bits(list[place.word], place.shift, 2) : 0;
    // Stages without stars stay out of the map, because getStageProgress takes a stage's mere
    // presence as cleared.
    if (stars > 0) player.stage_stars[stage] = stars;
  }
}

int getStageStar(const Player& player, int stage) {
  auto found = player.stage_stars.find(stage);
  return found == player.stage_stars.end() ? 0 : found->second;
}

void setStageStars(Player& player, int stage, int stars) {
  std::string_view type = stageType(stage);
  if ((type != "normal" && type != "elite") || stars <= getStageStar(player, stage)) return;
  stars = std::min(stars, 3);
  player.stage_stars[stage] = stars;
  StarPlace place = starPlace(stage);
  Field field = player.record()["_userstage"].at(place.field);
  std::vector<std::int64_t> words = field.integers();
  // Added words are zero, which reads as no stars for their stages.
  words.resize(std::max(words.size(), place.word + 1));
  // Clears the two bits of the stage and sets them anew, leaving its neighbours alone. Stage 18
  // with 3 stars has shift 2, which adds 12 to an empty word. The mask is a long long because 3
  // shifted by 30 does not fit a 32-bit int.
  words[place.word] =
      (words[place.word] & ~(3ll << place.shift)) | (static_cast<std::int64_t>(stars) << place.shift);
  field = words;
}

// The last normal stage that the loop meets wins, so the result is the furthest one only while
// `stage_stars` runs in ascending order.
int getStageProgress(const Player& player) {
  int cleared = 0;
  for (auto [stage, stars] : player.stage_stars) {
    if (stageType(stage) == "normal") cleared = stage;
  }
  return nextStage(cleared);
}

int getEliteStageProgress(const Player& player) {
  int cleared = 0;
  for (auto [stage, stars] : player.stage_stars) {
    // An elite stage counts only when the stage that its profile names as `group` has stars too.
    if (stageType(stage) == "elite" && getStageStar(player, stageProfile(stage)->group) > 0) cleared = stage;
  }
  return nextStage(cleared);
}

// Elite stages

int getStageLimit(const Player& player, int stage) {
  return eliteDay(player, stage).entries;
}
int getStageLimitResetTimes(const Player& player, int stage) {
  return eliteDay(player, stage).resets;
}

bool checkStageLimitResetTimesMax(const Player& player, int stage) {
  const DataRow* vip = getDataTable("VIP")->row(player.vipLevel());
  // Without a row for the VIP level no reset is allowed. With 2 allowed, this turns true once two
  // are made.
  return !vip || getStageLimitResetTimes(player, stage) >= vip->integer("Elite Reset");
}

std::optional<int> getResetEliteCost(const Player& player, int stage) {
  // The price goes by the number of the coming reset: after two made, that of the third.
  return gradientPrice("Elite Reset", getStageLimitResetTimes(player, stage) + 1);
}

// The sum is capped when it is packed: 14 entries and 3 more are stored as 15.
void addStageLimit(Player& player, int stage, int n) {
  EliteDay day = eliteDay(player, stage);
  day.entries += n;
  writeEliteDay(player, day);
}

void refreshStageEliteLimit(Player& player, int stage) {
  EliteDay day = eliteDay(player, stage);
  day.entries = 0;
  // Counting the reset moves getResetEliteCost on to the next price.
  ++day.resets;
  writeEliteDay(player, day);
}

void resetEliteLimit(Player& player) {
  Field field = player.record()["_userstage"]["_elite_daily_record"];
  std::vector<std::int64_t> words = field.integers();
  // Each stage keeps its word, with entries and resets at 0. The time of the reset is stored
  // apart, by refreshEliteResetTime.
  for (std::int64_t& word : words) word = EliteDay{EliteDay::read(word).stage, 0, 0}.word();
  field = words;
}

std::int64_t getEliteResetTime(const Player& player) {
  return player.record()["_userstage"]["_elite_reset_time"].integer();
}
void refreshEliteResetTime(Player& player) {
  player.record()["_userstage"]["_elite_reset_time"] = player.now();
}

// Trial stages

int getActTimes(const Player& player, int group) {
  std::optional<Message> record = actRecord(player, group);
  // A count from an earlier day reads as 0, so trial counts need no daily clearing.
  if (!record || player.dayTurned((*record)["_last_change"].integer())) return 0;
  return (*record)["_frequency"].int32();
}

std::int64_t getActcd(const Player& player, int group) {
  std::optional<Message> record = actRecord(player, group);
  return record ? (*record)["_last_change"].integer() : 0;
}

void addActTimes(Player& player, int group, int n) {
  // Must come before `_last_change` is stamped, since getActTimes tells by the old time whether
  // the day has turned. After 3 entries yesterday, one more gives 1; with the stamp first it would
  // give 4.
  int times = getActTimes(player, group) + n;
  std::optional<Message> record = actRecord(player, group);
  if (!record) record = player.record()["_userstage"]["_act_daily_record"].add();
  (*record)["_id"] = group;
  (*record)["_frequency"] = times;
  (*record)["_last_change"] = player.now();
}

bool isActOpen(const Player& player, int group) {
  constexpr ColumnName weekdays[] = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                     "Friday", "Saturday", "Sunday"};
  const std::int64_t now = player.now();
  // A column for each such day; none is in this table yet.
  const DataRow* openings = getDataTable("DailyActivity")->row("open_all_exercise");
  // A 1 in the column of this game day opens the group whatever the weekday.
  if (openings && openings->optional(getGameDayKey(now)).integer() == 1) return true;
  // The index needs weekdays from 1 for Monday to 7 for Sunday.
  return lookupDataTable("ActStageGroup", weekdays[serverDate(getGameTime(now)).weekday - 1], group).flag();
}

bool mayEnterAct(const Player& player, int group) {
  const DataRow* row = getDataTable("ActStageGroup")->row(group);
  // The row is tested first because the later terms read it. With a `DailyLimit` of 5, a count of
  // 4 still lets the player in. `CD` runs from the last entry, and a group without a record
  // measures from time 0.
  return row && isActOpen(player, group) && getActTimes(player, group) < row->integer("DailyLimit") &&
         player.now() - getActcd(player, group) >= row->integer("CD");
}

std::int64_t getActResetTime(const Player& player) {
  return player.record()["_userstage"]["_act_reset_time"].integer();
}
void refreshActResetTime(Player& player) {
  player.record()["_userstage"]["_act_reset_time"] = player.now();
}

// Loots

std::vector<Loot> getStageLootOfMonster(const Player& player, int wave, int monster) {
  std::vector<Loot> loots;
  for (std::int64_t word : player.loots) {
    LootWord loot(word);
    if (loot.wave == wave && loot.monster == monster) loots.push_back(lootOf(loot.item));
  }
  return loots;
}

std::vector<Loot> getHpLootOfMonster(Player& player, int wave, int monster, double lost, double previous) {
  std::vector<Loot> loots;
  for (HpLoot& boss : player.hpLoots) {
    if (boss.wave != wave || boss.monster != monster) continue;
    for (HpLoot::Entry& entry : boss.entries) {
      // Losses are percentages and thresholds are thousandths, hence the factor 10. A hit that
      // takes the loss from 20 to 35 gives the entries strictly between 200 and 350, such as one
      // at 300.
      if (entry.given || previous * 10 >= entry.perMille || entry.perMille >= lost * 10) continue;
      // Keeps the entry from dropping again and lets getStageLoots include it.
      entry.given = true;
      for (int item : entry.items) loots.push_back(lootOf(item));
    }
  }
  return loots;
}

std::vector<Loot> getStageLoots(const Player& player) {
  std::vector<Loot> loots;
  for (std::int64_t word : player.loots) loots.push_back(lootOf(LootWord(word).item));
  for (const HpLoot& boss : player.hpLoots) {
    for (const HpLoot::Entry& entry : boss.entries) {
      if (!entry.given) continue;
      for (int item : entry.items) loots.push_back(lootOf(item));
    }
  }
  return loots;
}

HpLoot readHpLoot(const Message& message) {
  // The place is packed like a loot word, of which only wave and monster are used here.
  LootWord place(message["_monster_info"].integer());
  HpLoot loot{place.wave, place.monster, {}};
  for (const Message& entry : message["_loots"].records()) {
    std::vector<std::int64_t> items = entry["_items"].integers();
    loot.entries.push_back({entry["_per"].number(), {items.begin(), items.end()}, false});
  }
  return loot;
}

// Rewards

void takeStageExp(Player& player, int stage) {
  player.addExp(stageProfile(stage)->exp, "battle");
}

std::int64_t raidGold(const Player& player, std::int64_t damage) {
  constexpr std::int64_t damageForGold = 10;
  const double bonus = lookupDataTable("VIP", "Raid Gold Bonus", player.vipLevel()).number(1);
  // The whole-number division comes before the bonus: 1239 damage make 123, and a bonus of 1.5
  // turns that into 184.
  return static_cast<std::int64_t>(static_cast<double>(damage / damageForGold) * bonus);
}

void takeStageReward(Player& player, int stage, std::optional<int> stars, const std::vector<HeroPtr>& heroes,
                     const std::vector<Loot>& loots) {
  player.addMoney(stageProfile(stage)->money);
  takeStageExp(player, stage);
  if (!heroes.empty()) {
    // Hired heroes count in the divisor: 100 experience among three heroes is 33 each, and a hired
    // one's 33 go to nobody. The test for an empty list prevents a division by zero.
    int share = stageProfile(stage)->heroExp / static_cast<int>(heroes.size());
    for (const HeroPtr& hero : heroes) {
      if (!hero->mercenaryData) hero->addExp(player, share);
    }
  }
  for (const Loot& loot : loots) player.addGood(loot.id);
  if (stars) setStageStars(player, stage, *stars);
}

}  // namespace qv
