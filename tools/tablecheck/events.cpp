// The rules of the events: when they run, and what they give.

#include <cmath>
#include <cstdlib>

#include "check.h"
#include "core/localstring.h"
#include "core/text.h"

using qv::DataRow;
using qv::getDataTable;

namespace {

// Any length but eight leaves month at 0, which fails below. The search for other characters is
// needed because atoi stops quietly at them: "1x" would pass as month 1. For "20261224" the parts
// are 12 and 24.
bool isDate(const std::string& text) {
  int month = text.size() == 8 ? std::atoi(text.substr(4, 2).c_str()) : 0;
  int day = text.size() == 8 ? std::atoi(text.substr(6).c_str()) : 0;
  return text.find_first_not_of("0123456789") == std::string::npos && month >= 1 && month <= 12 && day >= 1 &&
         day <= 31;
}

void checkActivities(Report& report) {
  for (const DataRow* row : getDataTable("activity/ActivityConfig")->rows()) {
    report.expect(isDate(row->text("start_time")), *row, "start_time",
                  "\"" + row->text("start_time") + "\" is no day such as 20261224");
  }
}

void checkRechargeDays(Report& report) {
  auto table = getDataTable("activity/ContinueChargeConfig");
  for (const DataRow* row : table->rows()) {
    const int day = row->integer("day");
    // Day 1 begins the chain and every other day leans on the one before, so with days 1, 2 and 4
    // the row of day 4 is told.
    report.expect(day == 1 || table->row(day - 1), *row, "there is no row for the day before");
    // The cell holds the key of a text; the %s is sought in what LSTR returns for that key, while
    // the message names the key.
    report.expect(qv::LSTR(row->text("description")).find("%s") != std::string::npos, *row, "description",
                  "the text " + row->text("description") + " needs %s where the price stands");
    for (const std::string n : {"1", "2", "3", "4", "5"}) {
      // An id is held to be an item only where the type of the same number says so; ids of other
      // types are not looked at.
      if (row->text("type" + n) == "Item") report.usable(*row, "id" + n);
    }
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
      if (prize.text("type") == "Item") report.usable(prize, "id");
      for (const DataRow* other : before) {
        // One axis is enough to keep two icons apart: prizes at (0, 0) and (62, 0) pass, while (0,
        // 0) and (61, 61) overlap. The mistake belongs to the row and not to a cell, so a prize
        // that lies on two others is told twice.
        report.expect(std::abs(prize.number("x") - other->number("x")) >= icon ||
                          std::abs(prize.number("y") - other->number("y")) >= icon,
                      prize,
                      "lies on prize " + qv::textOf((*other)["prize"]) + "; x or y must be " +
                          qv::textOf(icon) + " apart");
      }
      // Added only after the comparisons, so no prize meets itself and each pair is compared once.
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
