// The rules of the battle tables: Skill, Buff, UnitRank, Puppet, AnimDuration, AnimAtkFrame and Period.

#include <algorithm>
#include <cmath>
#include <set>

#include "check.h"
#include "tables/attributes.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

// --- what the battle scripts take for granted ---

// Traits that a skill must have because a script relies on them without a test.
enum Trait : unsigned {
  Projectile = 1 << 0,
  Lob = 1 << 1,  // a projectile that gravity pulls down
  Area = 1 << 2,
  NoArea = 1 << 3,
  Buff = 1 << 4,      // lays a buff
  Shield = 1 << 5,    // lays a shield
  Oneself = 1 << 6,   // aimed at the caster
  Selector = 1 << 7,  // picks its target by a rule of its own
  BothSides = 1 << 8,
  Never = 1 << 9,   // cast by a script only, so its first cooldown outlasts a battle
  Tiles = 1 << 10,  // knows how its projectile flies, though it strikes directly
};

struct ScriptedSkill {
  const char* name;
  unsigned traits;
  int strikes;  // attack frames in one of its actions
};

const std::vector<ScriptedSkill> scriptedSkills = {
    {"Kael_atk", 0, 1},
    {"Kael_book", 0, 8},
    {"Kael_all", Buff, 1},
    {"Kael_ice3", Buff, 1},
    {"Kael_ice2fire", 0, 1},
    {"Kael_ice2lightning", 0, 1},
    {"Kael_fire3", Area, 1},
    {"Kael_fire2ice", 0, 1},
    {"Kael_fire2lightning", Projectile | Area, 1},
    {"Kael_lightning3", Area, 2},
    {"Kael_lightning2fire", Buff, 1},
    {"Kael_lightning2ice", 0, 1},
    {"Lancer_atk", Area, 1},
    {"Lancer_ult", Area, 8},
    {"Lancer_atk3", Projectile, 1},
    {"TB_ult", Oneself | Buff, 2},
    {"BossTB_atk6", Oneself | Buff, 2},
    {"TB_atk", Tiles, 1},
    {"BossTB_atk", Tiles, 1},
    {"WL_ult", Projectile | Area, 1},
    {"WL_atk2", BothSides | Buff, 1},
    {"WL_atk3", 0, 1},
    {"WL_atk4", Never, 1},
    {"Infernal_atk3", Area | Never, 1},
    {"Necromancersr_atk2", NoArea, 1},
    {"TitanHead_atk", Projectile, 1},
    {"TitanHead_atk3", 0, 2},
    {"TitanHead_atk4", Projectile, 1},
    {"TitanHead_atk5", Shield, 1},
    {"BossVare_atk2", 0, 1},
    {"BossVare_atk4", Projectile, 1},
    {"Phoenix_pasv", Never, 1},
    {"Phoenix_atk2", Buff, 1},
    {"SNK_pasv2", Buff | Never, 1},
    {"SuicideGoblinjr_atk", Area, 1},
    {"KOTL_ult", 0, 2},
    {"BossKOTL_atk4", 0, 2},
    {"Sniper_ult", 0, 1},
    {"Sniper_atk3", Lob, 1},
    {"NEC_ult", Selector, 1},
    {"NEC_atk2", Projectile | NoArea | BothSides, 1},
    {"Marine_ult", Area, 2},
    {"Marine_atk", 0, 1},
    {"Marine_atk2", Oneself | Buff, 1},
    {"BossSil_atk4", 0, 1},
    {"BossHuskar_atk", 0, 1},
    {"BossHuskar_atk2", 0, 1},
    {"BossHuskar_atk3", 0, 2},
    {"Archer_atk2", Lob, 1},
    {"Gorilla_atk2", Lob, 1},
    {"Mortar_atk", Lob, 1},
    {"DR_ult", Lob | Selector, 1},
    {"OM_atk2", Lob, 1},
    {"Med_atk2", Projectile | NoArea, 1},
    {"Lich_ult", Projectile, 1},
    {"Luna_atk3", Projectile | NoArea, 1},
    {"TK_ult", Projectile, 1},
    {"TK_atk3", Projectile, 1},
    {"AV_ult", Projectile | Selector, 1},
    {"AV_atk2", Projectile, 1},
    {"AV_atk3", 0, 12},
    {"AncientTreant_atk", Projectile, 1},
    {"OD_ult", 0, 1},
    {"SF_ult", Area, 1},
    {"SF_atk3", Buff | Never, 1},
    {"AM_ult", 0, 2},
    {"AM_atk2", 0, 1},
    {"JUGG_ult", 0, 6},
    {"JUGG_atk2", 0, 8},
    {"CW_atk3", 0, 2},
    {"Huskar_ult", 0, 2},
    {"Panda_ult", Tiles, 7},
    {"VS_atk2", Projectile, 1},
    {"BB_ult", Buff, 1},
    {"BB_atk3", Area, 1},
    {"LOA_ult", Shield, 1},
    {"LOA_atk2", BothSides, 1},
    {"LOA_atk3", Shield, 1},
    {"Footman_atk2", Shield, 1},
    {"SP_atk3", Shield, 1},
    {"TA_ult", 0, 3},
    {"TA_atk2", Shield, 1},
    {"TA_atk4", Area, 1},
    {"DP_ult", Buff, 1},
    {"THD_ult", Buff, 1},
    {"DOTsr_atk2", Buff, 1},
    {"Spider_atk2", Buff, 1},
    {"Sorceress_atk2", Buff, 1},
    {"Razor_atk3", Buff, 1},
    {"SilverDragon_atk_ice", Buff, 1},
    {"SilverDragon_atk2_ice", Buff, 1},
    {"SilverDragon_atk3_ice", 0, 1},
    {"SilverDragon_ice_mark", Area | Never, 1},
    // The opening battle changes these.
    {"Vare_atk2", 0, 1},
    {"CM_atk2", 0, 1},
    {"Zeus_atk3", 0, 1},
    {"Axe_ult", 0, 1},
    {"Med_ult", 0, 1},
};

