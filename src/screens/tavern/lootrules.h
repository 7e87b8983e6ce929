#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/value.h"
#include "player/tavern.h"
#include "view/resources.h"

// How the window of a draw shows what came out: in which order, where, and what deserves a flash.
namespace qv::ui {

// An item, a hero, or so much of a currency: "Gold" or "Diamond".
struct Loot {
  int id = 0;
  int amount = 1;
  std::string currency = "";

  // What icons and cards take.
  Value what() const { return currency.empty() ? Value(id) : Value(currency); }
  // The hero that it stands for.
  std::optional<int> hero() const { return currency.empty() ? isHero({id, amount}) : std::nullopt; }
};

// Out of the item words of a draw.
std::vector<Loot> lootsOf(const std::vector<std::int64_t>& words);

// By lot, but a hero before the soul stones that further copies of him have turned into.
void throwLoots(std::vector<Loot>& loots);

// What a window shows: "bronze", "silver", "gold" and "magic" are the tavern's boxes, "starshop" is that of
// the star trader.
struct LootKind {
  std::string type;
  std::string boxType = "";  // which of the trader's: "stone_green", "stone_blue" or "stone_purple"
  bool ten = false;
  bool activity = false;  // rewards of an event, and no draw

  bool magic() const { return type == "magic"; }
  bool starshop() const { return type == "starshop"; }
};

// Where one of so many stands, counted from 0.
Point getLootPos(const LootKind& kind, int index, int count);

// The quality of the flash around it; 0 for none.
int burstQuality(const LootKind& kind, const Loot& loot);

}  // namespace qv::ui
