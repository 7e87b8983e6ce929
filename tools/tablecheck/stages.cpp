// The rules of the campaign and the other modes: Stage, Battle, Raid, ActStageGroup, Chapter, PlayerLevel,
// Levels.

#include <algorithm>
#include <set>

#include "check.h"
#include "core/localstring.h"
#include "core/text.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

// Must rise, and its length sets the number of chapters in wantedStages(). Chapter 1 has the
// stages 1 to 18, chapter 2 those from 19 to 39.
const std::vector<int> lastOfChapter = {18, 39, 55, 74, 94, 114, 134, 154, 174, 194, 214, 234, 250, 268};

// The position of a stage here decides the IDs of its twins, so a stage put in or taken out in the
// middle would move the IDs of all that follow. Each must be a stage of the campaign, as its
// chapter is looked up there.
const std::vector<int> keyStages = {
    1,   4,   7,   11,  15,  18,  20,  23,  27,  30,  33,  36,  39,  42,  45,  48,  51,  53,  55,  58,
    60,  63,  66,  69,  71,  74,  76,  79,  82,  85,  88,  91,  94,  95,  98,  101, 104, 107, 109, 112,
    114, 117, 120, 123, 126, 129, 132, 134, 137, 140, 143, 146, 149, 152, 154, 157, 160, 162, 165, 167,
    170, 174, 176, 179, 181, 184, 187, 190, 194, 197, 200, 203, 206, 209, 212, 214, 216, 218, 221, 224,
    226, 229, 231, 234, 237, 240, 243, 246, 248, 250, 251, 254, 257, 261, 265, 268};
// A position in keyStages, counted from 0: there stands stage 117, the first key stage of chapter
// 7. The 55 key stages from there on are the stages of the raids.
const size_t firstRaidKeyStage = 41;

// The first stage of each raid and how many it has. They follow each other without gaps, 40001 and
// 7 stages leading to 40008, and together they cover the 55 raid stages up to 40055.
const std::vector<std::pair<int, int>> raids = {{40001, 7}, {40008, 7}, {40015, 7}, {40022, 7},
                                                {40029, 7}, {40036, 8}, {40044, 6}, {40050, 6}};

// A chapter or group of 0 is not compared by checkStage(), but the waves always are.
struct Places {
  int chapter, group, waves;
};

// The stages that there must be, with their chapter, group and waves; 0 where these are free.
std::map<int, Places> wantedStages() {
  std::map<int, Places> stages;
  int first = 1;
  for (size_t chapter = 0; chapter < lastOfChapter.size(); ++chapter) {
    // The count goes on from chapter to chapter and does not start again, so chapter 2 begins at
    // 19. Chapters are numbered from 1, positions from 0.
    for (; first <= lastOfChapter[chapter]; ++first) stages[first] = {static_cast<int>(chapter) + 1, 0, 3};
  }
  for (size_t i = 0; i < keyStages.size(); ++i) {
    // Takes the chapter from the entry made by the loop above, which must therefore run first. Key
    // stage 4, at position 1, gives stage 10002 with chapter 1 and group 4.
    Places twin = {stages[keyStages[i]].chapter, keyStages[i], 3};
    stages[10001 + static_cast<int>(i)] = twin;
    // Stage 117, at position 41, has two twins: 10042 and 40001, both of chapter 7 and group 117.
    if (i >= firstRaidKeyStage) stages[40001 + static_cast<int>(i - firstRaidKeyStage)] = twin;
  }
  for (int group = 20001; group <= 20005; ++group) {
    for (int difficulty = 0; difficulty < 4; ++difficulty) {
      // The difficulty adds thousands while the group stays the same: group 20001 has the stages
      // 20001, 21001, 22001 and 23001.
      stages[group + 1000 * difficulty] = {group < 20003 ? 102 : 103, group, 3};
    }
  }
  // Stages below 0 have a single wave. Only -1 has a fixed chapter; the others are free in chapter
  // and group.
  for (int stage = -26; stage < 0; ++stage) stages[stage] = {stage == -1 ? 101 : 0, 0, 1};
  for (int stage = 30001; stage <= 30054; ++stage) stages[stage] = {0, 0, 1};
  return stages;
}