// Skills of two actions, of which a cast plays one.
const std::vector<const char*> twoActions = {"Kael_atk", "Lancer_atk", "Marine_atk", "AM_atk2"};

// Script arguments that name a buff.
struct BuffArgument {
  const char* skill;
  qv::ColumnName column;
};
const std::vector<BuffArgument> buffArguments = {{"QOP_atk3", "Script Arg1"},
                                                 {"Razor_atk3", "Script Arg1"},
                                                 {"AV_atk3", "Script Arg1"},
                                                 {"WL_atk2", "Script Arg2"},
                                                 {"Infernal_atk3", "Script Arg2"}};

const std::vector<int> scriptedBuffs = {5,   6,   7,   14,  17,  19,  34,  35,  48,  49,  56,  65,  70,  89,
                                        90,  92,  97,  98,  106, 110, 111, 113, 120, 123, 125, 126, 128, 129,
                                        134, 135, 137, 145, 148, 149, 150, 151, 152, 158, 159, 160, 162, 163};

const std::set<std::string> controlEffects = {
    "frozen",       "stun",         "immoblilize",  "silence",        "disarm",    "disableAI",
    "imprisonment", "untargetable", "invulnerable", "uncontrollable", "enchanted", "building",
    "stable",       "fix",          "unheal",       "noHPR"};

// Columns that would hide those of the catalogue or of the buff.
const std::vector<const char*> foreignColumns = {
    "CD",   "Priority", "Slot", "Interruptable", "Skill Tags", "Skill Name", "Display Name",
    "HPR",  "AD",       "AP",   "ARM",           "MR",         "DODG",       "HAST",
    "MIMU", "PIMU",     "Time", "Shield Value"};

// --- helpers ---

bool active(const DataRow& skill) {
  return skill.text("Active Type") == "active";
}

const DataRow* skillRow(int group) {
  return getDataTable("Skill")->row(group, 0);
}

std::string resourceOf(const std::string& puppet) {
  const DataRow* row = getDataTable("Puppet")->row(puppet);
  return row ? row->text("Resource") + ".cha" : std::string();
}

