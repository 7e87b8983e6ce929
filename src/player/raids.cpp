/*
 * Keeps the player's Raids in step with the server's answers and works out what follows from them.
 * takeQuery replaces the whole list, takeOpening and takeEnd add or replace single raids through
 * keep, and takeStart uses up an entry. The questions at the end read that same list, so their
 * answers are as recent as the last message taken.
 */
#include "player/raids.h"

#include <algorithm>

#include "core/datatable.h"
#include "player/guilds.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace qv::raids {

namespace {

OpenRaid readRaid(const Message& summary) {
  const auto number = [&](FieldName field) { return summary[field].int32(); };
  OpenRaid raid;
  raid.id = number("_id");
  raid.stageId = number("_stage_id");
  raid.progress = number("_stage_progress");
  raid.leftTime = number("_left_time");
  raid.RaidProgress = number("_progress");
  raid.startTime = summary["_start_time"].integer();
  // The presence of the field decides, whatever its value.
  raid.fighting = summary.has("_battle_user_id");
  return raid;
}

OpenRaid freshRaid(const Player& player, int id, int entries) {
  OpenRaid raid;
  raid.id = id;
  raid.stageId = raidProfile(id)->firstStage;
  raid.leftTime = entries;
  raid.startTime = player.now();
  return raid;
}

// Replaces the raid with the same id in place, so its position stays, and appends one that is new.
void keep(Raids& raids, const OpenRaid& raid) {
  const auto known = std::find_if(raids.open.begin(), raids.open.end(),
                                  [&](const OpenRaid& one) { return one.id == raid.id; });
  known == raids.open.end() ? raids.open.push_back(raid) : void(*known = raid);
}

}  // namespace

std::string queueName(int priority) {
  return "type" + std::to_string(priority);
}

int priorityOf(std::string_view name) {
  for (int priority = 1; priority <= priorities; ++priority) {
    // Names are compared whole, so "type6" or "type01" gives 0.
    if (name == queueName(priority)) return priority;
  }
  return 0;
}

int entriesInAll(const Player& player) {
  return lookupDataTable("VIP", "Raid Enter Times", player.vipLevel()).integer();
}

std::int64_t secondsLeft(const OpenRaid& raid, std::int64_t now) {
  // Opened at 1000 and asked at 605000, a raid has 800 seconds left; after its end the result
  // stays 0.
  return std::max<std::int64_t>(0, raid.startTime + guildInstanceTime - now);
}

const OpenRaid* Raids::raid(int id) const {
  const auto found =
      std::find_if(open.begin(), open.end(), [&](const OpenRaid& one) { return one.id == id; });
  // Points into the vector, so it must not be kept across a call that adds to the list or clears
  // it.
  return found == open.end() ? nullptr : &*found;
}

Raids& own(Player& player) {
  return player.remembered<Raids>();
}

int lastRaid() {
  int last = 0;
  while (raidProfile(last + 1)->id != 0 && raidProfile(last + 1)->chapter <= parameter::MaxChapter) ++last;
  return last;
}

void takeQuery(Player& player, const Message& query) {
  Raids& raids = own(player);
  raids.currentInstanceId = std::min(query["_current_raid_id"].int32(), lastRaid());
  raids.open.clear();
  for (const Message& summary : query["_summary"].records()) raids.open.push_back(readRaid(summary));
}

void takeOpening(Player& player, const Message& opening) {
  const int id = opening["_raid_id"].int32();
  guilds::own(player).vitality -= raidProfile(id)->cost;
  keep(own(player), freshRaid(player, id, opening["_left_time"].int32()));
}

void takeStart(Player& player, const Message& start) {
  for (OpenRaid& raid : own(player).open) {
    if (raid.id == start["_raid_id"].integer()) --raid.leftTime;
  }
}

bool takeEnd(Player& player, int foughtStage, const Message& summary) {
  Raids& raids = own(player);
  const OpenRaid now = readRaid(summary);
  const bool complete = now.RaidProgress == wholePercent;
  keep(raids, now);
  const int next = now.id + 1;
  // A next raid that is already in the list is left alone, as a fresh one would reset its progress
  // and entries.
  if (complete && next <= lastRaid() && !raids.raid(next)) {
    raids.currentInstanceId = std::max(raids.currentInstanceId, next);
    keep(raids, freshRaid(player, next, entriesInAll(player)));
  }
  // Completion counts by itself, so the answer doesn't depend on the summary naming another stage
  // after the last one.
  return complete || now.stageId != foughtStage;
}

const OpenRaid* getInstanceInfo(Player& player, int chapter) {
  for (const OpenRaid& raid : own(player).open) {
    if (raidProfile(raid.id)->chapter == chapter) return &raid;
  }
  return nullptr;
}

bool isCurrentStageId(Player& player, int stageId) {
  const auto& open = own(player).open;
  return std::any_of(open.begin(), open.end(), [&](const OpenRaid& raid) {
    // A finished raid stays in the list but no longer counts as being at its stage.
    return raid.stageId == stageId && raid.RaidProgress != wholePercent;
  });
}

}  // namespace qv::raids
