// The rules of the catalogues: Unit, SkillGroup, NPC and Avatar.

#include <cmath>
#include <set>

#include "battle/heroes/script.h"
#include "check.h"
#include "core/localstring.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

// --- fighters ---

// Heroes stand below this number, monsters above it.
constexpr int boundary = 100;

// What a column may hold.
struct Choice {
  ColumnName column;
  std::set<std::string> values;
};

const std::vector<Choice> heroChoices = {{"Initial Stars", {"1", "2", "3"}},
                                         {"Max Stars", {"5"}},
                                         {"Gender", {"ACTSTAGEGROUP.FEMALE", "UNIT.MALE"}},
                                         {"Bg Color", {"blue", "red", "green"}},
                                         {"MP Gain Rate", {"600", "700", "800", "900", "1000"}}};
const std::vector<Choice> monsterChoices = {{"MP Gain Rate", {"1000"}}, {"HP Layers", {"0", "10"}}};

// Between what values the numbers of heroes lie; the strength of battles is weighed out for these.
struct Range {
  ColumnName column;
  double lowest, highest;
};

const std::vector<Range> ranges = {
    {"STR", 12.2, 22.5}, {"INT", 11.2, 25.2}, {"AGI", 8.1, 24.2},   {"HP", 164, 200},
    {"MP", 1000, 1001},  {"AD", 6, 38.4},     {"ARM", -2.82, 2.48}, {"Collide Radius", 16, 22},
    {"+STR1", 1.2, 3.3}, {"+STR5", 3.6, 9.9}, {"+INT1", 1, 4},      {"+INT5", 2.9, 9.9},
    {"+AGI1", 0.9, 3.2}, {"+AGI5", 2.7, 9.8},
};

const std::map<std::string, std::string> heroTypes = {
    {"STR", "HERO_EQUIP.STRENGTH"}, {"AGI", "HERO_EQUIP.AGILITY"}, {"INT", "HERO_EQUIP.INTELLIGENCE"}};

bool isHero(const DataRow& unit) {
  return unit.text("Unit Type") == "Hero";
}

void checkChoices(Report& report, const DataRow& unit) {
  for (const Choice& choice : isHero(unit) ? heroChoices : monsterChoices) {
    std::string value = qv::textOf(unit[choice.column]);
    report.expect(choice.values.contains(value), "Unit", unit.text("Name"),
                  std::string(choice.column) + " is " + value);
  }
}

// Each star adds the same to a growth.
bool growsEvenly(const DataRow& unit, const std::string& attribute) {
  auto growth = [&](int stars) { return unit.number("+" + attribute + std::to_string(stars)); };
  double step = growth(2) - growth(1);
  for (int stars = 2; stars < 5; ++stars) {
    if (std::abs(growth(stars + 1) - growth(stars) - step) > 0.0011) return false;
  }
  return step > 0;
}

void checkHero(Report& report, const DataRow& unit) {
  const std::string& name = unit.text("Name");
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "Unit", name, what);
  };
  for (const Range& range : ranges) {
    double value = unit.number(range.column);
    expect(value >= range.lowest && value <= range.highest, std::string(range.column) + " out of range");
  }
  for (const char* attribute : {"STR", "INT", "AGI"}) {
    expect(growsEvenly(unit, attribute), std::string("uneven growth of ") + attribute);
  }
  expect(unit.text("Puppet") == name + ".cha", "a figure of another name");
  for (const ColumnName column : ColumnNames{"Art", "Icon Name", "Art Name", "Voice Move", "Voice Ready"}) {
    expect(unit.has(column), "no " + std::string(column));
  }
}

void checkMonster(Report& report, const DataRow& unit) {
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "Unit", unit.text("Name"), what);
  };
  for (const Range& range : ranges) {
    const std::string column(range.column);
    expect(column == "Collide Radius" || unit.number(column) == 0, column + " belongs into UnitRank");
  }
  expect((unit.integer("HP Layers") > 0) == unit.has("Boss Portrait"), "a boss bar without portrait");
  for (const ColumnName column : ColumnNames{"Gender", "Icon Name", "Art", "Bg Color"}) {
    expect(!unit.has(column), std::string(column) + " on a monster");
  }
}

