// The rules of hero_equip: the six items that each hero needs at each rank.

#include <cmath>
#include <map>
#include <set>

#include "check.h"
#include "tables/battletables.h"
#include "tables/items.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

constexpr int rankCount = 12;
// Slot 6 holds shoes from the second rank on: simple ones first, these two in the end.
constexpr int simpleShoes = 112, flyingShoes = 247, lateShoes = 422;

bool areShoes(int id) {
  const DataRow* recipe = getDataTable("equipcraft")->row(id);
  return id == simpleShoes || (recipe && recipe->text("Category") == "EQUIP.SHOE");
}

// Qualities that a rank names, and the best that each of its rows holds.
struct RankQuality {
  int lowest, highest, best;
};
const RankQuality qualities[] = {{1, 1, 1}, {1, 2, 2}, {1, 3, 3}, {1, 3, 3}, {1, 3, 3}, {1, 4, 4},
                                 {1, 5, 4}, {1, 5, 5}, {1, 5, 5}, {1, 5, 5}, {3, 6, 6}, {4, 6, 6}};

// A row of the table with its items.
struct Plan {
  const DataRow* row;
  int hero, rank;
  std::vector<int> ids;               // by slot, from 0
  std::vector<const DataRow*> items;  // those that are named

  std::string place() const { return std::to_string(hero) + ", " + std::to_string(rank); }
  std::map<int, int> counts() const {
    std::map<int, int> counts;
    for (int id : ids) {
      if (id) ++counts[id];
    }
    return counts;
  }
};

std::vector<Plan> readPlans(Report& report) {
  std::vector<Plan> plans;
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    const int hero = unit->integer("ID");
    for (int rank = 1; hero < 100 && rank <= rankCount; ++rank) {
      Plan plan{getDataTable("hero_equip")->row(hero, rank), hero, rank, {}, {}};
      if (!plan.row) {
        report.mistake("hero_equip", plan.place(), "no row");
        continue;
      }
      for (int slot = 1; slot <= qv::equipSlots; ++slot) {
        int id = plan.row->integer("Equip" + std::to_string(slot) + " ID");
        const DataRow* item = getDataTable("equip")->row(id);
        plan.ids.push_back(id);
        if (item) plan.items.push_back(item);
        report.expect(id == 0 ? slot == 1 && rank == rankCount : item != nullptr, "hero_equip", plan.place(),
                      "no item " + std::to_string(id));
        report.expect(plan.row->text("Equip" + std::to_string(slot)) == (item ? item->text("Name") : "0"),
                      "hero_equip", plan.place(), "the name of another item");
      }
      plans.push_back(std::move(plan));
    }
  }
  report.expect(plans.size() == getDataTable("hero_equip")->rows().size(), "hero_equip", "",
                "rows of other heroes");
  return plans;
}

void checkItemsOf(Report& report, const Plan& plan) {
  const RankQuality& quality = qualities[plan.rank - 1];
  int best = 0;
  double score = 0, experience = 0;
  for (const DataRow* item : plan.items) {
    const std::string& family = item->text("Category");
    report.expect((family == "EQUIP.PARTS" || family == "EQUIP.SYNTHETICS") && !item->flag("Hide") &&
                      !item->flag("Invisible"),
                  "hero_equip", plan.place(), "names what nobody can wear");
    int value = item->integer("Quality");
    report.expect(value >= quality.lowest && value <= quality.highest, "hero_equip", plan.place(),
                  "an item of quality " + std::to_string(value));
    best = std::max(best, value);
    score += item->number("GS");
    experience += item->number("Enhance Value");
  }
  bool modest = plan.rank == 3 && best == 2, early = plan.rank == 7 && best == 5;
  report.expect(best == quality.best || modest || early, "hero_equip", plan.place(),
                "its best item is out of line");
  report.expect(std::abs(std::stod(plan.row->text("GS")) - score) < 1e-6, "hero_equip", plan.place(),
                "another GS");
  report.expect(std::stod(plan.row->text("LV")) == experience / 2, "hero_equip", plan.place(), "another LV");
}

// The level from which the items of this rank and of all before it can be worn.
void checkLevel(Report& report, const Plan& plan) {
  const DataRow* before = getDataTable("hero_equip")->row(plan.hero, plan.rank - 1);
  int level = before ? before->integer("LvReq") : 0;
  for (const DataRow* item : plan.items) level = std::max(level, item->integer("Level Requirement"));
  report.expect(
      plan.row->integer("LvReq") == level, "hero_equip", plan.place(),
      "LvReq is " + std::to_string(plan.row->integer("LvReq")) + ", its items need " + std::to_string(level));
}

void checkShoes(Report& report, const Plan& plan) {
  int worn = plan.ids[5];
  if (plan.rank == 2) report.expect(worn == simpleShoes, "hero_equip", plan.place(), "other shoes");
  if (plan.rank == 9 || plan.rank == 10)
    report.expect(worn == flyingShoes, "hero_equip", plan.place(), "other shoes");
  if (plan.rank >= 11) report.expect(worn == lateShoes, "hero_equip", plan.place(), "other shoes");
  if (plan.rank > 1) report.expect(areShoes(worn), "hero_equip", plan.place(), "slot 6 is for shoes");
  for (int slot = 0; slot < qv::equipSlots; ++slot) {
    report.expect((plan.rank > 1 && slot == 5) || !areShoes(plan.ids[slot]), "hero_equip", plan.place(),
                  "shoes belong into slot 6");
  }
}