int strikesOf(const std::string& puppet, const std::string& action) {
  const qv::DataLevel* figure = getDataTable("AnimAtkFrame")->level(resourceOf(puppet));
  const qv::DataLevel* events = figure ? figure->level(action) : nullptr;
  return events ? static_cast<int>(events->entries.size()) : 0;
}

bool wholeFrame(double seconds) {
  double frames = seconds * 24;
  return std::abs(frames - std::round(frames)) < 0.0001;
}

// The looks that a unit may wear in a battle: its own, those of its phases, and those of its own buffs.
std::set<std::string> puppetsOf(const DataRow& unit) {
  std::set<std::string> result = {unit.text("Puppet")};
  if (const qv::DataLevel* phases = getDataTable("Period")->level(unit.integer("Period Group"))) {
    for (const auto& [key, entry] : phases->entries) result.insert(entry.row->text("Puppet ID"));
  }
  const qv::DataLevel* skills = getDataTable("SkillGroup")->level(unit.integer("ID"));
  for (const auto& [key, entry] : skills->entries) {
    const DataRow* skill = skillRow(entry.row->integer("Skill Group ID"));
    const DataRow* buff = skill ? getDataTable("Buff")->row(skill->integer("Buff ID")) : nullptr;
    if (buff && buff->has("Puppet")) result.insert(buff->text("Puppet"));
  }
  return result;
}

// --- the tables ---

void checkSkill(Report& report, const DataRow& unit, const DataRow& entry, const DataRow& skill) {
  const std::string& name = entry.text("Skill Name");
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "Skill", name, what);
  };
  expect(skill.has("Description"), "no description");
  for (int n = 1; n <= 4; ++n) {
    std::string field = entry.text("Growth " + std::to_string(n) + " Field");
    if (field.empty() || skill.columns().places.contains(field)) continue;
    const DataRow* buff = getDataTable("Buff")->row(skill.integer("Buff ID"));
    expect(buff && buff->columns().places.contains(field), "nothing of it can grow in " + field);
  }
  if (entry.flag("Awake")) expect(!active(skill), "awakens by itself");
  if (!active(skill)) return;

  const std::string& track = skill.text("Track Type");
  expect(track != "projectile" || (skill.number("Tile XY Speed") > 0 && skill.has("Tile Art")),
         "a projectile without speed or picture");
  expect(track != "chain" || (skill.number("Chain Jumps") >= 1 && skill.number("Chain Gap") > 0),
         "a chain without jumps");
  expect(!skill.has("AOE Origin") || (skill.has("AOE Shape") && skill.number("Shape Arg1") > 0),
         "an area without shape");
  expect(skill.number("Knock Back") == 0 || skill.number("Knock Up") > 0, "pushes without lifting");
  expect(skill.number("CRIT%") > 0, "no critical hits");
  int buff = skill.integer("Buff ID");
  expect(buff == 0 || getDataTable("Buff")->row(buff), "no Buff " + std::to_string(buff));
  for (const std::string& puppet : puppetsOf(unit)) {
    for (const std::string& action : skill.texts("Action(s)")) {
      expect(strikesOf(puppet, action) > 0, puppet + " cannot perform " + action);
    }
  }
}

void checkSkillsOf(Report& report, const DataRow& unit) {
  const std::string& name = unit.text("Name");
  auto expect = [&](bool condition, const std::string& what) {
    report.expect(condition, "Skill", name, what);
  };
  const qv::DataLevel* slots = getDataTable("SkillGroup")->level(unit.integer("ID"));
  if (!slots) return expect(false, "no skills");
  std::set<double> priorities;
  bool knowsBasic = false;
  for (const auto& [slot, found] : slots->entries) {
    const DataRow& entry = *found.row;
    const DataRow* skill = skillRow(entry.integer("Skill Group ID"));
    if (!skill) {
      expect(false, "no row for " + entry.text("Skill Name"));
      continue;
    }
    checkSkill(report, unit, entry, *skill);
    bool ultimate = unit.text("Unit Type") == "Hero" && entry.integer("Slot") == 1;
    expect(skill->flag("Manual") == ultimate, "its ultimate, and nothing else, is cast by hand");
    expect(!ultimate || (active(*skill) && skill->number("Cost MP") <= 1000), "its ultimate cannot be cast");
    if (active(*skill)) {
      expect(priorities.insert(entry.number("Priority")).second, "two active skills of one priority");
    }
    if (entry.integer("Skill Group ID") == unit.integer("Basic Skill")) {
      knowsBasic = active(*skill) && !skill->flag("Manual") && skill->number("Max Range") > 5;
    }
  }
  expect(knowsBasic, "no usable basic attack");
}