void checkUnits(Report& report) {
  auto table = getDataTable("Unit");
  std::set<std::string> names, portraits;
  for (const DataRow* unit : table->rows()) {
    int id = unit->integer("ID");
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "Unit", std::to_string(id), what);
    };
    expect(isHero(*unit) ? id >= 1 && id < boundary : id > boundary, "outside of its family");
    expect(names.insert(unit->text("Name")).second, "a second " + unit->text("Name"));
    auto type = heroTypes.find(unit->text("Main Attrib"));
    expect(type != heroTypes.end() && type->second == unit->text("Hero Type"), "shown as another type");
    const std::string& row = unit->text("Position Type");
    expect(row == "UNIT.FRONT_ROW" || row == "UNIT.MIDDLE_ROW" || row == "UNIT.REAR_ROW", "in no row");
    expect(unit->has("Portrait") && unit->has("Display Name"), "no portrait or name");
    const std::string& script = unit->text("Script");
    expect(script.empty() || qv::battle::heroes::findScript(script),
           "there is no src/" + script + ".cpp, or its name begins with a small letter");
    checkChoices(report, *unit);
    if (isHero(*unit)) {
      expect(portraits.insert(unit->text("Portrait")).second, "the portrait of another hero");
      checkHero(report, *unit);
    } else {
      checkMonster(report, *unit);
    }
  }
}

// --- skills ---

// What a passive skill raises, and the word for it in the keys of its texts.
const std::map<std::string, std::string> attributeWords = {{"STR", "STRENGTH"},
                                                           {"AGI", "AGILITY"},
                                                           {"INT", "INTELLIGENCE"},
                                                           {"AP", "MAGIC_POWER"},
                                                           {"AD", "ATTACK"},
                                                           {"HP", "MAX_HP"},
                                                           {"DODG", "DODGE"},
                                                           {"CRIT", "CRIT"},
                                                           {"MCRIT", "MAGIC_CRIT"},
                                                           {"HAST", "ATTACK_SPEED"},
                                                           {"ARMP", "ARMOR_PENETRATION"},
                                                           {"MR", "MAGIC_DEFENCE"},
                                                           {"PIMU", "LESS_PHYSICAL_DAMAGE"}};

// Screens put numbers where the text has "#" and "##"; a text must keep the marks that its key promises.
bool keepsMarks(const std::string& key) {
  std::string text = qv::LSTR(key);
  bool whole = key.find("##") != std::string::npos;
  if (whole) return text.find("##") != std::string::npos;
  return key.find('#') == std::string::npos || text.find('#') != std::string::npos;
}

void checkGrowth(Report& report, const DataRow& entry) {
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "SkillGroup", entry.text("Skill Name"), what);
  };
  bool ended = false;
  for (int n = 1; n <= 4; ++n) {
    std::string column = "Growth " + std::to_string(n);
    bool grows = entry.has(column + " Field");
    expect(!grows || !ended, "a growth behind a gap");
    ended = ended || !grows;
    for (const char* text : {" Popup", " Summary"}) {
      const std::string& key = entry.text(column + text);
      expect(key.empty() || (grows && keepsMarks(key)), "nothing to show in " + key);
    }
  }
}

// The texts of a passive skill name the attribute that it raises.
void checkPassive(Report& report, const DataRow& entry) {
  const DataRow* skill = getDataTable("Skill")->row(entry.integer("Skill Group ID"), 0);
  if (!skill || skill->text("Active Type") != "passive") return;
  auto word = attributeWords.find(skill->text("Passive Attr"));
  const std::string& summary = entry.text("Growth 1 Summary");
  report.expect(word != attributeWords.end() && summary.ends_with("_" + word->second), "SkillGroup",
                entry.text("Skill Name"), "raises " + skill->text("Passive Attr") + ", but shows " + summary);
}