// A stage that is there, beside the place where it must stand.
void checkStage(Report& report, const DataRow& stage, const Places& places) {
  const int id = stage.integer("Stage ID"), chapter = stage.integer("Chapter ID");
  if (places.chapter != 0) report.equal(stage, "Chapter ID", places.chapter, "the chapter of this stage");
  report.reference(stage, "Chapter ID", "Chapter");
  if (places.group != 0) report.equal(stage, "Stage Group", places.group, "the stage that it belongs to");
  report.equal(stage, "Waves", places.waves, "which Battle.csv describes");
  const bool elite = id > 10000 && id < 20000;
  // The elite twins give stars like the key stages themselves, but the raid twins from 40001 on do
  // not.
  const bool isKey = elite || std::count(keyStages.begin(), keyStages.end(), id);
  report.expect(stage.flag("Key Stage") == isKey, stage, "Key Stage",
                isKey ? "should be \"yes\", as this stage gives stars"
                      : "should be empty, as this stage gives no stars");
  report.expect(stage.has("Stage Name"), stage, "Stage Name", "is empty");
  report.range(stage, "Monster Level", 1, 200);
  // The upper end is the row's own cost, so a stage never gives back more than it takes.
  report.range(stage, "Vit Return", 0, stage.number("Vitality Cost"));
  if (id > 10000 && id < 20000) report.range(stage, "Daily Limit", 1, 100);
  // Fights for treasures cost vitality and teach the team.
  if ((id <= -18 && id >= -26) || (id > 30000 && id < 40000)) {
    report.range(stage, "Vitality Cost", 1, 100);
    // Stricter than the range above, which would let these stages return up to their full cost.
    report.equal(stage, "Vit Return", 0, "as fights for treasures give none back");
    report.range(stage, "Exp Reward", 1, 1000);
  }
  // Leaves out the trials with their chapters 102 and 103, and all stages with negative IDs. Elite
  // and raid stages are included, as they share the chapters of the campaign.
  if (chapter <= 14 && id > 0) {
    // Becomes the lowest level at which PlayerLevel reaches the chapter: if levels 1 to 3 say
    // chapter 1 and level 4 says 2, a stage of chapter 2 may ask for level 4 at most. If no level
    // below 80 reaches it, there is no check.
    int opens = 1;
    while (opens < 80 && getDataTable("PlayerLevel")->row(opens)->integer("Chapter") < chapter) ++opens;
    if (opens < 80) report.range(stage, "Unlock Level", 0, opens);
  }
  for (int n = 1; n <= 7; ++n) {
    const std::string column = "UI reward" + std::to_string(n);
    // IDs below 100 are looked up as units, all others as items.
    report.reference(stage, column, stage.integer(column) < 100 ? qv::TableName("Unit") : "equip");
  }
}

void checkStages(Report& report) {
  auto table = getDataTable("Stage");
  const std::map<int, Places> wanted = wantedStages();
  // Both directions are checked: here that each wanted stage exists, and below that the table has
  // no others.
  for (const auto& [id, places] : wanted) {
    const DataRow* stage = table->row(id);
    report.expect(stage, "Stage", "Stage ID " + std::to_string(id), "is missing");
    if (stage) checkStage(report, *stage, places);
  }
  for (const DataRow* stage : table->rows())
    report.expect(wanted.contains(stage->integer("Stage ID")), *stage, "nobody can play a stage of this ID");
  const std::vector<std::pair<int, std::string>> trialNames = {{20003, "ACTSTAGEGROUP.CRASHED_HILL"},
                                                               {20004, "ACTSTAGEGROUP.CURSED_CITY"},
                                                               {20005, "BATTLE.VALKYRIE_SHOWDOWN"}};
  for (const auto& [group, name] : trialNames) {
    // Visits the four difficulties, from 20003 to 23003 for the first group. A missing row was
    // reported above and is passed over.
    for (int stage = group; stage < 24000; stage += 1000) {
      if (const DataRow* row = table->row(stage))
        report.equal(*row, "Stage Name", name, "the name of this trial");
    }
  }
}

