/*
 * Holds the kinds of treasure as typed records, to be had one by one or as a whole map in the
 * order of their ids. Both ways go through one cache, so they agree with each other as long as the
 * table stays the same object.
 */
#include "tables/treasures.h"

#include "tables/records.h"

namespace qv {

namespace {

void readTreasure(const DataRow& row, int& id, TreasureProfile& treasure) {
  id = treasure.id = row.integer("Treasure ID");
  treasure.name = row.text("Display Name");
  treasure.picture = row.text("Picture");
  treasure.yield = row.text("Produce Type");
  treasure.item = row.integer("Produce ID");
  treasure.speed = row.number("Priduce Speed Per Minute");
  treasure.storage = row.number("Storage Amount");
  treasure.lootRatio = row.number("Loot Ratio");
  treasure.places = row.integer("Max Player", 1);
  treasure.stage = row.integer("PVP Stage ID");
  treasure.prepareTime = row.integer("Prepare Time");
  treasure.teamLevel = row.integer("Level Requirement");
  treasure.weight = row.integer("Prob Weight");
  treasure.leastEnergy = row.integer("Enemy Energy Min");
  treasure.mostEnergy = row.integer("Enemy Energy Max");
  // The size of the array sets how many columns are read, here "Wild ID 1" to "Wild ID 3", each a
  // list of its own.
  for (size_t i = 0; i < treasure.wildTeams.size(); ++i)
    treasure.wildTeams[i] = row.texts("Wild ID " + std::to_string(i + 1));
  treasure.foundWithMonsters = row.text("Wild Text");
  treasure.foundWithPlayers = row.text("Player Text");
}

TableRecords<int, TreasureProfile>& records() {
  static TableRecords<int, TreasureProfile> treasures("ExcavateTreasure", readTreasure);
  return treasures;
}

}  // namespace

std::shared_ptr<const TreasureProfile> treasureProfile(int id) {
  return records().get(id);
}

// The map is a snapshot: once the table has been read again, the next call gives another map and
// the old one lives on with its holder. An id without a row is absent from it.
std::shared_ptr<const std::map<int, TreasureProfile>> treasureProfiles() {
  return records().all();
}

}  // namespace qv
