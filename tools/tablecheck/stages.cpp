// The rules of the campaign and the other modes: Stage, Battle, Raid, ActStageGroup, Chapter, PlayerLevel,
// Levels.

#include <set>

#include "check.h"
#include "core/localstring.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

const std::vector<int> lastOfChapter = {18, 39, 55, 74, 94, 114, 134, 154, 174, 194, 214, 234, 250, 268};

const std::vector<int> keyStages = {
    1,   4,   7,   11,  15,  18,  20,  23,  27,  30,  33,  36,  39,  42,  45,  48,  51,  53,  55,  58,
    60,  63,  66,  69,  71,  74,  76,  79,  82,  85,  88,  91,  94,  95,  98,  101, 104, 107, 109, 112,
    114, 117, 120, 123, 126, 129, 132, 134, 137, 140, 143, 146, 149, 152, 154, 157, 160, 162, 165, 167,
    170, 174, 176, 179, 181, 184, 187, 190, 194, 197, 200, 203, 206, 209, 212, 214, 216, 218, 221, 224,
    226, 229, 231, 234, 237, 240, 243, 246, 248, 250, 251, 254, 257, 261, 265, 268};
const size_t firstRaidKeyStage = 41;

const std::vector<std::pair<int, int>> raids = {{40001, 7}, {40008, 7}, {40015, 7}, {40022, 7},
                                                {40029, 7}, {40036, 8}, {40044, 6}, {40050, 6}};

struct Places {
  int chapter, group, waves;
};

// The stages that there must be, with their chapter, group and waves; 0 where these are free.
std::map<int, Places> wantedStages() {
  std::map<int, Places> stages;
  int first = 1;
  for (size_t chapter = 0; chapter < lastOfChapter.size(); ++chapter) {
    for (; first <= lastOfChapter[chapter]; ++first) stages[first] = {static_cast<int>(chapter) + 1, 0, 3};
  }
  for (size_t i = 0; i < keyStages.size(); ++i) {
    Places twin = {stages[keyStages[i]].chapter, keyStages[i], 3};
    stages[10001 + static_cast<int>(i)] = twin;
    if (i >= firstRaidKeyStage) stages[40001 + static_cast<int>(i - firstRaidKeyStage)] = twin;
  }
  for (int group = 20001; group <= 20005; ++group) {
    for (int difficulty = 0; difficulty < 4; ++difficulty) {
      stages[group + 1000 * difficulty] = {group < 20003 ? 102 : 103, group, 3};
    }
  }
  for (int stage = -26; stage < 0; ++stage) stages[stage] = {stage == -1 ? 101 : 0, 0, 1};
  for (int stage = 30001; stage <= 30054; ++stage) stages[stage] = {0, 0, 1};
  return stages;
}

void checkStages(Report& report) {
  auto table = getDataTable("Stage");
  std::map<int, Places> wanted = wantedStages();
  std::set<int> keys(keyStages.begin(), keyStages.end());
  for (const auto& [id, places] : wanted) {
    const DataRow* stage = table->row(id);
    std::string place = std::to_string(id);
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "Stage", place, what);
    };
    expect(stage, "missing");
    if (!stage) continue;
    int chapter = stage->integer("Chapter ID");
    expect(places.chapter == 0 || chapter == places.chapter, "in the wrong chapter");
    expect(getDataTable("Chapter")->row(chapter), "no such chapter");
    expect(places.group == 0 || stage->integer("Stage Group") == places.group, "in the wrong group");
    expect(stage->integer("Waves") == places.waves, "needs " + std::to_string(places.waves) + " waves");
    const bool elite = id > 10000 && id < 20000;
    expect(stage->flag("Key Stage") == (elite || keys.contains(id)),
           "the stages that give stars are key stages");
    expect(stage->has("Stage Name"), "no name");
    expect(stage->number("MP Bonus") > 0 && stage->number("Monster Level") > 0, "no mana bonus or level");
    expect(stage->number("Vit Return") >= 0 && stage->number("Vit Return") <= stage->number("Vitality Cost"),
           "gives back more vitality than it costs");
    expect(id < 10000 || id > 20000 || stage->integer("Daily Limit") > 0, "elite stages have a daily limit");
    const bool treasure = (id <= -18 && id >= -26) || (id > 30000 && id < 40000);
    expect(!treasure || (stage->number("Vitality Cost") > 0 && stage->number("Vit Return") == 0 &&
                         stage->number("Exp Reward") > 0),
           "fights for treasures cost vitality and teach the team");
    if (chapter <= 14 && id > 0) {
      int opens = 1;
      while (opens < 80 && getDataTable("PlayerLevel")->row(opens)->integer("Chapter") < chapter) ++opens;
      expect(opens == 80 || stage->integer("Unlock Level") <= opens, "opens after its chapter");
    }
    for (int n = 1; n <= 7; ++n) {
      const int reward = stage->integer("UI reward" + std::to_string(n));
      const qv::TableName goods = reward < 100 ? qv::TableName("Unit") : "equip";
      expect(reward == 0 || getDataTable(goods)->row(reward), "shows a reward that does not exist");
    }
  }
  report.expect(table->rows().size() == wanted.size(), "Stage", "", "rows that no mode plays");
  const std::vector<std::pair<int, std::string>> trialNames = {{20003, "ACTSTAGEGROUP.CRASHED_HILL"},
                                                               {20004, "ACTSTAGEGROUP.CURSED_CITY"},
                                                               {20005, "BATTLE.VALKYRIE_SHOWDOWN"}};
  for (const auto& [group, name] : trialNames) {
    for (int stage = group; stage < 24000; stage += 1000) {
      const DataRow* row = table->row(stage);
      report.expect(row && row->text("Stage Name") == name, "Stage", std::to_string(stage),
                    "must be called " + name);
    }
  }
}