void checkScriptedSkills(Report& report) {
  std::map<std::string, const DataRow*> entries;
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) entries[entry->text("Skill Name")] = entry;
  auto find = [&](const char* name) -> const DataRow* {
    auto found = entries.find(name);
    const DataRow* skill =
        found == entries.end() ? nullptr : skillRow(found->second->integer("Skill Group ID"));
    report.expect(skill, "Skill", name, "missing");
    return skill;
  };
  for (const ScriptedSkill& wanted : scriptedSkills) {
    const DataRow* skill = find(wanted.name);
    if (!skill) continue;
    auto needs = [&](unsigned trait, bool holds, const char* what) {
      report.expect(!(wanted.traits & trait) || holds, "Skill", wanted.name, what);
    };
    const DataRow* buff = getDataTable("Buff")->row(skill->integer("Buff ID"));
    const std::string& target = skill->text("Target Type");
    bool flies = skill->number("Tile XY Speed") > 0 && skill->has("Tile Art");
    report.expect(active(*skill), "Skill", wanted.name, "not active");
    needs(Projectile | Lob, skill->text("Track Type") == "projectile", "no projectile");
    needs(Lob, skill->number("Tile Gravity") < 0, "its projectile never comes down");
    needs(Area, skill->has("AOE Origin"), "no area");
    needs(NoArea, !skill->has("AOE Origin"), "an area where single hits are needed");
    needs(Buff | Shield, buff, "no buff");
    needs(Shield, buff && buff->number("Shield Value") > 0 && buff->has("Shield Type"), "no shield");
    needs(Oneself, target == "self" && !skill->has("AOE Origin"), "not aimed at the caster alone");
    needs(Selector, target != "self" && target != "target", "does not choose its target");
    needs(BothSides, skill->integer("Affected Camp") == 0, "reaches one side only");
    needs(Never, skill->number("Init CD") > 90, "may be cast");
    needs(Tiles, flies, "does not say how its projectile flies");
    const DataRow* unit = getDataTable("Unit")->row(entries[wanted.name]->integer("Caster ID"));
    int strikes = 0;
    for (const std::string& action : skill->texts("Action(s)")) {
      strikes = std::max(strikes, strikesOf(unit->text("Puppet"), action));
    }
    report.expect(strikes >= wanted.strikes, "AnimAtkFrame", wanted.name,
                  "needs " + std::to_string(wanted.strikes) + " attack frames");
  }
  for (const char* name : twoActions) {
    const DataRow* skill = find(name);
    report.expect(skill && skill->texts("Action(s)").size() == 2, "Skill", name, "needs two actions");
  }
  for (const auto& [name, column] : buffArguments) {
    const DataRow* skill = find(name);
    report.expect(skill && getDataTable("Buff")->row(skill->integer(column)), "Skill", name,
                  std::string(column) + " names no buff");
  }
  // A volley has room for five arrows at every level.
  const DataRow* volley = find("DR_ult");
  double growth = entries["DR_ult"]->number("Growth 2 Value");
  report.expect(volley && volley->number("Script Arg1") + 89 * growth < 26, "Skill", "DR_ult",
                "too many arrows");
}

