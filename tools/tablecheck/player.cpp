#include <set>
#include <string_view>

#include "check.h"
#include "core/localstring.h"
#include "host/files.h"

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

namespace {

// The rows with the keys from `first` on, which must have no gap.
std::vector<const DataRow*> countedRows(Report& report, const std::string& name, int first) {
  auto table = getDataTable(name);
  std::vector<const DataRow*> rows;
  while (const DataRow* row = table->row(first + static_cast<int>(rows.size()))) rows.push_back(row);
  report.expect(rows.size() == table->rows().size(), name, "", "the keys have a gap");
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
        const bool ends = ending.contains(column) && now.number() == 0;
        report.expect(ends || (now.number() >= before.number() && now.flag() >= before.flag()), table, column,
                      "falls at " + std::to_string(step + !fromZero));
      }
    }
  }
}

void checkVip(Report& report) {
  auto rows = countedRows(report, "VIP", 0);
  report.expect(rows.size() == 16, "VIP", "", "there are 16 levels");
  for (size_t level = 1; level < rows.size(); ++level) {
    report.expect(rows[level]->number("Recharge") > rows[level - 1]->number("Recharge"), "VIP", "Recharge",
                  "does not rise at level " + std::to_string(level));
  }
  for (const DataRow* row : getDataTable("Privilege")->rows()) {
    const std::string& column = row->text("Name");
    report.expect(rows[0]->columns().places.contains(column), "Privilege", column, "no such column of VIP");
    for (const ColumnName piece : ColumnNames{"Pre Display", "Mid Display", "Post Display"}) {
      const std::string& text = row->text(piece);
      report.expect(text.find('.') == std::string::npos || qv::hasText(text), "Privilege", column,
                    "no text " + text);
    }
  }
}

// There is a price for every purchase that the highest VIP level allows.
void checkPrices(Report& report) {
  auto rows = countedRows(report, "GradientPrice", 1);
  const DataRow* best = getDataTable("VIP")->row(15);
  const struct {
    ColumnName column, limit;
  } sold[] = {{"Vitality", "Buy Vit Max"},
              {"Elite Reset", "Elite Reset"},
              {"Midas", "Midas"},
              {"PVP Buy", "PVP Buy"}};
  for (auto [column, limit] : sold) {
    for (int n = 1; n <= best->integer(limit); ++n) {
      bool priced = n <= static_cast<int>(rows.size()) && rows[n - 1]->number(column) > 0;
      report.expect(priced, "GradientPrice", std::string(column),
                    "no price for purchase " + std::to_string(n));
    }
  }
  report.expect(static_cast<int>(countedRows(report, "Midas", 1).size()) >= best->integer("Midas"), "Midas",
                "", "not every use has a yield");
  report.expect(rows.front()->number("Excavate Search") > 0 && rows.back()->number("Excavate Search") == 0,
                "GradientPrice", "Excavate Search", "the priced searches must end");
}

// Every level that a skill can have names a price, and each costs more than the last.
void checkSkillPrices(Report& report) {
  auto rows = countedRows(report, "SkillLevels", 1);
  report.expect(rows.size() == getDataTable("Levels")->rows().size(), "SkillLevels", "",
                "a skill can be as high as its hero");
  for (size_t i = 1; i < rows.size(); ++i) {
    report.expect(rows[i]->number("Price") > rows[i - 1]->number("Price"), "SkillLevels",
                  std::to_string(i + 1), "costs no more than the level before");
  }
}

void checkTasks(Report& report) {
  const std::set<std::string> progress = {"CompleteStage", "FarmStage",     "KillMonster",
                                          "ItemQuantity",  "PlayerLevel",   "HeroLevel",
                                          "HeroRank",      "MultiHeroRank", "MultiHeroLevel"};
  const std::set<std::string> rewards = {"Coin", "Diamond", "Vitality", "PlayerEXP", "GuildCoin", "Item"};
  auto tasks = getDataTable("Task");
  auto stages = getDataTable("Stage");
  for (const DataRow* row : tasks->rows()) {
    std::string place = keyOf(*row, {"Task Line", "Task ID"});
    int line = row->integer("Task Line");
    int id = row->integer("Task ID");
    const std::string& type = row->text("Task Progress Type");
    report.expect(id == 1 || tasks->row(line, id - 1), "Task", place, "the line has a gap before it");
    report.expect(progress.contains(type), "Task", place, "unknown progress " + type);
    report.expect(rewards.contains(row->text("Task Reward Type")), "Task", place, "unknown reward");
    report.expect(row->integer("Task Target") >= 1 && row->integer("Task Reward Amount") >= 1, "Task", place,
                  "no target or no reward");
    if (type == "CompleteStage" || type == "FarmStage") {
      for (int stage : row->integers("Task Progress ID")) {
        report.expect(stages->row(stage), "Task", place, "no stage " + std::to_string(stage));
      }
    }
  }
  report.references("HeroTask", "Hero ID", "Unit");
  report.references("HeroTask", "Chain", "Task");
  report.references("Task", "Trigger ID", "Triggers");
  report.references("Todolist", "Trigger ID", "TodoTriggers");
  report.references("Task", "Task Reward ID", "equip");
  for (const ColumnName column : ColumnNames{"Task Reward 1 ID", "Task Reward 2 ID"}) {
    report.references("Todolist", column, "equip");
  }
  for (const ColumnName column : ColumnNames{"Gift ID 1", "Gift ID 2", "Gift ID 3"}) {
    report.references("VIPGift", column, "equip");
  }
  report.references("PVPRankReward", "Reward ID 4", "equip");
}

