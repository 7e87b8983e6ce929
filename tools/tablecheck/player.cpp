/*
 * Compares the tables about players, from VIP levels and prices to teams and login rewards, and
 * reports the rows that break a rule. checkPlayerTables runs the checks one after another; they
 * share only the report and the tables, so none needs another to have run before. For tables
 * counted by one key, countedRows hands over the rows up to the first gap, and the checks compare
 * each row with the one before it or take its position for its key. Some rules cross tables:
 * prices must reach as far as the best VIP level allows, and skills need as many levels as heroes.
 */
#include <set>
#include <string_view>

#include "check.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/files.h"

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

namespace {

// The rows with the keys from `first` on, which must have no gap.
std::vector<const DataRow*> countedRows(Report& report, const std::string& name, int first) {
  auto table = getDataTable(name);
  // The number of rows found so far gives the next key, and the first missing key ends the search.
  // With keys 1, 2 and 4 and a start at 1, two rows come back and 3 is reported, so callers still
  // get an unbroken run.
  std::vector<const DataRow*> rows;
  while (const DataRow* row = table->row(first + static_cast<int>(rows.size()))) rows.push_back(row);
  report.expect(rows.size() == table->rows().size(), name, "",
                "the rows are counted without a gap, but there is no " + table->columns().keys.front() + " " +
                    std::to_string(first + rows.size()));
  return rows;
}

// Levels, stars and purchases only ever add: numbers never fall, and what is open stays open.
void checkLadders(Report& report) {
  // The last hero level needs no more experience, and searches for mines end.
  const std::set<std::string> ending = {"Exp", "Excavate Search"};
  for (const char* table :
       {"VIP", "PlayerLevel", "Levels", "SkillLevels", "HeroStars", "Midas", "GradientPrice"}) {
    const bool fromZero = table == std::string_view("VIP");
    auto rows = countedRows(report, table, fromZero ? 0 : 1);
    for (size_t step = 1; step < rows.size(); ++step) {
      for (const std::string& column : rows[step]->columns().names) {
        const qv::Value& now = (*rows[step])[column];
        const qv::Value& before = (*rows[step - 1])[column];
        // A zero in these columns is excused in whichever row it stands, not just in the last. For
        // "Excavate Search", checkPlayerPrices looks at the last row itself.
        const bool ends = ending.contains(column) && now.number() == 0;
        report.expect(
            ends || (now.number() >= before.number() && now.flag() >= before.flag()), *rows[step], column,
            "\"" + qv::textOf(now) + "\" is less than \"" + qv::textOf(before) + "\" in the row before");
      }
    }
  }
}

void checkVip(Report& report) {
  auto rows = countedRows(report, "VIP", 0);
  const size_t levels = getDataTable("VIP")->rows().size();
  report.expect(levels == 16, "VIP", "", "has " + std::to_string(levels) + " levels, not 16, from 0 to 15");
  for (size_t level = 1; level < rows.size(); ++level) {
    // The lower bound is one more than the row before, so equal amounts are reported here, though
    // checkLadders lets them pass.
    report.range(*rows[level], "Recharge", rows[level - 1]->number("Recharge") + 1, 10000000);
  }
  for (const DataRow* row : getDataTable("Privilege")->rows()) {
    report.choice(*row, "Name", rows[0]->columns().names);
    for (const ColumnName piece : ColumnNames{"Pre Display", "Mid Display", "Post Display"}) {
      const std::string& text = row->text(piece);
      // Only a text with a dot in it is taken for a key and looked up; one without passes as it
      // is.
      report.expect(text.find('.') == std::string::npos || qv::hasText(text), *row, piece,
                    "there is no text " + text + " in data/language");
    }
  }
}

// There is a price for every purchase that the highest VIP level allows.
void checkPlayerPrices(Report& report) {
  auto rows = countedRows(report, "GradientPrice", 1);
  // The row of the highest level must exist, as its limits are read without a further test.
  const DataRow* best = getDataTable("VIP")->row(15);
  const struct {
    ColumnName column, limit;
  } sold[] = {{"Vitality", "Buy Vit Max"},
              {"Elite Reset", "Elite Reset"},
              {"Midas", "Midas"},
              {"PVP Buy", "PVP Buy"}};
  for (auto [column, limit] : sold) {
    for (int n = 1; n <= best->integer(limit); ++n) {
      // Purchase n has its price in row n, at index n - 1. The count is tested first, so no index
      // beyond the rows is read.
      bool priced = n <= static_cast<int>(rows.size()) && rows[n - 1]->number(column) > 0;
      report.expect(priced, "GradientPrice", std::string(column),
                    "there is no price for purchase " + std::to_string(n) + ", which VIP level 15 allows");
    }
  }
  const int yields = static_cast<int>(countedRows(report, "Midas", 1).size());
  report.expect(yields >= best->integer("Midas"), "Midas", "",
                "has " + std::to_string(yields) + " rows; VIP level 15 allows " +
                    qv::textOf((*best)["Midas"]) + " uses");
  report.expect(rows.front()->number("Excavate Search") > 0, *rows.front(), "Excavate Search",
                "should have a price");
  // checkLadders allows the fall to zero; this asks for it. Both this and the test of the first
  // row need at least one row in the table.
  report.expect(rows.back()->number("Excavate Search") == 0, *rows.back(), "Excavate Search",
                "should be empty in the last row, as searches end");
}

// Every level that a skill can have names a price, and each costs more than the last.
void checkSkillPrices(Report& report) {
  auto rows = countedRows(report, "SkillLevels", 1);
  const size_t levels = getDataTable("Levels")->rows().size();
  report.expect(rows.size() == levels, "SkillLevels", "",
                "has " + std::to_string(rows.size()) + " levels; heroes have " + std::to_string(levels) +
                    ", and so have skills");
  for (size_t i = 1; i < rows.size(); ++i)
    report.range(*rows[i], "Price", rows[i - 1]->number("Price") + 1, 10000000);
}

void checkTasks(Report& report) {
  auto tasks = getDataTable("Task");
  for (const DataRow* row : tasks->rows()) {
    const int id = row->integer("Task ID");
    // Each task looks for the one before it in its own line: ID 3 needs ID 2 there. So every line
    // runs back to ID 1 without a gap.
    report.expect(id == 1 || tasks->row(row->integer("Task Line"), id - 1), *row,
                  "there is no Task ID " + std::to_string(id - 1) + " before it");
  }
}

void checkTreasures(Report& report) {
  double weight = 0;
  for (const DataRow* row : getDataTable("ExcavateTreasure")->rows()) {
    weight += row->number("Prob Weight");
    // At 2 a minute for 3 hours with 4 players this is 2 * 60 * 3 * 5 * 4 = 7200. The comparison
    // allows a tiny difference, since fractions are rounded in a double.
    double storage =
        row->number("Priduce Speed Per Minute") * 60 * row->number("Hours") * 5 * row->number("Max Player");
    report.expect(std::abs(storage - row->number("Storage Amount")) < 1e-6, *row, "Storage Amount",
                  qv::textOf((*row)["Storage Amount"]) + " should be " + qv::textOf(storage) +
                      ", what is dug in that time");
    for (const ColumnName set : ColumnNames{"Wild ID 1", "Wild ID 2", "Wild ID 3"}) {
      const size_t guards = row->texts(set).size();
      report.expect(static_cast<int>(guards) == row->integer("Max Player"), *row, set,
                    "names " + std::to_string(guards) + " guards, not " + qv::textOf((*row)["Max Player"]) +
                        ", one for each player");
    }
  }
  // The sum is compared exactly, which suits whole weights: doubles add those without rounding.
  report.expect(weight == 1000, "ExcavateTreasure", "Prob Weight",
                "all rows together have " + qv::textOf(weight) + ", not 1000");
}

// Robots and rivals have five heroes each, no one twice, and none that is not in the game yet.
void checkTeams(Report& report) {
  for (const char* table : {"Bots", "PVPTeams"}) {
    for (const DataRow* team : countedRows(report, table, 1)) {
      // The set is new for each team, so a hero may stand in several teams but only once in each.
      std::set<int> heroes;
      for (const char* place : {"1", "2", "3", "4", "5"}) {
        const std::string column = std::string("Hero ID ") + place;
        const int id = team->integer(column);
        const DataRow* unit = getDataTable("Unit")->row(id);
        // An unknown ID gives no row, and the flag is read only where there is one.
        report.expect(unit && unit->flag("Enable"), *team, column,
                      std::to_string(id) + " is no hero that players can have");
        report.expect(heroes.insert(id).second, *team, column,
                      "hero " + std::to_string(id) + " is in the team already");
      }
    }
  }
  report.expect(getDataTable("Bots")->rows().size() >= 100, "Bots", "",
                "measurements need at least a hundred teams");
}

// Guilds are stored with the number of their icon, and the picker counts its cells.
void checkGuildIcons(Report& report) {
  std::set<std::string> pictures;
  // The list of allowed pictures starts with one that needs no item in "equip"; the icons of all
  // items follow. Pictures that begin with "UI/ITEM/s" skip this list, but they must still be
  // unique.
  std::vector<std::string> items = {"UI/ITEM/Item_Christmas.jpg"};
  for (const DataRow* item : getDataTable("equip")->rows()) items.push_back(item->text("Icon"));
  for (const DataRow* row : countedRows(report, "GuildAvatar", 1)) {
    const std::string& picture = row->text("Picture");
    report.expect(pictures.insert(picture).second, *row, "Picture",
                  "another icon has the picture \"" + picture + "\"");
    if (!picture.starts_with("UI/ITEM/s")) report.choice(*row, "Picture", items);
  }
}

// Every visit of a month has a reward that can be shown.
void checkSignIn(Report& report) {
  auto rewards = getDataTable("DailyLoginReward");
  for (const DataRow* row : rewards->rows()) {
    const int visit = row->integer("Visit");
    report.expect(visit == 1 || rewards->row(row->integer("Year"), row->integer("Month"), visit - 1), *row,
                  "there is no Visit " + std::to_string(visit - 1) + " before it");
    // Rewards of other types are not looked up here.
    if (row->text("Reward Type") == "Item") report.usable(*row, "Reward ID");
  }
}

// Every action that is heard has its sound.
void checkActionSounds(Report& report) {
  for (const DataRow* row : getDataTable("ReportSound")->rows()) {
    const std::string &group = row->text("Group"), &entry = row->text("Entry");
    report.expect(getDataTable("Sound")->row(group, entry), *row, "Entry",
                  "Sound.csv has no sound " + group + ", " + entry);
  }
}

}  // namespace

void checkPlayerTables(Report& report) {
  checkLadders(report);
  checkVip(report);
  checkPlayerPrices(report);
  checkSkillPrices(report);
  checkTasks(report);
  checkTreasures(report);
  checkTeams(report);
  // Only the unbroken count from 0 matters here, so the rows that come back are not used.
  countedRows(report, "Maillist", 0);
  checkGuildIcons(report);
  checkSignIn(report);
  checkActionSounds(report);
}
