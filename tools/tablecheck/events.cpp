// The rules of the events: when they run, and what they give.

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "check.h"
#include "core/localstring.h"
#include "core/text.h"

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
    for (const qv::ColumnName column : qv::ColumnNames{"page", "show_name"})
      report.expect(row->has(column), *row, column, "is empty");
    report.expect(isDate(row->text("start_time")), *row, "start_time",
                  "\"" + row->text("start_time") + "\" is no day such as 20261224");
    report.expect(std::atoi(row->text("during_time").c_str()) > 0, *row, "during_time",
                  "\"" + row->text("during_time") + "\" is no number of days");
  }
}

// Gold and diamonds need no thing behind them; items and heroes do.
bool exists(const std::string& type, int id) {
  if (type == "Item") return getDataTable("equip")->row(id);
  if (type == "Hero") return id < 100 && getDataTable("Unit")->row(id);
  return type == "Gold" || type == "Diamond" || type == "PlayerEXP";
}

// What a row gives, by its columns for the kind, the thing and the number.
void expectGift(Report& report, const DataRow& row, const std::string& type, const std::string& id,
                const std::string& count) {
  report.choice(row, type, {"Item", "Hero", "Gold", "Diamond", "PlayerEXP"});
  const std::string what = row.text(type) + " " + qv::textOf(row[id]);
  report.expect(exists(row.text(type), row.integer(id)), row, id, "there is no " + what);
  report.expect(row.text(type) != "Item" || isOfUse(row.integer(id)), row, id, "nobody can use " + what);
  report.range(row, count, 1, 10000000);
}

void checkRechargeDays(Report& report) {
  std::vector<std::string> prices;
  for (const DataRow* product : getDataTable("Recharge")->rows())
    prices.push_back(qv::textOf((*product)["Cost"]));
  auto table = getDataTable("activity/ContinueChargeConfig");
  for (const DataRow* row : table->rows()) {
    const int day = row->integer("day");
    report.expect(day == 1 || table->row(day - 1), *row, "there is no row for the day before");
    const std::string price = qv::textOf(std::atof(row->text("price").c_str()));
    report.expect(std::count(prices.begin(), prices.end(), price), *row, "price",
                  "nothing in Recharge.csv costs \"" + row->text("price") + "\"");
    report.expect(qv::LSTR(row->text("description")).find("%s") != std::string::npos, *row, "description",
                  "the text " + row->text("description") + " needs %s where the price stands");
    report.range(*row, "rewardcount", 1, 5);
    for (const std::string n : {"1", "2", "3", "4", "5"})
      expectGift(report, *row, "type" + n, "id" + n, "count" + n);
  }
}

// The prizes of each card lie side by side, each with room for its icon.
void checkCards(Report& report) {
  constexpr double icon = 62;
  auto table = getDataTable("activity/EveryDayHappyConfig");
  for (int card = 1; card <= 3; ++card) {
    const qv::DataLevel* prizes = table->level(card);
    report.expect(prizes, "activity/EveryDayHappyConfig", "card " + std::to_string(card), "needs prizes");
    if (!prizes) continue;
    std::vector<const DataRow*> before;
    for (const auto& [key, entry] : prizes->entries) {
      const DataRow& prize = *entry.row;
      expectGift(report, prize, "type", "id", "count");
      // Gold is shown by an item, too.
      report.reference(prize, "id", "equip");
      report.expect(key.number == static_cast<double>(before.size() + 1), prize,
                    "there is no prize " + std::to_string(before.size() + 1) + " before it");
      for (const DataRow* other : before) {
        report.expect(std::abs(prize.number("x") - other->number("x")) >= icon ||
                          std::abs(prize.number("y") - other->number("y")) >= icon,
                      prize,
                      "lies on prize " + qv::textOf((*other)["prize"]) + "; x or y must be " +
                          qv::textOf(icon) + " apart");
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