// One wave: monsters without gaps, their levels, and a boss among them.
void checkWave(Report& report, const DataRow& wave) {
  report.equal(wave, "Wave ID", wave["Wave"], "the number of the wave");
  int count = 0;
  for (int slot = 1; slot <= 5; ++slot) {
    const std::string monster = "Monster " + std::to_string(slot) + " ID";
    if (wave.integer(monster) == 0) continue;
    // The count grows with each filled place, so it equals the slot only while there is no gap.
    // With monsters in places 1 and 3, the count is 2 at place 3, and that one is reported.
    report.expect(++count == slot, wave, monster, "the monster before it is missing; fill that place first");
    report.range(wave, "Level " + std::to_string(slot), 1, 200);
  }
  // 0 means a wave without a boss. The count as upper end keeps the position from pointing at an
  // empty place.
  report.range(wave, "Boss Position", 0, count);
  const int stage = wave.integer("Stage ID");
  // These stages may have waves without monsters. -2 is not among them: it is the opening battle,
  // whose enemies checkWaves() compares.
  const bool empty = stage == -1 || (stage <= -3 && stage >= -26);
  report.expect(empty || count > 0, wave, "Monster 1 ID", "is empty, and so is the wave");
}

// Of the last wave.
int bossOf(int stage) {
  // The last wave is taken to be the third. The result is 0 both when that row is missing and when
  // it names no boss.
  const DataRow* row = getDataTable("Battle")->row(stage, 3);
  int slot = row ? row->integer("Boss Position") : 0;
  return slot ? row->integer("Monster " + std::to_string(slot) + " ID") : 0;
}

void checkWaves(Report& report) {
  auto table = getDataTable("Battle");
  for (const DataRow* wave : table->rows()) checkWave(report, *wave);
  for (const DataRow* stage : getDataTable("Stage")->rows()) {
    // Starts from the stages, so a wave without any row is found too; the loop above sees only
    // rows that exist.
    for (int wave = 1; wave <= stage->integer("Waves"); ++wave) {
      report.expect(table->row(stage->integer("Stage ID"), wave), "Battle",
                    "Stage ID " + qv::textOf((*stage)["Stage ID"]) + ", Wave " + std::to_string(wave),
                    "is missing");
    }
  }
  // These bosses get more mana than they start with, or stand on a fixed place.
  for (int stage : {1, 6, 7, 23}) {
    const int boss = bossOf(stage);
    // If there is no boss the ID is 0, and without a unit for it the check fails as well.
    const DataRow* unit = getDataTable("Unit")->row(boss);
    report.expect(unit && unit->number("MP") >= 950, "Battle",
                  "Stage ID " + std::to_string(stage) + ", Wave 3, Boss Position",
                  "unit " + std::to_string(boss) + " should be one with an MP of 950 in Unit.csv, a hero");
  }
  // These are the last stages of the third, seventh and eighth raid: the third begins at 40015 and
  // has 7 stages, so it ends at 40021.
  for (const auto& [stage, boss] : std::map<int, int>{{40021, 135}, {40049, 141}, {40055, 142}}) {
    report.expect(bossOf(stage) == boss, "Battle",
                  "Stage ID " + std::to_string(stage) + ", Wave 3, Boss Position",
                  "unit " + std::to_string(bossOf(stage)) + " should be unit " + std::to_string(boss) +
                      ", whose fight this is");
  }
  // A multiset compares the five enemies without regard to their places. If the wave is missing it
  // holds five zeros and cannot match.
  std::multiset<int> opening;
  for (int slot = 1; slot <= 5; ++slot) {
    const DataRow* wave = table->row(-2, 1);
    opening.insert(wave ? wave->integer("Monster " + std::to_string(slot) + " ID") : 0);
  }
  report.expect(opening == std::multiset<int>{28, 16, 25, 7, 17}, "Battle", "Stage ID -2, Wave 1",
                "the enemies of the opening battle should be the units 7, 16, 17, 25 and 28");
}

