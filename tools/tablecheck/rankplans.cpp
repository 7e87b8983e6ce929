// The rules of hero_equip: the six items that each hero needs at each rank.

#include <algorithm>
#include <map>
#include <set>

#include "check.h"
#include "core/text.h"
#include "tables/battletables.h"
#include "tables/items.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

// Must equal the number of entries in qualities, which is indexed by rank - 1.
constexpr int rankCount = 12;
// Slot 6 holds shoes from the second rank on: simple ones first, these two in the end.
constexpr int simpleShoes = 112, flyingShoes = 247, lateShoes = 422;

// The simple shoes count by their ID alone; other items count by the category of their row in
// equipcraft. An item without such a row is not taken for shoes.
bool areShoes(int id) {
  const DataRow* recipe = getDataTable("equipcraft")->row(id);
  return id == simpleShoes || (recipe && recipe->text("Category") == "EQUIP.SHOE");
}

// Qualities that a rank names, and the best that each of its rows holds.
struct RankQuality {
  // Each item's quality must lie from lowest to highest, while best is what the finest item of the
  // row should reach.
  int lowest, highest, best;
};
// The first entry is for rank 1. Rank 7 allows qualities up to 5 but expects a best of 4;
// checkItemsOf lets a best of 5 pass there too.
const RankQuality qualities[] = {{1, 1, 1}, {1, 2, 2}, {1, 3, 3}, {1, 3, 3}, {1, 3, 3}, {1, 4, 4},
                                 {1, 5, 4}, {1, 5, 5}, {1, 5, 5}, {1, 5, 5}, {3, 6, 6}, {4, 6, 6}};

// A row of the table with its items.
struct Plan {
  const DataRow* row;
  int hero, rank;
  // Holds an entry for each slot, even 0 or an unknown ID, so that a position here can be turned
  // into a column name.
  std::vector<int> ids;               // by slot, from 0
  // May be shorter than ids, so a position in it says nothing about the slot.
  std::vector<const DataRow*> items;  // those that are named

  // The column in which an item stands.
  std::string column(int id) const {
    // Finds the first slot with this item: if ids begins with 103, 112, then 112 gives "Equip2
    // ID". An item that fills two slots is reported at the first of them. The ID must be one of
    // the plan's own.
    const auto slot = std::find(ids.begin(), ids.end(), id) - ids.begin();
    return "Equip" + std::to_string(slot + 1) + " ID";
  }
  std::map<int, int> counts() const {
    std::map<int, int> counts;
    for (int id : ids) {
      // Empty slots are left out, so that they count neither as repeats nor as items kept from the
      // rank before.
      if (id) ++counts[id];
    }
    return counts;
  }
};

std::vector<Plan> readPlans(Report& report) {
  std::vector<Plan> plans;
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    const int hero = unit->integer("ID");
    // Only units with an ID below 100 need plans; for others the loop ends before its first turn.
    for (int rank = 1; hero < 100 && rank <= rankCount; ++rank) {
      Plan plan{getDataTable("hero_equip")->row(hero, rank), hero, rank, {}, {}};
      if (!plan.row) {
        report.mistake("hero_equip", "Hero_ID " + std::to_string(hero) + ", Quality " + std::to_string(rank),
                       "is missing");
        // The missing rank leaves a gap in the list. If rank 5 is missing, checkAdvance compares
        // rank 6 with rank 4.
        continue;
      }
      for (int slot = 1; slot <= qv::equipSlots; ++slot) {
        const std::string column = "Equip" + std::to_string(slot) + " ID";
        const int id = plan.row->integer(column);
        const DataRow* item = getDataTable("equip")->row(id);
        // Added even when the item is unknown, because checkShoes and checkLateRanks read fixed
        // positions in ids.
        plan.ids.push_back(id);
        if (item) plan.items.push_back(item);
        // An empty slot is allowed in one place only, Equip1 at rank 12. Any other ID must have a
        // row in equip.
        report.expect(id == 0 ? slot == 1 && rank == rankCount : item != nullptr, *plan.row, column,
                      "there is no item " + std::to_string(id) + " in equip.csv");
      }
      plans.push_back(std::move(plan));
    }
  }
  // Each plan stands for one row that was found, so a larger table has rows that no hero and rank
  // above asked for.
  report.expect(plans.size() == getDataTable("hero_equip")->rows().size(), "hero_equip", "",
                "has rows of heroes that Unit.csv does not have");
  return plans;
}