// One wave: monsters without gaps, their levels, and a boss among them.
void checkWave(Report& report, const DataRow& wave) {
  std::string place = keyOf(wave, {"Stage ID", "Wave"});
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "Battle", place, what);
  };
  expect(wave.integer("Wave ID") == wave.integer("Wave"), "carries another wave's number");
  expect(wave.has("Background Pic"), "no background");
  int count = 0;
  bool gap = false;
  for (int slot = 1; slot <= 5; ++slot) {
    int unit = wave.integer("Monster " + std::to_string(slot) + " ID");
    gap = gap || (unit != 0 && count + 1 != slot);
    if (unit == 0) continue;
    ++count;
    expect(getDataTable("Unit")->row(unit), "no unit " + std::to_string(unit));
    expect(wave.integer("Level " + std::to_string(slot)) > 0, "a monster without level");
  }
  expect(!gap, "a gap between its monsters");
  expect(wave.integer("Boss Position") <= count, "its boss is not there");
  int stage = wave.integer("Stage ID");
  bool empty = stage == -1 || (stage <= -3 && stage >= -26);
  expect(empty || count > 0, "no monsters");
}

// Of the last wave.
int bossOf(int stage) {
  const DataRow* row = getDataTable("Battle")->row(stage, 3);
  int slot = row ? row->integer("Boss Position") : 0;
  return slot ? row->integer("Monster " + std::to_string(slot) + " ID") : 0;
}

void checkWaves(Report& report) {
  auto table = getDataTable("Battle");
  for (const DataRow* wave : table->rows()) checkWave(report, *wave);
  for (const DataRow* stage : getDataTable("Stage")->rows()) {
    for (int wave = 1; wave <= stage->integer("Waves"); ++wave) {
      report.expect(table->row(stage->integer("Stage ID"), wave), "Battle", keyOf(*stage, {"Stage ID"}),
                    "no wave " + std::to_string(wave));
    }
  }
  // These bosses get more mana than they start with, or stand on a fixed place.
  for (int stage : {1, 6, 7, 23}) {
    int boss = bossOf(stage);
    const DataRow* unit = getDataTable("Unit")->row(boss);
    report.expect(unit && unit->number("MP") >= 950, "Battle", std::to_string(stage),
                  "needs a boss of full mana");
  }
  for (const auto& [stage, boss] : std::map<int, int>{{40021, 135}, {40049, 141}, {40055, 142}}) {
    report.expect(bossOf(stage) == boss, "Battle", std::to_string(stage),
                  "needs unit " + std::to_string(boss));
  }
  std::multiset<int> opening;
  for (int slot = 1; slot <= 5; ++slot) {
    const DataRow* wave = table->row(-2, 1);
    opening.insert(wave ? wave->integer("Monster " + std::to_string(slot) + " ID") : 0);
  }
  report.expect(opening == std::multiset<int>{28, 16, 25, 7, 17}, "Battle", "-2", "the wrong enemies");
}

