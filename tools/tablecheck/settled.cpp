// Tables that are settled as they are: what players have bought and begun counts by them, and no rule tells a
// wrong number in them from a right one. A file keeps a checksum of each column.

#include <sstream>

#include "check.h"
#include "core/literal.h"
#include "host/codecs.h"
#include "host/files.h"

namespace {

const char* const settledFile = "tools/tablecheck/settled.txt";

// All that is settled, a column a line.
std::string settledColumns() {
  std::string lines;
  for (const qv::TableName name : std::initializer_list<qv::TableName>{
           "activity/ActivityConfig", "activity/ContinueChargeConfig", "errorinfo", "ExcavateTreasure",
           "ExcavateWildEnemy", "Maillist", "MerchantTalk", "NPC", "PlayerLevelDisplay", "Privilege",
           "Recharge", "SkillGroup", "StageMap", "Task", "TavernBoxType", "Todolist", "tutorialres",
           "Unit"}) {
    auto table = qv::getDataTable(name);
    for (const std::string& column : table->columns().names) {
      std::string cells;
      for (const qv::DataRow* row : table->rows()) cells += qv::serialize((*row)[column]) + "\n";
      lines += std::string(name) + ", " + column + ": " + host::md5(cells).substr(0, 8) + "\n";
    }
  }
  return lines;
}

}  // namespace

void checkSettled(Report& report) {
  const std::string kept = "\n" + host::readFile(settledFile).value_or("");
  std::istringstream columns(settledColumns());
  for (std::string line; std::getline(columns, line);) {
    report.expect(kept.find("\n" + line + "\n") != std::string::npos, "settled",
                  line.substr(0, line.rfind(':')),
                  "has changed; if that is meant, run build/tablecheck --settle");
  }
}

bool settle() {
  return host::writeFile(settledFile, settledColumns());
}