void checkRaids(Report& report) {
  auto table = getDataTable("Raid");
  const int count = static_cast<int>(raids.size());
  for (int id = 1; id <= count; ++id) {
    // Raid IDs start at 1, positions in the list at 0.
    const auto& [first, stages] = raids[id - 1];
    const DataRow* raid = table->row(id);
    report.expect(raid, "Raid", "Raid ID " + std::to_string(id), "is missing");
    if (!raid) continue;
    report.equal(*raid, "Begin Stage ID", first, "the first stage of this raid");
    report.equal(*raid, "Stages Count", stages, "the number of its stages");
    // Raid 1 belongs to chapter 7 and raid 8 to chapter 14, in step with the chapters that
    // wantedStages() gives their stages.
    report.equal(*raid, "Chapter ID", id + 6, "the chapter of its stages");
    for (int loot = 1; loot <= 10; ++loot) {
      report.usable(*raid, "Special Loot " + std::to_string(loot) + " ID");
    }
    for (int stage = first; stage < first + stages; ++stage) {
      // Adds up the weights of the three waves, so single waves may weigh 0. A missing wave adds
      // nothing here; checkWaves() reports it.
      double weight = 0;
      for (int wave = 1; wave <= 3; ++wave) {
        const DataRow* row = getDataTable("Battle")->row(stage, wave);
        if (row) weight += row->number("Raid Wave Weight");
      }
      report.expect(weight > 0, "Battle", "Stage ID " + std::to_string(stage) + ", Raid Wave Weight",
                    "is 0 in all waves; at least one must count in the raid");
    }
  }
  // Looks only for the ID that follows the last raid.
  report.expect(!table->row(count + 1), "Raid", "Raid ID " + std::to_string(count + 1),
                "there are only " + std::to_string(count) + " raids");
}

void checkTrialGroups(Report& report) {
  auto table = getDataTable("ActStageGroup");
  const std::vector<std::string> days = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                         "Friday", "Saturday", "Sunday"};
  for (const std::string& day : days) {
    // The first number counts the open groups among 20001 and 20002, the second those among 20003
    // to 20005. A missing group counts as closed.
    int open[2] = {0, 0};
    for (int group = 20001; group <= 20005; ++group) {
      const DataRow* row = table->row(group);
      if (row && row->flag(day)) ++open[group < 20003 ? 0 : 1];
    }
    // On other days exactly one group of each kind is open, so neither none nor two will pass; on
    // Sunday all five are.
    const bool sunday = day == "Sunday";
    report.expect(open[0] == (sunday ? 2 : 1), "ActStageGroup", day,
                  std::to_string(open[0]) + " of the groups 20001 and 20002 say \"yes\", not " +
                      (sunday ? "both" : "one"));
    report.expect(open[1] == (sunday ? 3 : 1), "ActStageGroup", day,
                  std::to_string(open[1]) + " of the groups 20003 to 20005 say \"yes\", not " +
                      (sunday ? "all" : "one"));
  }
  for (const DataRow* group : table->rows()) {
    const int id = group->integer("Stage Group");
    const std::vector<int> wanted = {id, id + 1000, id + 2000, id + 3000};
    std::string stages;
    for (const int stage : wanted) stages += (stages.empty() ? "" : ";") + std::to_string(stage);
    // The order counts as well as the IDs, as two vectors are compared. For group 20001 the cell
    // should read 20001;21001;22001;23001.
    report.expect(group->integers("Stages") == wanted, *group, "Stages", "should be " + stages);
    report.equal(*group, "DailyLimit", id < 20003 ? 2 : 5, "the limit that players know");
    // The sentence for the player names the same days as the flags.
    const std::string schedule = qv::LSTR(group->text("Display Time Schedule"));
    for (const std::string& day : days) {
      // Searches for the English day names, spelled as in the columns, in the text that LSTR
      // gives. A day that is named but closed is a mistake, as is one that is open but not named.
      const bool named = schedule.find(day) != std::string::npos;
      report.expect(named == group->flag(day), *group, day,
                    "the text " + group->text("Display Time Schedule") +
                        (named ? " names" : " does not name") + " this day");
    }
  }
}

