/*
 * Turns the item words of a draw into loots and decides their order, their places and their flash.
 * It works on plain values and touches no node. Only throwLoots changes the list it is given, so
 * it has to run before an index is used for a place or an icon.
 */
#include "screens/tavern/lootrules.h"

#include <array>
#include <utility>

#include "core/datatable.h"
#include "core/random.h"
#include "player/stages.h"
#include "tables/items.h"

namespace qv::ui {

namespace {

constexpr int bestQuality = 6;

// Rows fill from the left and go down: with 5 columns from (190, 250), index 6 stands at (290,
// 145).
Point gridPlace(Point first, int columns, int index) {
  return first + Point{100.0 * (index % columns), -105.0 * (index / columns)};
}

// The lowest quality with a flash.
int leastQuality(const LootKind& kind) {
  if (!kind.starshop()) return getTavernRank(kind.type);
  if (kind.activity) return 1;
  const int row = kind.boxType == "stone_green" ? 8 : kind.boxType == "stone_blue" ? 9 : 10;
  return lookupDataTable("TavernBoxType", "Exhibition Rank", row, 1).integer();
}

}  // namespace

std::vector<Loot> lootsOf(const std::vector<std::int64_t>& words) {
  std::vector<Loot> loots;
  for (std::int64_t word : words) {
    const ItemAmount item = analyzeItem(word);
    loots.push_back({item.id, item.amount});
  }
  return loots;
}

void throwLoots(std::vector<Loot>& loots) {
  const int count = static_cast<int>(loots.size());
  if (count < 2) return;
  generalRandom().initSeed();
  for (int i = 0; i < count; ++i) std::swap(loots[i], loots[generalRandom().between(i, count - 1)]);
  // Sorts the entries of one hero by amount within the slots that the shuffle gave them: amounts
  // 18 and 1 become 1 and 18. Other loots keep their places.
  for (int i = 0; i < count; ++i) {
    const auto hero = loots[i].hero();
    for (int j = i + 1; hero && j < count; ++j) {
      if (loots[j].amount < loots[i].amount && loots[j].hero() == hero) std::swap(loots[i], loots[j]);
    }
  }
}

Point getLootPos(const LootKind& kind, int index, int count) {
  // Around the middle of the magic circle.
  constexpr std::array<Point, 7> ring = {
      {{-105, 95}, {105, 95}, {215, 10}, {100, -95}, {-100, -95}, {-215, 10}, {0, 0}}};
  constexpr int wideColumns = 7;
  const size_t room = kind.magic() ? ring.size() : kind.starshop() ? 6 : 10;
  // More loots than the layout has room for take the wide grid. This also keeps index inside the
  // ring below.
  if (static_cast<size_t>(count) > room) return gridPlace({100, 330}, wideColumns, index);
  if (kind.magic()) return Point{400, 280} + ring[index];
  if (kind.starshop()) return gridPlace({305, 250}, 3, index);
  return gridPlace(kind.ten ? Point{190, 250} : Point{400, 200}, 5, index);
}

int burstQuality(const LootKind& kind, const Loot& loot) {
  if (!loot.currency.empty()) return 0;
  if (itemType(loot.id) == "hero") return bestQuality;
  const auto item = itemProfile(loot.id);
  if (!item) return 0;
  const bool always = kind.magic() || kind.starshop();
  // Soul stones skip the threshold here; in the other boxes they must reach it like any item.
  if (item->category == ItemCategory::SOUL_STONE && always) return bestQuality;
  return item->quality >= leastQuality(kind) ? item->quality : 0;
}

}  // namespace qv::ui
