// The rules of the events: when they run, and what they give.

#include <cmath>
#include <cstdlib>
#include <set>

#include "check.h"
#include "core/localstring.h"

using qv::DataRow;
using qv::getDataTable;

namespace {

bool isDate(const std::string& text) {
  int month = text.size() == 8 ? std::atoi(text.substr(4, 2).c_str()) : 0;
  int day = text.size() == 8 ? std::atoi(text.substr(6).c_str()) : 0;
  return text.find_first_not_of("0123456789") == std::string::npos && month >= 1 && month <= 12 && day >= 1 &&
         day <= 31;
}

void checkActivities(Report& report) {
  for (const DataRow* row : getDataTable("activity/ActivityConfig")->rows()) {
    std::string place = keyOf(*row, {"Group", "id"});
    report.expect(row->has("page") && row->has("show_name"), "ActivityConfig", place, "no page or no name");
    report.expect(isDate(row->text("start_time")) && std::atoi(row->text("during_time").c_str()) > 0,
                  "ActivityConfig", place, "a start or a length that cannot be read");
  }
}

// Gold and diamonds need no thing behind them; items and heroes do.
bool exists(const std::string& type, int id) {
  if (type == "Item") return getDataTable("equip")->row(id);
  if (type == "Hero") return id < 100 && getDataTable("Unit")->row(id);
  return type == "Gold" || type == "Diamond" || type == "PlayerEXP";
}

void checkRechargeDays(Report& report) {
  std::set<double> prices;
  for (const DataRow* product : getDataTable("Recharge")->rows()) prices.insert(product->number("Cost"));
  auto table = getDataTable("activity/ContinueChargeConfig");
  for (const DataRow* row : table->rows()) {
    int day = row->integer("day");
    std::string place = std::to_string(day);
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "ContinueChargeConfig", place, what);
    };
    expect(day == 1 || table->row(day - 1), "the day before is missing");
    expect(prices.contains(std::atof(row->text("price").c_str())),
           "nothing is sold for " + row->text("price"));
    expect(qv::LSTR(row->text("description")).find("%s") != std::string::npos, "its text has no price");
    expect(row->integer("rewardcount") >= 1 && row->integer("rewardcount") <= 5, "shows no rewards");
    for (const char* n : {"1", "2", "3", "4", "5"}) {
      expect(exists(row->text(std::string("type") + n), row->integer(std::string("id") + n)) &&
                 row->integer(std::string("count") + n) > 0,
             std::string("no reward ") + n);
    }
  }
}

// The prizes of each card lie side by side, each with room for its icon.
void checkCards(Report& report) {
  constexpr double icon = 62;
  auto table = getDataTable("activity/EveryDayHappyConfig");
  for (int card = 1; card <= 3; ++card) {
    const qv::DataLevel* prizes = table->level(card);
    report.expect(prizes, "EveryDayHappyConfig", std::to_string(card), "no prizes");
    if (!prizes) continue;
    std::vector<const DataRow*> before;
    for (const auto& [key, entry] : prizes->entries) {
      const DataRow& prize = *entry.row;
      std::string place = keyOf(prize, {"card", "prize"});
      // Gold is shown by an item, too.
      report.expect(getDataTable("equip")->row(prize.integer("id")) &&
                        exists(prize.text("type"), prize.integer("id")) && prize.integer("count") > 0,
                    "EveryDayHappyConfig", place, "no such prize");
      report.expect(prize.text("type") != "Item" || isOfUse(prize.integer("id")), "EveryDayHappyConfig",
                    place, "nobody can use it");
      report.expect(key.number == static_cast<double>(before.size() + 1), "EveryDayHappyConfig", place,
                    "a gap before it");
      for (const DataRow* other : before) {
        report.expect(std::abs(prize.number("x") - other->number("x")) >= icon ||
                          std::abs(prize.number("y") - other->number("y")) >= icon,
                      "EveryDayHappyConfig", place, "covers another prize");
      }
      before.push_back(&prize);
    }
  }
}

}  // namespace

void checkEvents(Report& report) {
  checkActivities(report);
  checkRechargeDays(report);
  checkCards(report);
}
