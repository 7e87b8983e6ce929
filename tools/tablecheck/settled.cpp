// Tables that are settled as they are: what players have bought and begun counts by them, and no rule tells a
// wrong number in them from a right one. A file keeps a checksum of each row; new rows are free to come.

#include <map>
#include <sstream>

#include "check.h"
#include "core/literal.h"
#include "core/text.h"
#include "host/codecs.h"
#include "host/files.h"

namespace {

const char* const settledFile = "tools/tablecheck/settled.txt";
// Each table needs at least two columns, as the first two cells name a row. Rows of a table added
// here are not compared until settle() has written them to the file; those of a table taken out
// are reported as gone.
constexpr qv::TableName settledTables[] = {"activity/ActivityConfig",
                                           "activity/ContinueChargeConfig",
                                           "equip",
                                           "equipcraft",
                                           "errorinfo",
                                           "ExcavateTreasure",
                                           "ExcavateWildEnemy",
                                           "fragment",
                                           "hero_equip",
                                           "Maillist",
                                           "MerchantTalk",
                                           "NPC",
                                           "PlayerLevelDisplay",
                                           "Privilege",
                                           "Recharge",
                                           "ReportSound",
                                           "SkillGroup",
                                           "StageMap",
                                           "Task",
                                           "TavernBoxType",
                                           "Todolist",
                                           "TodoTriggers",
                                           "Triggers",
                                           "tutorialres",
                                           "Unit"};

struct SettledRow {
  std::string place;  // its table and first two cells, as in "Unit 28, Axe"
  const qv::DataRow* row;
  std::string checksum;
};

std::vector<SettledRow> settledRows() {
  std::vector<SettledRow> settled;
  for (const qv::TableName name : settledTables) {
    auto table = qv::getDataTable(name);
    const std::vector<std::string>& columns = table->columns().names;
    for (const qv::DataRow* row : table->rows()) {
      std::string cells;
      // The column names go into the checksum with the cells, in the order of the table. Adding,
      // renaming or moving a column therefore changes the checksum of every row in it.
      for (const std::string& column : columns) cells += column + qv::serialize((*row)[column]) + "\n";
      const std::string place = qv::textOf((*row)[columns[0]]) + ", " + qv::textOf((*row)[columns[1]]);
      settled.push_back({std::string(name) + " " + place, row, host::md5(cells).substr(0, 8)});
    }
  }
  return settled;
}

}  // namespace

void checkSettled(Report& report) {
  const std::string reason =
      ", though players have bought or begun things by it; if that is meant, run build/tablecheck --settle";
  std::map<std::string, SettledRow> settled;
  // Found again by place, so two rows with the same table and first two cells share one entry, and
  // the later one stays.
  for (const SettledRow& row : settledRows()) settled[row.place] = row;
  std::istringstream kept(host::readFile(settledFile).value_or(""));
  for (std::string line; std::getline(kept, line);) {
    // In "Unit 28, Axe: " and a checksum, the blank is at 4 and the colon at 12. The table is what
    // stands before the blank, and "28, Axe" the seven letters after it. The last colon is taken
    // because a cell may hold one itself.
    const size_t blank = line.find(' '), colon = line.rfind(':');
    const auto now = settled.find(line.substr(0, colon));
    if (now == settled.end()) {
      report.mistake(line.substr(0, blank), line.substr(blank + 1, colon - blank - 1), "is gone" + reason);
    } else if (!report.isFaulty(*now->second.row)) {
      // The checksum begins two places after the colon, past the blank that settle() writes. A row
      // that the report calls faulty does not come here.
      report.expect(now->second.checksum == line.substr(colon + 2), *now->second.row, "has changed" + reason);
    }
  }
}

// Writes the file anew from the tables as they are now, so every change and removal up to this
// point is accepted. The form of a line must match what checkSettled() takes apart.
bool settle() {
  std::string lines;
  for (const SettledRow& row : settledRows()) lines += row.place + ": " + row.checksum + "\n";
  return host::writeFile(settledFile, lines);
}