void checkLevels(Report& report) {
  auto levels = getDataTable("PlayerLevel");
  auto chapters = getDataTable("Chapter");
  int unlock = 0;
  for (int chapter = 1; chapter <= 14; ++chapter) {
    const DataRow* row = chapters->row(chapter);
    report.expect(row, "Chapter", "Chapter ID " + std::to_string(chapter), "is missing");
    if (!row) continue;
    // The lower end is one above the chapter before, so the levels must strictly rise: after a
    // chapter that opens at 10, the next may open at 11 at the earliest.
    report.range(*row, "Unlock Level", unlock + 1, 100);
    report.expect(row->has("Pre Chapter Name"), *row, "Pre Chapter Name", "is empty");
    // A missing chapter does not change this value, so the next one is compared with the last that
    // was found.
    unlock = row->integer("Unlock Level");
  }
  std::set<std::string> areas;
  const DataRow* below = nullptr;
  for (int level = 1; level <= 80; ++level) {
    const DataRow* row = levels->row(level);
    report.expect(row, "PlayerLevel", "Level " + std::to_string(level), "is missing");
    if (!row) continue;
    report.range(*row, "Exp", 1, 1000000);
    for (const std::string& area : row->texts("Unlock")) {
      // The set is kept over all levels, so an area that was named before cannot be inserted again
      // and is reported at the later level.
      report.expect(area.empty() || areas.insert(area).second, *row, "Unlock",
                    "\"" + area + "\" opens at a lower level already");
    }
    const DataRow* chapter = chapters->row(row->integer("Chapter"));
    report.reference(*row, "Chapter", "Chapter");
    // A chapter that does not exist passes here, since the reference check above has told of it.
    report.expect(
        !chapter || chapter->integer("Unlock Level") <= level, *row, "Chapter",
        "chapter " + qv::textOf((*row)["Chapter"]) + " opens at a higher level, as Chapter.csv says");
    report.equal(*row, "Arena Hero Exp", (*getDataTable("Stage")->row(-1))["Heroexp Reward"],
                 "which the arena gives by Stage.csv, Stage ID -1");
    // After the loop this is the highest level that has a row, and its limit for heroes decides
    // how far the table Levels must reach.
    below = row;
  }
  // Without any player level this is 0, and the loop below does not run.
  const int highest = below ? below->integer("Max Hero Level") : 0;
  for (int level = 1; level <= highest; ++level) {
    const DataRow* row = getDataTable("Levels")->row(level);
    report.expect(row, "Levels", "Level " + std::to_string(level), "is missing");
    if (!row) continue;
    // Compares two truths, so it works both ways: below the highest level Exp must be above 0, and
    // at the highest it must not be.
    report.expect((row->number("Exp") > 0) == (level < highest), *row, "Exp",
                  level < highest ? "is 0 below the highest level" : "should be 0 at the highest level");
    report.expect(row->number("Arena HP Mult") > 0, *row, "Arena HP Mult", "should be above 0");
  }
}

}  // namespace

// No check hands anything to the next one; each looks up its tables itself, and only the report is
// shared.
void checkCampaign(Report& report) {
  checkStages(report);
  checkWaves(report);
  checkRaids(report);
  checkTrialGroups(report);
  checkLevels(report);
}