void checkTreasures(Report& report) {
  auto guards = getDataTable("ExcavateWildEnemy");
  double weight = 0;
  for (const DataRow* row : getDataTable("ExcavateTreasure")->rows()) {
    std::string place = keyOf(*row, {"Treasure ID"});
    weight += row->number("Prob Weight");
    double storage =
        row->number("Priduce Speed Per Minute") * 60 * row->number("Hours") * 5 * row->number("Max Player");
    report.expect(std::abs(storage - row->number("Storage Amount")) < 1e-6, "ExcavateTreasure", place,
                  "storage and speed disagree");
    for (const ColumnName set : ColumnNames{"Wild ID 1", "Wild ID 2", "Wild ID 3"}) {
      std::vector<std::string> ids = row->texts(set);
      report.expect(static_cast<int>(ids.size()) == row->integer("Max Player"), "ExcavateTreasure", place,
                    "one guard for each defence point");
      for (const std::string& id : ids) {
        report.expect(guards->row(std::stoi(id)), "ExcavateTreasure", place, "no guard " + id);
      }
    }
  }
  report.expect(weight == 1000, "ExcavateTreasure", "Prob Weight", "the weights add up to 1000");
  report.references("ExcavateTreasure", "PVP Stage ID", "Stage");
  report.references("ExcavateWildEnemy", "Stage ID", "Stage");
}

// Robots and rivals have five heroes each, no one twice, and none that is not in the game yet.
void checkTeams(Report& report) {
  for (const char* table : {"Bots", "PVPTeams"}) {
    for (const DataRow* team : countedRows(report, table, 1)) {
      std::set<int> heroes;
      for (const char* place : {"1", "2", "3", "4", "5"}) {
        int id = team->integer(std::string("Hero ID ") + place);
        const DataRow* unit = getDataTable("Unit")->row(id);
        if (unit && unit->flag("Enable")) heroes.insert(id);
      }
      report.expect(heroes.size() == 5, table, keyOf(*team, {"ID"}), "is no team of five");
    }
  }
  report.expect(getDataTable("Bots")->rows().size() >= 100, "Bots", "", "measurements need a hundred teams");
}

// Guilds are stored with the number of their icon, and the picker counts its cells.
void checkGuildIcons(Report& report) {
  std::set<std::string> pictures, items;
  for (const DataRow* item : getDataTable("equip")->rows()) items.insert(item->text("Icon"));
  for (const DataRow* row : countedRows(report, "GuildAvatar", 1)) {
    const std::string& picture = row->text("Picture");
    std::string place = keyOf(*row, {"Avatar ID"});
    report.expect(!picture.empty() && pictures.insert(picture).second, "GuildAvatar", place,
                  "another icon has the picture " + picture);
    const bool ofSkill = picture.starts_with("UI/ITEM/s");
    report.expect(ofSkill || items.contains(picture) || picture == "UI/ITEM/Item_Christmas.jpg",
                  "GuildAvatar", place, "no item looks like " + picture);
  }
}

// Every visit of a month has a reward that can be shown.
void checkSignIn(Report& report) {
  auto rewards = getDataTable("DailyLoginReward");
  for (const DataRow* row : rewards->rows()) {
    const std::string place = keyOf(*row, {"Year", "Month", "Visit"});
    const int visit = row->integer("Visit");
    const std::string& type = row->text("Reward Type");
    const qv::TableName table = type == "Item" ? qv::TableName("equip") : "Unit";
    report.expect(visit == 1 || rewards->row(row->integer("Year"), row->integer("Month"), visit - 1),
                  "DailyLoginReward", place, "the month has a gap before it");
    report.expect(type == "Diamond" || ((type == "Item" || type == "Hero") &&
                                        getDataTable(table)->row(row->integer("Reward ID"))),
                  "DailyLoginReward", place, "no such reward");
    report.expect(type != "Item" || isOfUse(row->integer("Reward ID")), "DailyLoginReward", place,
                  "nobody can use it");
    report.expect(row->integer("Reward Amount") > 0, "DailyLoginReward", place, "no amount");
  }
}

// Every error code has its text.
void checkErrors(Report& report) {
  for (const DataRow* row : getDataTable("errorinfo")->rows()) {
    report.expect(qv::hasText(row->text("text")), "errorinfo", row->text("code"),
                  "no text " + row->text("text"));
  }
}

// Every action that is heard has its sound.
void checkActionSounds(Report& report) {
  for (const DataRow* row : getDataTable("ReportSound")->rows()) {
    const std::string &group = row->text("Group"), &entry = row->text("Entry");
    report.expect(getDataTable("Sound")->row(group, entry), "ReportSound", keyOf(*row, {"Screen", "Key"}),
                  "no sound " + group + ", " + entry);
  }
}

}  // namespace

void checkPlayerTables(Report& report) {
  checkLadders(report);
  checkVip(report);
  checkPrices(report);
  checkSkillPrices(report);
  checkTasks(report);
  checkTreasures(report);
  checkTeams(report);
  countedRows(report, "Maillist", 0);
  checkGuildIcons(report);
  checkSignIn(report);
  checkErrors(report);
  checkActionSounds(report);
  report.references("Recharge", "Replace ID", "Recharge");
}