void checkRaids(Report& report) {
  auto table = getDataTable("Raid");
  for (size_t i = 0; i < raids.size(); ++i) {
    int id = static_cast<int>(i) + 1;
    const DataRow* raid = table->row(id);
    std::string place = std::to_string(id);
    report.expect(raid && raid->integer("Begin Stage ID") == raids[i].first &&
                      raid->integer("Stages Count") == raids[i].second &&
                      raid->integer("Chapter ID") == id + 6,
                  "Raid", place, "the wrong stages or chapter");
    for (int loot = 1; raid && loot <= 10; ++loot) {
      const int item = raid->integer("Special Loot " + std::to_string(loot) + " ID");
      report.expect(item == 0 || isOfUse(item), "Raid", place, "nobody can use item " + std::to_string(item));
    }
    for (int stage = raids[i].first; stage < raids[i].first + raids[i].second; ++stage) {
      double weight = 0;
      for (int wave = 1; wave <= 3; ++wave) {
        const DataRow* row = getDataTable("Battle")->row(stage, wave);
        if (row) weight += row->number("Raid Wave Weight");
      }
      report.expect(weight > 0, "Battle", std::to_string(stage), "no weight in its raid");
    }
  }
  report.expect(!table->row(static_cast<int>(raids.size()) + 1), "Raid", "", "too many raids");
}

void checkTrialGroups(Report& report) {
  auto table = getDataTable("ActStageGroup");
  const std::vector<std::string> days = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                         "Friday", "Saturday", "Sunday"};
  for (const std::string& day : days) {
    int scenes[2] = {0, 0};
    for (int group = 20001; group <= 20005; ++group) {
      const DataRow* row = table->row(group);
      if (row && row->flag(day)) ++scenes[group < 20003 ? 0 : 1];
    }
    bool sunday = day == "Sunday";
    report.expect(scenes[0] == (sunday ? 2 : 1) && scenes[1] == (sunday ? 3 : 1), "ActStageGroup", day,
                  "the wrong number of open groups");
  }
  for (const DataRow* group : table->rows()) {
    int id = group->integer("Stage Group");
    std::vector<int> wanted = {id, id + 1000, id + 2000, id + 3000};
    std::string place = std::to_string(id);
    report.expect(group->integers("Stages") == wanted, "ActStageGroup", place, "the wrong stages");
    report.expect(group->integer("DailyLimit") == (id < 20003 ? 2 : 5), "ActStageGroup", place,
                  "the wrong limit");
    // The sentence for the player names the same days as the flags.
    std::string schedule = qv::LSTR(group->text("Display Time Schedule"));
    for (const std::string& day : days) {
      report.expect((schedule.find(day) != std::string::npos) == group->flag(day), "ActStageGroup", place,
                    "its schedule is wrong about " + day);
    }
  }
}

void checkLevels(Report& report) {
  auto levels = getDataTable("PlayerLevel");
  auto chapters = getDataTable("Chapter");
  int unlock = 0;
  for (int chapter = 1; chapter <= 14; ++chapter) {
    const DataRow* row = chapters->row(chapter);
    report.expect(row && row->integer("Unlock Level") > unlock && row->has("Pre Chapter Name"), "Chapter",
                  std::to_string(chapter), "must open after the one before it");
    if (row) unlock = row->integer("Unlock Level");
  }
  std::set<std::string> areas;
  const DataRow* below = nullptr;
  for (int level = 1; level <= 80; ++level) {
    const DataRow* row = levels->row(level);
    std::string place = std::to_string(level);
    report.expect(row && row->number("Exp") > 0, "PlayerLevel", place, "missing, or without experience");
    if (!row) continue;
    for (const ColumnName column : ColumnNames{"Max Hero Level", "Max Vitality", "Chapter"}) {
      report.expect(!below || row->number(column) >= below->number(column), "PlayerLevel", place,
                    std::string(column) + " falls");
    }
    for (const std::string& area : row->texts("Unlock")) {
      report.expect(area.empty() || areas.insert(area).second, "PlayerLevel", place, "opens again: " + area);
    }
    int chapter = row->integer("Chapter");
    report.expect(chapters->row(chapter) && chapters->row(chapter)->integer("Unlock Level") <= level,
                  "PlayerLevel", place, "opens its chapter too early");
    report.expect(row->integer("Arena Hero Exp") == getDataTable("Stage")->row(-1)->integer("Heroexp Reward"),
                  "PlayerLevel", place, "promises another reward than the arena gives");
    below = row;
  }
  int cap = below ? below->integer("Max Hero Level") : 0;
  for (int level = 1; level <= cap; ++level) {
    const DataRow* row = getDataTable("Levels")->row(level);
    report.expect(row && (row->number("Exp") > 0) == (level < cap) && row->number("Arena HP Mult") > 0,
                  "Levels", std::to_string(level), "missing, or its experience ends too early or late");
  }
}

}  // namespace

void checkCampaign(Report& report) {
  checkStages(report);
  checkWaves(report);
  checkRaids(report);
  checkTrialGroups(report);
  checkLevels(report);
}
