/*
 * Tracks how a player has used each tavern box and looks up what draws cost. Questions go through
 * knownRecord and treat a missing record as a box never used; changes go through getTavernRecord,
 * which creates it. A free draw needs both a remaining count and an elapsed cooldown, and
 * useFreeTavern updates the two together. Box names must be among those in `boxes`, since boxOf
 * throws on others.
 */
#include "player/tavern.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/datatable.h"
#include "core/packing.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"

namespace qv {

using namespace parameter;

namespace {

struct Box {
  std::string_view name, color, row;  // its name, that in the player's record, and that in the table
  int freeDraws;
  int cooldown;
};
// The order matters: tavernBoxType numbers the boxes by their place here, from 1 for bronze to 4
// for magic.
constexpr std::array<Box, 4> boxes = {
    {{"bronze", "green", "Bronze", tavern_bronze_chance, tavern_bronze_cd},
     {"silver", "blue", "Silver", tavern_silver_chance, tavern_silver_cd},
     {"gold", "purple", "Gold", tavern_gold_chance, tavern_gold_cd},
     {"magic", "magicsoul", "MagicSoul", tavern_magic_chance, tavern_magic_cd}}};

// Returns a reference into `boxes` itself, not a copy; tavernBoxType needs that to work out the
// place.
const Box& boxOf(std::string_view name) {
  auto found = std::find_if(boxes.begin(), boxes.end(), [&](const Box& box) { return box.name == name; });
  if (found == boxes.end()) throw std::runtime_error("no tavern box " + std::string(name));
  return *found;
}

std::optional<Message> knownRecord(const Player& player, const Box& box) {
  for (const Message& record : player.record()["_tavern_record"].records()) {
    // A record may carry either the name or the colour of its box. getTavernRecord writes the
    // colour.
    if (record["_box_type"] == box.name || record["_box_type"] == box.color) return record;
  }
  return std::nullopt;
}

// Throws when the table has no such row, so callers can use the result without a test.
const DataRow& rowOf(std::string_view name, bool ten) {
  const DataRow* row = getDataTable("TavernType")->row(boxOf(name).row, ten ? "true" : "false", "false", 0);
  if (!row) throw std::runtime_error("TavernType has no draws from the box " + std::string(name));
  return *row;
}

// Single draw made, ten draw made.
std::array<int, 2> firstDraws(const Message& record) {
  return splitbits(record["_has_first_draw"].integer(), 16, 16);
}

}  // namespace

Message getTavernRecord(Player& player, std::string_view name) {
  const Box& box = boxOf(name);
  if (std::optional<Message> record = knownRecord(player, box)) return *record;
  Message record = player.record()["_tavern_record"].add();
  record["_box_type"] = box.color;
  record["_left_cnt"] = 0;
  record["_last_get_time"] = 0;
  record["_has_first_draw"] = 0;
  return record;
}

int getTavernLeftTimes(const Player& player, std::string_view name) {
  const Box& box = boxOf(name);
  std::optional<Message> record = knownRecord(player, box);
  // The stored count holds only for the day of the last free draw; on a later day the full number
  // is back without any write.
  if (!record || player.dayTurned((*record)["_last_get_time"].integer())) return box.freeDraws;
  return (*record)["_left_cnt"].int32();
}

void useFreeTavern(Player& player, std::string_view name) {
  // Must be worked out before the time is stamped, or an earlier day's count would pass for
  // today's. With 5 draws a day and 0 left yesterday, this gives 4.
  int left = std::max(getTavernLeftTimes(player, name) - 1, 0);
  Message record = getTavernRecord(player, name);
  record["_left_cnt"] = left;
  record["_last_get_time"] = player.now();
}

std::int64_t tavernCooldown(const Player& player, std::string_view name) {
  const Box& box = boxOf(name);
  std::optional<Message> record = knownRecord(player, box);
  std::int64_t last = record ? (*record)["_last_get_time"].integer() : 0;
  // With a cooldown of 300 and a draw 100 seconds ago, 200 remain. A box never used measures from
  // time 0.
  return box.cooldown - (player.now() - last);
}

bool isTavernFree(const Player& player, std::string_view box) {
  if (box == "magic" && !playerlimit::checkAreaUnlock(player, "Magic Soul Box")) return false;
  return getTavernLeftTimes(player, box) > 0 && tavernCooldown(player, box) <= 0;
}

bool isFirstTavern(const Player& player, std::string_view name, bool ten) {
  std::optional<Message> record = knownRecord(player, boxOf(name));
  // The single draw and the ten draw are remembered apart, so making one leaves the other still to
  // come.
  return !record || firstDraws(*record)[ten ? 1 : 0] == 0;
}

void refreshFirstTavern(Player& player, std::string_view name, bool ten) {
  Message record = getTavernRecord(player, name);
  std::array<int, 2> made = firstDraws(record);
  made[ten ? 1 : 0] = 1;
  // Packs both halves in the order in which firstDraws splits them, keeping the one that was not
  // changed.
  record["_has_first_draw"] = makebits(16, made[0], 16, made[1]);
}

TavernCost getTavernCost(std::string_view name, bool ten) {
  // The magic box is read from its ten-draw row whatever `ten` says.
  const DataRow& row = rowOf(name, ten || name == "magic");
  return {row.text("Cost Type") == "Gold", row.integer("Cost")};
}

int getTavernRank(std::string_view name) {
  return rowOf(name, true).integer("Exhibition Rank");
}

int tavernBoxType(std::string_view name) {
  // The distance from the start of the array is the index: silver is at 1 and gives 2.
  return static_cast<int>(&boxOf(name) - boxes.data()) + 1;
}

// Fragments stand for a hero only when they combine into one and their amount equals `Convert
// Fragments` in some row of `HeroStars`. If a row says 30, then 30 fragments give the hero and 29
// give nothing.
std::optional<int> isHero(const ItemAmount& reward) {
  if (itemType(reward.id) == "hero") return reward.id;
  const auto composition = compositionWith(reward.id);
  if (!composition || itemType(composition->product) != "hero") return std::nullopt;
  const auto& stars = getDataTable("HeroStars")->rows();
  const bool converted = std::any_of(stars.begin(), stars.end(), [&](const DataRow* row) {
    return row->integer("Convert Fragments") == reward.amount;
  });
  return converted ? std::optional(composition->product) : std::nullopt;
}

}  // namespace qv