// Slots 1 to 4 of a hero are shown to the player.
void checkShownSlots(Report& report, const DataRow& unit) {
  constexpr int unlocks[] = {1, 2, 4, 7}, levels[] = {1, 1, 21, 41};
  constexpr int elementMaster = 53;  // knows everything from the start
  for (int slot = 1; slot <= 4; ++slot) {
    const DataRow* entry = getDataTable("SkillGroup")->row(unit.integer("ID"), slot);
    std::string place = unit.text("Name") + ", " + std::to_string(slot);
    report.expect(entry, "SkillGroup", place, "missing");
    if (!entry) continue;
    for (const ColumnName column :
         ColumnNames{"Display Name", "Growth 1 Field", "Growth 1 Popup", "Growth 1 Summary"}) {
      report.expect(entry->has(column), "SkillGroup", place, "no " + std::string(column));
    }
    bool early = unit.integer("ID") == elementMaster;
    report.expect(entry->integer("Unlock") == (early ? 1 : unlocks[slot - 1]) &&
                      entry->integer("Init Level") == (early ? 1 : levels[slot - 1]),
                  "SkillGroup", place, "opens at an unusual rank or level");
  }
}

void checkSkillGroups(Report& report) {
  auto units = getDataTable("Unit");
  std::set<int> groups;
  std::set<std::string> names;
  std::set<int> withBasicAttack;
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) {
    const std::string& name = entry->text("Skill Name");
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "SkillGroup", name, what);
    };
    int group = entry->integer("Skill Group ID");
    expect(groups.insert(group).second, "a second group " + std::to_string(group));
    expect(names.insert(name).second, "a second skill of this name");
    const DataRow* unit = units->row(entry->integer("Caster ID"));
    expect(unit && unit->text("Name") == entry->text("Caster Name"), "no such caster");
    if (unit && unit->integer("Basic Skill") == group) {
      withBasicAttack.insert(unit->integer("ID"));
      expect(entry->integer("Unlock") == 1 && entry->integer("Unlock For Monster") == 1,
             "a basic attack that has to be unlocked");
    }
    checkGrowth(report, *entry);
    checkPassive(report, *entry);
  }
  for (const DataRow* unit : units->rows()) {
    report.expect(withBasicAttack.contains(unit->integer("ID")), "SkillGroup", unit->text("Name"),
                  "no basic attack");
    if (isHero(*unit)) checkShownSlots(report, *unit);
  }
}

// --- boss parts and head pictures ---

void checkAvatars(Report& report) {
  auto table = getDataTable("Avatar");
  const DataRow* basic = table->row(1);
  report.expect(basic && !basic->has("Requirement Type"), "Avatar", "1", "not free for everyone");
  report.expect(!table->row(100), "Avatar", "100", "neither hero nor monster");
  const std::set<std::string> requirements = {"", "HeroRank", "PlayerLevel", "HaveItem"};
  for (const DataRow* avatar : table->rows()) {
    int id = avatar->integer("Avatar ID");
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "Avatar", std::to_string(id), what);
    };
    const std::string& requirement = avatar->text("Requirement Type");
    expect(requirements.contains(requirement), "no requirement " + requirement);
    expect(avatar->has("Picture"), "no picture");
    if (requirement != "HeroRank") continue;
    const DataRow* hero = getDataTable("Unit")->row(avatar->integer("Requirement ID"));
    expect(
        hero && avatar->integer("Requirement ID") == id && hero->text("Portrait") == avatar->text("Picture"),
        "the head of another hero");
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    if (isHero(*unit))
      report.expect(table->row(unit->integer("ID")), "Avatar", unit->text("Name"), "missing");
  }
}

}  // namespace

void checkCatalogues(Report& report) {
  checkUnits(report);
  checkSkillGroups(report);
  checkAvatars(report);
  for (int part : {1, 2}) {
    const DataRow* row = getDataTable("NPC")->row(part);
    report.expect(row && getDataTable("Puppet")->row(row->text("Puppet")), "NPC", std::to_string(part),
                  "missing, or without a figure");
  }
}