void checkItemsOf(Report& report, const Plan& plan) {
  const RankQuality& quality = qualities[plan.rank - 1];
  // Stays 0 if the row names no known item, and then the last check of this function reports it.
  int best = 0;
  for (const DataRow* item : plan.items) {
    const int id = item->integer("Item_ID"), value = item->integer("Quality");
    report.expect(isGear(*item) && !item->flag("Hide") && !item->flag("Invisible"), *plan.row,
                  plan.column(id), "nobody can wear item " + std::to_string(id));
    report.expect(value >= quality.lowest && value <= quality.highest, *plan.row, plan.column(id),
                  "item " + std::to_string(id) + " has the quality " + std::to_string(value) +
                      "; this rank needs " + std::to_string(quality.lowest) + " to " +
                      std::to_string(quality.highest));
    best = std::max(best, value);
  }
  // Two ranks may miss the usual best: rank 3 may stop at 2 instead of 3, and rank 7 may reach 5
  // instead of 4.
  const bool modest = plan.rank == 3 && best == 2, early = plan.rank == 7 && best == 5;
  report.expect(
      best == quality.best || modest || early, *plan.row,
      "its best item has the quality " + std::to_string(best) + ", not " + std::to_string(quality.best));
}

void checkShoes(Report& report, const Plan& plan) {
  // Ranks 3 to 8 are not listed: there any shoes will do, as the next check says.
  const std::map<int, int> shoes = {
      {2, simpleShoes}, {9, flyingShoes}, {10, flyingShoes}, {11, lateShoes}, {12, lateShoes}};
  if (const auto these = shoes.find(plan.rank); these != shoes.end())
    report.equal(*plan.row, "Equip6 ID", these->second, "the shoes of this rank");
  // Position 5 is the column Equip6. Rank 1 is left out, as it must have no shoes at all.
  report.expect(plan.rank == 1 || areShoes(plan.ids[5]), *plan.row, "Equip6 ID",
                "item " + std::to_string(plan.ids[5]) + " should be shoes");
  // The other direction: shoes in the first five slots are a mistake at every rank, and at rank 1
  // also in the sixth.
  for (int slot = 0; slot < qv::equipSlots; ++slot) {
    const int id = plan.ids[slot];
    report.expect((plan.rank > 1 && slot == 5) || !areShoes(id), *plan.row, plan.column(id),
                  "item " + std::to_string(id) + " are shoes; these belong into Equip6, from rank 2 on");
  }
}

// What only heroes of one main attribute wear.
void checkType(Report& report, const Plan& plan) {
  const std::map<int, std::string> everywhere = {{204, "STR"}, {205, "AGI"}, {206, "INT"}};
  // These count only from rank 3 on; at ranks 1 and 2 a hero of any attribute may wear them.
  const std::map<int, std::string> late = {{103, "AGI"}, {119, "AGI"}, {172, "AGI"}, {201, "AGI"},
                                           {220, "AGI"}, {350, "AGI"}, {173, "INT"}};
  // The row is there, since readPlans took the hero's ID from this same table.
  const std::string& attribute = getDataTable("Unit")->row(plan.hero)->text("Main Attrib");
  for (int id : plan.ids) {
    auto found = everywhere.find(id);
    if (found == everywhere.end() && plan.rank > 2) {
      found = late.find(id);
      if (found == late.end()) continue;
    }
    if (found == everywhere.end()) continue;
    report.expect(
        found->second == attribute, *plan.row, plan.column(id),
        "item " + std::to_string(id) + " is for " + found->second + " heroes; this one has " + attribute);
  }
}

