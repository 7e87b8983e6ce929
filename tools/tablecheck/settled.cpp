// Tables that are settled as they are: what players have bought and begun counts by them, and no rule tells a
// wrong number in them from a right one. A file keeps a checksum of each row; new rows are free to come.

#include <set>
#include <sstream>

#include "check.h"
#include "core/literal.h"
#include "host/codecs.h"
#include "host/files.h"

namespace {

const char* const settledFile = "tools/tablecheck/settled.txt";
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

// A line for each settled row: its table, its first two cells and the checksum.
std::string settledRows() {
  std::string lines;
  for (const qv::TableName name : settledTables) {
    auto table = qv::getDataTable(name);
    const std::vector<std::string>& columns = table->columns().names;
    for (const qv::DataRow* row : table->rows()) {
      std::string cells;
      for (const std::string& column : columns) cells += column + qv::serialize((*row)[column]) + "\n";
      lines += std::string(name) + " " + keyOf(*row, {columns[0], columns[1]}) + ": " +
               host::md5(cells).substr(0, 8) + "\n";
    }
  }
  return lines;
}

}  // namespace

void checkSettled(Report& report) {
  std::set<std::string> rows;
  std::istringstream now(settledRows()), kept(host::readFile(settledFile).value_or(""));
  for (std::string line; std::getline(now, line);) rows.insert(line);
  for (std::string line; std::getline(kept, line);) {
    report.expect(rows.contains(line), "settled", line.substr(0, line.rfind(':')),
                  "has changed; if that is meant, run build/tablecheck --settle");
  }
}

bool settle() {
  return host::writeFile(settledFile, settledRows());
}
