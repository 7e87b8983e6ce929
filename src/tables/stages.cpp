/*
 * Reads stages and guild raids from their tables into typed records and hands them out by id. Each
 * kind has one cache, filled at the first look-up and again when the table has become another
 * object. An unknown id gives a shared empty record, so the result is never null, and callers tell
 * a miss by its id.
 */
#include "tables/stages.h"

#include "tables/records.h"

namespace qv {

namespace {

void readStage(const DataRow& row, int& id, StageProfile& stage) {
  // The map's key and the id in the record are one number. The map keeps the first record under a
  // key, so a second row with the same id changes nothing.
  id = stage.id = row.integer("Stage ID");
  stage.name = row.text("Stage Name");
  stage.description = row.text("description");
  stage.chapter = row.integer("Chapter ID");
  stage.group = row.integer("Stage Group");
  stage.keyStage = row.flag("Key Stage");
  stage.waves = row.integer("Waves");
  stage.monsterLevel = row.integer("Monster Level", 1);
  stage.unlockLevel = row.integer("Unlock Level");
  stage.vitalityCost = row.integer("Vitality Cost");
  stage.vitalityReturn = row.integer("Vit Return");
  stage.dailyLimit = row.integer("Daily Limit");
  stage.exp = row.integer("Exp Reward");
  stage.money = row.integer("Money Reward");
  stage.heroExp = row.integer("Heroexp Reward");
  // Columns count from 1 and the array from 0: "UI reward1" fills the first place and "UI reward7"
  // the last.
  for (size_t i = 0; i < stage.rewards.size(); ++i)
    stage.rewards[i] = row.integer("UI reward" + std::to_string(i + 1));
}

void readRaid(const DataRow& row, int& id, RaidProfile& raid) {
  id = raid.id = row.integer("Raid ID");
  raid.name = row.text("Display Name");
  raid.icon = row.text("Icon");
  raid.chapter = row.integer("Chapter ID");
  raid.firstStage = row.integer("Begin Stage ID");
  raid.stages = row.integer("Stages Count");
  raid.cost = row.integer("Guild Active Cost");
  raid.fastReward = row.integer("Fast Complete Extra Reward");
  for (size_t i = 0; i < raid.specialLoots.size(); ++i)
    raid.specialLoots[i] = row.integer("Special Loot " + std::to_string(i + 1) + " ID");
}

}  // namespace

std::shared_ptr<const StageProfile> stageProfile(int id) {
  static TableRecords<int, StageProfile> stages("Stage", readStage);
  return stages.get(id);
}

std::shared_ptr<const RaidProfile> raidProfile(int id) {
  static TableRecords<int, RaidProfile> raids("Raid", readRaid);
  return raids.get(id);
}

}  // namespace qv