// The last two ranks follow one pattern for all heroes.
void checkLateRanks(Report& report, const Plan& plan) {
  // The IDs 391 to 422 are kept for the last two ranks. Empty slots, with ID 0, pass.
  if (plan.rank < 11) {
    for (int id : plan.ids) {
      report.expect(id < 391 || id > lateShoes, *plan.row, plan.column(id),
                    "item " + std::to_string(id) + " is for the ranks 11 and 12");
    }
    return;
  }
  if (plan.rank == 11) {
    report.choice(*plan.row, "Equip1 ID", {"406", "408", "412", "413", "418"});
    report.choice(*plan.row, "Equip2 ID", {"391", "392", "393"});
    return;
  }
  report.choice(*plan.row, "Equip2 ID", {"405", "409", "414", "416", "417", "421"});
  // Equip2 holds the item whose level the whole row must ask for. It can be null when the ID is
  // unknown, which readPlans has already reported.
  const DataRow* leading = getDataTable("equip")->row(plan.ids[1]);
  if (leading)
    report.equal(*plan.row, "LvReq", (*leading)["Level Requirement"],
                 "the level of item " + std::to_string(plan.ids[1]));
}

// An item may fill two slots, three at the very first ranks.
void checkRepeats(Report& report, const Plan& plan) {
  for (const auto& [id, count] : plan.counts()) {
    // Three copies of an item pass at rank 2 and are reported at rank 3.
    const int most = plan.rank <= 2 ? 3 : 2;
    report.expect(count <= most, *plan.row, plan.column(id),
                  "item " + std::to_string(id) + " fills " + std::to_string(count) + " slots; " +
                      std::to_string(most) + " are allowed");
  }
}

// An advance always asks for new items, and for nearly all new ones at the end.
void checkAdvance(Report& report, const Plan& before, const Plan& plan) {
  // Compares how often each item occurs, not where, so the same six items in other slots still
  // count as no advance.
  report.expect(before.counts() != plan.counts(), *plan.row, "asks for the same items as the rank before");
  for (const auto& [id, count] : plan.counts()) {
    if (!before.counts().contains(id)) continue;
    // Below rank 11 items may stay as long as something changes. After that one item may stay at
    // each step: 348 from rank 10 to 11, and the late shoes from rank 11 to 12.
    bool kept = plan.rank == 11 && id == 348;
    report.expect(plan.rank < 11 || kept || (plan.rank == 12 && id == lateShoes), *plan.row, plan.column(id),
                  "item " + std::to_string(id) + " is worn at the rank before; this one needs new items");
  }
}

// Somebody wears each piece of gear, or something is made of it.
void checkUse(Report& report, const std::vector<Plan>& plans) {
  std::set<int> worn;
  for (const Plan& plan : plans) worn.insert(plan.ids.begin(), plan.ids.end());
  for (const DataRow* item : getDataTable("equip")->rows()) {
    const int id = item->integer("Item_ID");
    // Items that are no gear, or are hidden, need no use. For the others either a place in a plan
    // or a product made of them is enough.
    report.expect(!isGear(*item) || worn.contains(id) || item->flag("Hide") || !qv::productsOf(id).empty(),
                  *item, "no hero wears it by hero_equip.csv, and nothing is made of it");
  }
}

}  // namespace

void checkRankPlans(Report& report) {
  std::vector<Plan> plans = readPlans(report);
  for (size_t i = 0; i < plans.size(); ++i) {
    const Plan& plan = plans[i];
    checkItemsOf(report, plan);
    checkShoes(report, plan);
    checkType(report, plan);
    checkLateRanks(report, plan);
    checkRepeats(report, plan);
    // The plans stand hero by hero with rising ranks, so the entry before is the earlier rank,
    // unless a new hero begins here.
    if (i && plans[i - 1].hero == plan.hero) checkAdvance(report, plans[i - 1], plan);
  }
  checkUse(report, plans);
}