void checkBuffs(Report& report) {
  auto table = getDataTable("Buff");
  std::set<std::string> names;
  const std::set<std::string> negative = {"frozen", "stun",         "immoblilize", "silence",
                                          "disarm", "imprisonment", "enchanted"};
  for (const DataRow* buff : table->rows()) {
    std::string id = keyOf(*buff, {"ID"});
    auto expect = [&](bool condition, const std::string& what) {
      report.expect(condition, "Buff", id, what);
    };
    expect(names.insert(buff->text("Name")).second, "a second " + buff->text("Name"));
    for (const std::string& effect : buff->texts("Control Effects")) {
      expect(effect.empty() || controlEffects.contains(effect), "no effect " + effect);
      int number = buff->integer("ID");
      expect(!negative.contains(effect) || (number != 126 && number != 129 && number != 135),
             "an egg must not refuse this buff");
    }
    bool shield = buff->number("Shield Value") > 0;
    const std::string& type = buff->text("Shield Type");
    expect(!shield || type == "AD" || type == "AP" || type == "all", "a shield against nothing");
    expect(!buff->has("Puppet") || getDataTable("Puppet")->row(buff->text("Puppet")), "no such puppet");
  }
  for (int id : scriptedBuffs) {
    report.expect(table->row(id), "Buff", std::to_string(id), "missing, a battle script lays it");
  }
  for (const char* name :
       {"PIMU", "MIMU", "unheal", "Building_boss", "ExBossSpider_Invulnerable", "Spider_atk2"}) {
    report.expect(table->row(name), "Buff", name, "missing, it is looked up by name");
  }
  auto holds = [&](const auto& key, qv::ColumnName column, double atLeast) {
    const DataRow* buff = table->row(key);
    report.expect(buff && buff->number(column) >= atLeast, "Buff", std::string(column),
                  "too little on a scripted buff");
  };
  holds("PIMU", "PIMU", 100);
  holds("MIMU", "MIMU", 100);
  holds(134, "Time", 7);
  holds(158, "Shield Value", 1);
  holds("TitanHead_atk5", "Time", 1);
  for (const char* name : {"TB_ult", "BossTB_atk6"}) {
    const DataRow* buff = table->row(name);
    report.expect(buff && buff->flag("Clear On Death "), "Buff", name, "outlives its owner");
  }
}

void checkRanks(Report& report) {
  auto table = getDataTable("UnitRank");
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    double highestCost = 0;
    if (const qv::DataLevel* slots = getDataTable("SkillGroup")->level(unit->integer("ID"))) {
      for (const auto& [slot, entry] : slots->entries) {
        const DataRow* skill = skillRow(entry.row->integer("Skill Group ID"));
        if (skill) highestCost = std::max(highestCost, skill->number("Cost MP"));
      }
    }
    bool monster = unit->text("Unit Type") == "Monster";
    const DataRow* below = nullptr;
    for (int rank = 1; rank <= 12; ++rank) {
      const DataRow* row = table->row(unit->integer("ID"), rank);
      std::string place = unit->text("Name") + ", " + std::to_string(rank);
      report.expect(row, "UnitRank", place, "missing");
      if (!row) continue;
      if (monster) {
        report.expect(row->number("E.HP") > 0 && row->number("E.AD") + row->number("E.AP") > 0, "UnitRank",
                      place, "a monster without health or attack");
        report.expect(row->number("E.MP") >= std::max(1.0, highestCost), "UnitRank", place,
                      "too little mana");
      }
      report.expect(row->number("SKL") == 0 && row->number("E.SKL") == 0, "UnitRank", place, "raises skills");
      for (std::string_view attribute : qv::attrib_names) {
        for (const std::string& column : {std::string(attribute), "E." + std::string(attribute)}) {
          report.expect(row->number(column) >= (below ? below->number(column) : 0), "UnitRank", place,
                        column + " falls");
        }
      }
      below = row;
    }
  }
}