// What only heroes of one main attribute wear.
void checkType(Report& report, const Plan& plan) {
  const std::map<int, std::string> everywhere = {{204, "STR"}, {205, "AGI"}, {206, "INT"}};
  const std::map<int, std::string> late = {{103, "AGI"}, {119, "AGI"}, {172, "AGI"}, {201, "AGI"},
                                           {220, "AGI"}, {350, "AGI"}, {173, "INT"}};
  const std::string& attribute = getDataTable("Unit")->row(plan.hero)->text("Main Attrib");
  for (int id : plan.ids) {
    auto found = everywhere.find(id);
    if (found == everywhere.end() && plan.rank > 2) {
      found = late.find(id);
      if (found == late.end()) continue;
    }
    if (found == everywhere.end()) continue;
    report.expect(found->second == attribute, "hero_equip", plan.place(),
                  std::to_string(id) + " is for " + found->second + " heroes");
  }
}

// The last two ranks follow one pattern for all heroes.
void checkLateRanks(Report& report, const Plan& plan) {
  if (plan.rank < 11) {
    for (int id : plan.ids) {
      report.expect(id < 391 || id > lateShoes, "hero_equip", plan.place(),
                    std::to_string(id) + " is for the last two ranks");
    }
    return;
  }
  const std::set<int> stones = {391, 392, 393};
  const std::set<int> first = {406, 408, 412, 413, 418}, second = {405, 409, 414, 416, 417, 421};
  if (plan.rank == 11) {
    report.expect(first.contains(plan.ids[0]) && stones.contains(plan.ids[1]), "hero_equip", plan.place(),
                  "slots 1 and 2 hold something else");
    return;
  }
  const DataRow* leading = getDataTable("equip")->row(plan.ids[1]);
  report.expect(
      second.contains(plan.ids[1]) && leading->integer("Level Requirement") == plan.row->integer("LvReq"),
      "hero_equip", plan.place(), "slot 2 does not set the level");
}

// An item may fill two slots, three at the very first ranks.
void checkRepeats(Report& report, const Plan& plan) {
  for (const auto& [id, count] : plan.counts()) {
    report.expect(count <= (plan.rank <= 2 ? 3 : 2), "hero_equip", plan.place(),
                  std::to_string(id) + " fills too many slots");
  }
}

// An advance always asks for new items, and for nearly all new ones at the end.
void checkAdvance(Report& report, const Plan& before, const Plan& plan) {
  report.expect(before.counts() != plan.counts(), "hero_equip", plan.place(),
                "asks for the same items again");
  for (const auto& [id, count] : plan.counts()) {
    if (!before.counts().contains(id)) continue;
    bool kept = plan.rank == 11 && id == 348;
    report.expect(plan.rank < 11 || kept || (plan.rank == 12 && id == lateShoes), "hero_equip", plan.place(),
                  std::to_string(id) + " is worn already");
  }
}

// The items say from which rank and team level on they are needed.
void checkNeeds(Report& report, const std::vector<Plan>& plans) {
  std::map<int, int> ranks, levels;
  for (const Plan& plan : plans) {
    const DataRow* before = getDataTable("hero_equip")->row(plan.hero, plan.rank - 1);
    for (const auto& [id, count] : plan.counts()) {
      auto rank = ranks.try_emplace(id, plan.rank).first;
      rank->second = std::min(rank->second, plan.rank);
      if (!before) continue;
      auto level = levels.try_emplace(id, before->integer("LvReq")).first;
      level->second = std::min(level->second, before->integer("LvReq"));
    }
  }
  for (const DataRow* item : getDataTable("equip")->rows()) {
    int id = item->integer("Item_ID");
    const std::string& family = item->text("Category");
    if (family != "EQUIP.PARTS" && family != "EQUIP.SYNTHETICS") continue;
    std::string place = std::to_string(id);
    report.expect(ranks.contains(id) || item->flag("Hide") || !qv::productsOf(id).empty(), "hero_equip",
                  place, "no hero wears it, and nothing is made of it");
    report.expect(item->text("Min Rank Requirement") == std::to_string(ranks[id]), "equip", place,
                  "another rank");
    int shown = item->integer("Level Requirement");
    if (levels.contains(id)) shown = std::min(shown, levels[id]);
    report.expect(item->integer("Display Level") == shown, "equip", place,
                  "is shown at " + std::to_string(item->integer("Display Level")) + ", first needed at " +
                      std::to_string(shown));
  }
}

void checkHeroes(Report& report, const Plan& plan) {
  const DataRow* unit = getDataTable("Unit")->row(plan.hero);
  std::string name = plan.hero == 16 ? "MED" : unit->text("Name");
  report.expect(
      plan.row->text("Hero_Name") == name && plan.row->text("Desc") == name + std::to_string(plan.rank),
      "hero_equip", plan.place(), "the name of another hero");
  report.expect(plan.row->text("Type") == unit->text("Hero Type"), "hero_equip", plan.place(),
                "another type");
}

}  // namespace

void checkRankPlans(Report& report) {
  std::vector<Plan> plans = readPlans(report);
  for (size_t i = 0; i < plans.size(); ++i) {
    const Plan& plan = plans[i];
    checkHeroes(report, plan);
    checkItemsOf(report, plan);
    checkLevel(report, plan);
    checkShoes(report, plan);
    checkType(report, plan);
    checkLateRanks(report, plan);
    checkRepeats(report, plan);
    if (i && plans[i - 1].hero == plan.hero) checkAdvance(report, plans[i - 1], plan);
  }
  checkNeeds(report, plans);
}