void checkFigures(Report& report) {
  auto durations = getDataTable("AnimDuration");
  auto needs = [&](const std::string& puppet, const std::string& action) {
    const DataRow* row = durations->row(resourceOf(puppet), action);
    report.expect(row && row->number("Duration") > 0, "AnimDuration", puppet, "no " + action);
  };
  for (const DataRow* puppet : getDataTable("Puppet")->rows()) {
    report.expect(puppet->has("Resource") && puppet->number("Scale") > 0, "Puppet", puppet->text("Puppet"),
                  "no resource or scale");
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    bool hero = unit->text("Unit Type") == "Hero";
    for (const std::string& puppet : puppetsOf(*unit)) {
      for (const char* action : {"Idle", "Move", "Damaged", "Death"}) needs(puppet, action);
    }
    if (!hero) continue;
    needs(unit->text("Puppet"), "Cheer");
    report.expect(resourceOf(unit->text("Puppet")) == unit->text("Puppet"), "Puppet", unit->text("Name"),
                  "a hero's figure is found by its own name");
  }
  // Those who are summoned, transformed back or raised again.
  for (const char* puppet : {"SkeletonWarrior.cha", "Infernal.cha", "TB.cha", "TBult.cha", "Naga2.cha",
                             "FireElement.cha", "Lancer.cha", "SNK.cha"}) {
    needs(puppet, "Birth");
  }
  for (const char* part : {"TitanHead_up.cha", "TitanHead_down.cha"}) {
    for (const char* action : {"Idle", "atk2", "Idle1change2", "Idle2"}) needs(part, action);
  }
  for (const DataRow* row : durations->rows()) {
    report.expect(wholeFrame(row->number("Duration")), "AnimDuration", keyOf(*row, {"Cha", "Action"}),
                  "not a whole frame");
  }
  // A blow in the last tick of its action is never struck, and the ticks of a figure in haste are longer.
  constexpr double rest = 0.2;
  for (const DataRow* row : getDataTable("AnimAtkFrame")->rows()) {
    const DataRow* action = durations->row(row->text("Cha"), row->text("Action"));
    double time = row->number("Time");
    report.expect(action && time > 0 && time < action->number("Duration") - rest && wholeFrame(time),
                  "AnimAtkFrame", keyOf(*row, {"Cha", "Action", "Time"}),
                  "outside of its action, too close to its end, or between frames");
  }
}

void checkPhases(Report& report) {
  // The units that have phases, and how many their scripts need.
  const std::vector<std::tuple<int, int, int>> groups = {{1, 137, 2}, {2, 135, 2}, {3, 136, 2},
                                                         {4, 138, 2}, {5, 139, 1}, {6, 140, 2},
                                                         {7, 49, 2},  {8, 141, 5}, {9, 142, 3}};
  auto table = getDataTable("Period");
  report.expect(!table->level(0), "Period", "0", "every unit without phases would have these");
  for (const auto& [group, unit, count] : groups) {
    for (int number = 1; number <= count; ++number) {
      const DataRow* phase = table->row(group, number);
      std::string place = std::to_string(group) + ", " + std::to_string(number);
      report.expect(phase, "Period", place, "missing");
      if (!phase) continue;
      report.expect(getDataTable("Puppet")->row(phase->text("Puppet ID")), "Period", place, "no such puppet");
      std::set<int> own;
      for (const auto& [slot, entry] : getDataTable("SkillGroup")->level(unit)->entries) {
        int skill = entry.row->integer("Skill Group ID");
        if (skillRow(skill) && active(*skillRow(skill))) own.insert(skill);
      }
      bool listsBasic = false;
      for (const std::string& text : phase->texts("Skill List")) {
        if (text.empty()) continue;
        report.expect(own.contains(std::stoi(text)), "Period", place,
                      "not an active skill of its own: " + text);
        listsBasic = listsBasic || std::stoi(text) == phase->integer("Basic Skill");
      }
      report.expect(listsBasic, "Period", place, "its basic attack is not in its list");
      const std::string& enter = phase->text("Enter Action");
      report.expect(
          enter.empty() || getDataTable("AnimDuration")->row(resourceOf(phase->text("Puppet ID")), enter),
          "Period", place, "its figure does not know " + enter);
    }
  }
}

}  // namespace

void checkBattle(Report& report) {
  for (const DataRow* unit : getDataTable("Unit")->rows()) checkSkillsOf(report, *unit);
  for (const char* column : foreignColumns) {
    report.expect(!getDataTable("Skill")->columns().places.contains(column), "Skill", column,
                  "hides the value of another table");
  }
  checkScriptedSkills(report);
  checkBuffs(report);
  checkRanks(report);
  checkFigures(report);
  checkPhases(report);
}
