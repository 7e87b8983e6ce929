// The rules of the battle tables: Skill, Buff, UnitRank, Puppet, AnimDuration, AnimAtkFrame and Period.

#include <algorithm>
#include <cmath>
#include <set>

#include "check.h"
#include "core/text.h"
#include "host/spelling.h"
#include "tables/attributes.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

// --- what the battle scripts take for granted ---

// Traits that a skill must have because a script relies on them without a test.
enum Trait : unsigned {
  // Each trait is a bit of its own, so that one number can ask for several: Projectile | Area is 1
  // + 4 = 5.
  Projectile = 1 << 0,
  Lob = 1 << 1,  // a projectile that gravity pulls down
  Area = 1 << 2,
  // This is the opposite demand, not the absence of Area. A skill with neither bit may strike an
  // area or not, as its row in the table likes.
  NoArea = 1 << 3,
  Buff = 1 << 4,      // lays a buff
  // A shield is laid by way of a buff, so this asks for all that Buff asks for, and for a shield
  // in that buff.
  Shield = 1 << 5,    // lays a shield
  Oneself = 1 << 6,   // aimed at the caster
  Selector = 1 << 7,  // picks its target by a rule of its own
  BothSides = 1 << 8,
  Never = 1 << 9,   // cast by a script only, so its first cooldown outlasts a battle
  Tiles = 1 << 10,  // knows how its projectile flies, though it strikes directly
};

// One row says what a script expects of its skill. checkScriptedSkills holds it against the
// tables.
struct ScriptedSkill {
  // Compared with the Skill Name in SkillGroup, letter by letter.
  const char* name;
  unsigned traits;
  int strikes;  // attack frames in one of its actions
};

// A row with 0 for its traits still demands something: the skill must exist, be active and have
// the blows. "Kael_book" needs no trait, but an action with at least 8 attack frames.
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
  // The column of Skill whose number must be the ID of a row in Buff.
  qv::ColumnName column;
};
const std::vector<BuffArgument> buffArguments = {{"QOP_atk3", "Script Arg1"},
                                                 {"Razor_atk3", "Script Arg1"},
                                                 {"AV_atk3", "Script Arg1"},
                                                 {"WL_atk2", "Script Arg2"},
                                                 {"Infernal_atk3", "Script Arg2"}};

// IDs of Buff. Only their presence is tested for the whole list; checkBuffs asks more of a few of
// them by hand.
const std::vector<int> scriptedBuffs = {5,   6,   7,   14,  17,  19,  34,  35,  48,  49,  56,  65,  70,  89,
                                        90,  92,  97,  98,  106, 110, 111, 113, 120, 123, 125, 126, 128, 129,
                                        134, 135, 137, 145, 148, 149, 150, 151, 152, 158, 159, 160, 162, 163};

// Columns that would hide those of the catalogue or of the buff.
const std::vector<const char*> foreignColumns = {
    "CD",   "Priority", "Slot", "Interruptable", "Skill Tags", "Skill Name", "Display Name",
    "HPR",  "AD",       "AP",   "ARM",           "MR",         "DODG",       "HAST",
    "MIMU", "PIMU",     "Time", "Shield Value"};

// --- helpers ---

bool active(const DataRow& skill) {
  return skill.text("Active Type") == "active";
}

// Skill has two keys. The row with 0 as the second speaks for the whole group in these checks, and
// the result is null if there is none.
const DataRow* skillRow(int group) {
  return getDataTable("Skill")->row(group, 0);
}

// Puppet leaves ".cha" off the Resource, while the animation tables have it in their column Cha.
// An unknown puppet gives an empty text.
std::string resourceOf(const std::string& puppet) {
  const DataRow* row = getDataTable("Puppet")->row(puppet);
  return row ? row->text("Resource") + ".cha" : std::string();
}

// AnimAtkFrame is keyed by figure, then action, and below that has one entry for each blow. A
// missing figure or action counts as 0 blows, so callers need no test of their own.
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
  // A set, as the same look may come from several phases or buffs and needs only one check.
  std::set<std::string> result = {unit.text("Puppet")};
  // A unit without phases finds nothing here, which holds only as long as Period has no group 0;
  // checkPhases sees to that.
  if (const qv::DataLevel* phases = getDataTable("Period")->level(unit.integer("Period Group"))) {
    for (const auto& [key, entry] : phases->entries) result.insert(entry.row->text("Puppet ID"));
  }
  const qv::DataLevel* skills = getDataTable("SkillGroup")->level(unit.integer("ID"));
  for (const auto& [key, entry] : skills->entries) {
    const DataRow* skill = skillRow(entry.row->integer("Skill Group ID"));
    // The buff is found through the Buff ID of each skill, whomever that skill is aimed at. A buff
    // without a Puppet leaves the look as it is.
    const DataRow* buff = skill ? getDataTable("Buff")->row(skill->integer("Buff ID")) : nullptr;
    if (buff && buff->has("Puppet")) result.insert(buff->text("Puppet"));
  }
  return result;
}

// --- the tables ---

void checkSkill(Report& report, const DataRow& unit, const DataRow& entry, const DataRow& skill) {
  const std::string& name = entry.text("Skill Name");
  for (int n = 1; n <= 4; ++n) {
    const std::string column = "Growth " + std::to_string(n) + " Field", field = entry.text(column);
    // An empty field means that this growth is not used. A column of Skill is enough; only a name
    // that Skill doesn't have is sought in the buff.
    if (field.empty() || skill.columns().places.contains(field)) continue;
    // This is null if the skill lays no buff, and then a field that only Buff.csv has is a
    // mistake, as there is no row in which it could grow.
    const DataRow* buff = getDataTable("Buff")->row(skill.integer("Buff ID"));
    report.expect(
        buff && buff->columns().places.contains(field), entry, column,
        "\"" + field + "\" is no column of Skill.csv, nor one of Buff.csv while the skill lays a buff");
  }
  if (entry.flag("Awake"))
    report.expect(!active(skill), skill, "Active Type", "should be \"passive\", as heroes awaken to " + name);
  // Passive skills are held to the growth fields and the awakening only. All that follows is about
  // casting and striking.
  if (!active(skill)) return;

  const std::string& track = skill.text("Track Type");
  // Two reports for one cell: it must be filled, and if it holds a number, that must be above 0.
  // So a Tile XY Speed of 0 fails although the cell isn't empty, while a word as in AOE Shape
  // passes the second test. If the condition is false, both pass.
  const auto needs = [&](bool condition, ColumnName column, const char* reason) {
    report.expect(!condition || skill.has(column), skill, column, std::string("is empty, but ") + reason);
    report.expect(!condition || !skill[column].isNumber() || skill.number(column) > 0, skill, column,
                  std::string("should be above 0, since ") + reason);
  };
  for (const ColumnName column : ColumnNames{"Tile XY Speed", "Tile Art"})
    needs(track == "projectile", column, "the skill throws a projectile");
  for (const ColumnName column : ColumnNames{"Chain Jumps", "Chain Gap"})
    needs(track == "chain", column, "the skill jumps from one to the next");
  // A filled AOE Origin is what marks a skill as one with an area, here and in
  // checkScriptedSkills.
  for (const ColumnName column : ColumnNames{"AOE Shape", "Shape Arg1"})
    needs(skill.has("AOE Origin"), column, "the skill strikes an area");
  // Knock Back may have either sign; only 0 means that nobody is pushed.
  needs(skill.number("Knock Back") != 0, "Knock Up", "whoever is pushed back is lifted, too");
  needs(true, "CRIT%", "every skill can strike critically");
  report.reference(skill, "Buff ID", "Buff");
  // The look can change in the middle of a battle, and the skill is still cast. So each action
  // needs a blow on every figure the unit may wear: two looks and two actions make four lookups.
  for (const std::string& puppet : puppetsOf(unit)) {
    for (const std::string& action : skill.texts("Action(s)")) {
      report.expect(strikesOf(puppet, action) > 0, skill, "Action(s)",
                    "AnimAtkFrame.csv has no blow for \"" + action + "\" of the figure " + puppet);
    }
  }
}

void checkSkillsOf(Report& report, const DataRow& unit) {
  const qv::DataLevel* slots = getDataTable("SkillGroup")->level(unit.integer("ID"));
  // Without any slots there is nothing to go through, so the check of this unit ends with one
  // report.
  if (!slots) return report.expect(false, unit, "SkillGroup.csv has no skills for " + unit.text("Name"));
  // Maps a priority to the first active skill that was found with it.
  std::map<double, std::string> priorities;
  bool knowsBasic = false;
  for (const auto& [slot, found] : slots->entries) {
    const DataRow& entry = *found.row;
    const std::string& name = entry.text("Skill Name");
    const DataRow* skill = skillRow(entry.integer("Skill Group ID"));
    report.expect(skill, entry, "Skill Group ID",
                  "Skill.csv has no row " + qv::textOf(entry["Skill Group ID"]));
    // The missing row has just been reported, and everything below reads from it.
    if (!skill) continue;
    checkSkill(report, unit, entry, *skill);
    // Slot 1 holds the ultimate of heroes only; what a monster has there is an ordinary skill.
    const bool ultimate = unit.text("Unit Type") == "Hero" && entry.integer("Slot") == 1;
    // This works both ways: an ultimate that isn't manual is reported, and so is any other skill
    // that is.
    report.expect(skill->flag("Manual") == ultimate, *skill, "Manual",
                  ultimate ? "should be \"yes\", as players cast ultimates"
                           : "should be empty; only ultimates are cast by hand");
    if (ultimate) {
      report.equal(*skill, "Active Type", "active", "as players cast ultimates");
    }
    // Passive skills are left out, so they may share a priority with others.
    if (active(*skill)) {
      // emplace keeps an entry that is there already and returns it. If A and B both have priority
      // 3, the call for B gives back A, and the names differ; for a new priority it gives back the
      // skill's own name.
      const std::string other = priorities.emplace(entry.number("Priority"), name).first->second;
      report.expect(other == name, entry, "Priority",
                    other + " has the priority " + qv::textOf(entry["Priority"]) + ", too");
    }
    // The basic skill must be one that the unit can use unaided, thus active and not manual. If no
    // slot holds it, knowsBasic stays false and the report below tells so.
    if (entry.integer("Skill Group ID") == unit.integer("Basic Skill")) {
      knowsBasic = active(*skill) && !skill->flag("Manual") && skill->number("Max Range") > 5;
    }
  }
  report.expect(
      knowsBasic, unit, "Basic Skill",
      qv::textOf(unit["Basic Skill"]) + " is no skill of his that is active, with a Max Range above 5");
}

void checkScriptedSkills(Report& report) {
  std::map<std::string, const DataRow*> entries;
  // If a skill name occurs twice in SkillGroup, the later row takes the place of the earlier one.
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) entries[entry->text("Skill Name")] = entry;
  // Gives null both if the name is missing in SkillGroup and if its row is missing in Skill.
  // Either is reported here, so callers just pass over a null.
  auto find = [&](const char* name) -> const DataRow* {
    auto found = entries.find(name);
    const DataRow* skill =
        found == entries.end() ? nullptr : skillRow(found->second->integer("Skill Group ID"));
    report.expect(skill, "SkillGroup", "",
                  std::string("needs the skill ") + name + ", which has a script, and its row in Skill.csv");
    return skill;
  };
  for (const ScriptedSkill& wanted : scriptedSkills) {
    const DataRow* skill = find(wanted.name);
    if (!skill) continue;
    // This is put behind each message, which is why some of the texts below end with a comma:
    // "should be below 0, so that it comes down, for the script of Sniper_atk3".
    const std::string reason = std::string(" for the script of ") + wanted.name;
    // The mask may hold several bits, and one of them in the wanted traits is enough to make the
    // demand. A row without any of them passes.
    const auto needs = [&](unsigned trait, bool holds, ColumnName column, const char* what) {
      report.expect(!(wanted.traits & trait) || holds, *skill, column, what + reason);
    };
    const DataRow* buff = getDataTable("Buff")->row(skill->integer("Buff ID"));
    const std::string& target = skill->text("Target Type");
    // Speed and picture are both needed for a projectile that can be seen to fly. The report names
    // the column of the speed, though either may be at fault.
    const bool flies = skill->number("Tile XY Speed") > 0 && skill->has("Tile Art");
    const bool hasArea = skill->has("AOE Origin");
    report.expect(active(*skill), *skill, "Active Type", "should be \"active\"" + reason);
    // Lob is in the mask, too, so rows of scriptedSkills that ask for Lob need not add Projectile.
    needs(Projectile | Lob, skill->text("Track Type") == "projectile", "Track Type",
          "should be \"projectile\"");
    needs(Lob, skill->number("Tile Gravity") < 0, "Tile Gravity",
          "should be below 0, so that it comes down,");
    needs(Area, hasArea, "AOE Origin", "should say where its area lies");
    needs(NoArea, !hasArea, "AOE Origin", "should be empty, as it strikes one by one");
    needs(Buff | Shield, buff, "Buff ID", "should name a buff");
    // The pointer is tested again because needs only reports and doesn't leave the loop. A shield
    // skill without a buff therefore gets two reports.
    needs(Shield, buff && buff->number("Shield Value") > 0 && buff->has("Shield Type"), "Buff ID",
          "should name a buff with Shield Value and Shield Type");
    needs(Oneself, target == "self" && !hasArea, "Target Type", "should be \"self\", without an area,");
    // "self" and "target" are the two values that choose nobody by a rule; any other is accepted.
    needs(Selector, target != "self" && target != "target", "Target Type",
          "should choose somebody, as \"nearest\" does,");
    needs(BothSides, skill->integer("Affected Camp") == 0, "Affected Camp", "should be 0, for both sides,");
    needs(Never, skill->number("Init CD") > 90, "Init CD", "should be above 90, longer than a battle,");
    needs(Tiles, flies, "Tile XY Speed", "should say how fast it flies, and Tile Art how it looks,");
    // The blows are counted on the caster's own puppet only. Its other looks are covered by
    // checkSkill, which asks for at least one blow on each.
    const DataRow* unit = getDataTable("Unit")->row(entries[wanted.name]->integer("Caster ID"));
    int strikes = 0;
    for (const std::string& action : skill->texts("Action(s)")) {
      // The action with the most blows counts, not the sum. With actions of 1 and 3 blows, a
      // script that wants 2 is content, one that wants 4 is not.
      strikes = std::max(strikes, strikesOf(unit->text("Puppet"), action));
    }
    report.expect(
        strikes >= wanted.strikes, "AnimAtkFrame", "Cha " + resourceOf(unit->text("Puppet")),
        "has " + std::to_string(strikes) + " blows, not " + std::to_string(wanted.strikes) + "," + reason);
  }
  for (const char* name : twoActions) {
    const DataRow* skill = find(name);
    // A missing skill passes here, as find has reported it already.
    report.expect(!skill || skill->texts("Action(s)").size() == 2, "Skill", name,
                  "Action(s) should name two, of which a cast plays one");
  }
  for (const auto& [name, column] : buffArguments) {
    const DataRow* skill = find(name);
    if (!skill) continue;
    // The number in the argument column is taken as an ID of Buff, so changing it in Skill.csv
    // without a matching row is caught here.
    report.expect(
        getDataTable("Buff")->row(skill->integer(column)), *skill, column,
        "Buff.csv has no row " + qv::textOf((*skill)[column]) + ", which the script of " + name + " lays");
  }
  // A volley has room for five arrows at every level.
  const DataRow* volley = find("DR_ult");
  const double growth = entries["DR_ult"]->number("Growth 2 Value");
  // Level 1 has the plain value, so level 90 has grown 89 times. From 5 with a growth of 0.2 it
  // gets to 5 + 17.8 = 22.8, which fits; with 0.25 it would be 27.25, which is too much.
  const double most = volley ? volley->number("Script Arg1") + 89 * growth : 0;
  report.expect(
      most < 26, *entries["DR_ult"], "Growth 2 Value",
      "lets the volley grow to " + qv::textOf(most) + " at level 90; there is room for less than 26");
}

void checkBuffs(Report& report) {
  auto table = getDataTable("Buff");
  // Maps a name to the ID of the first buff that has it. Names must be unique because buffs are
  // also looked up by name, as further down in this method.
  std::map<std::string, std::string> names;
  const std::set<std::string> negative = {"frozen", "stun",         "immoblilize", "silence",
                                          "disarm", "imprisonment", "enchanted"};
  // IDs of the buffs that an egg must be able to take.
  const std::set<int> laidOnEggs = {126, 129, 135};
  for (const DataRow* buff : table->rows()) {
    const std::string id = qv::textOf((*buff)["ID"]),
                      namesake = names.emplace(buff->text("Name"), id).first->second;
    report.expect(namesake == id, *buff, "Name",
                  "buff " + namesake + " is called \"" + buff->text("Name") + "\", too");
    for (const std::string& effect : buff->texts("Control Effects")) {
      // Only both together are a mistake: a buff of laidOnEggs with an effect of the negative
      // list. Buff 126 with "stun" is reported, while other buffs may stun as they like.
      report.expect(!negative.contains(effect) || !laidOnEggs.contains(buff->integer("ID")), *buff,
                    "Control Effects",
                    "\"" + effect + "\" would keep the buff off an egg, which must take it");
    }
    // A Shield Value of 0 means that the buff is no shield, and then the type may stay empty.
    report.expect(buff->number("Shield Value") == 0 || buff->has("Shield Type"), *buff, "Shield Type",
                  "is empty, but a shield needs one");
    report.expect(!buff->has("Puppet") || getDataTable("Puppet")->row(buff->text("Puppet")), *buff, "Puppet",
                  "\"" + buff->text("Puppet") + "\" is no figure of Puppet.csv");
  }
  // Buff can be asked by ID, as here, or by name, as in the next loop. The type of the argument
  // decides which.
  for (int id : scriptedBuffs) {
    report.expect(table->row(id), "Buff", "ID " + std::to_string(id), "is missing; a battle script lays it");
  }
  for (const char* name :
       {"PIMU", "MIMU", "unheal", "Building_boss", "ExBossSpider_Invulnerable", "Spider_atk2"}) {
    report.expect(table->row(name), "Buff", std::string("Name ") + name,
                  "is missing; a battle script lays it");
  }
  // The key is generic so that it may be an ID or a name. A row that isn't there is passed over in
  // silence, as this tests values and not presence. The 1000000 is there because range wants an
  // upper end, too.
  const auto holds = [&](const auto& key, ColumnName column, double atLeast) {
    if (const DataRow* buff = table->row(key)) report.range(*buff, column, atLeast, 1000000);
  };
  // At least 100, both here and for MIMU: a smaller value is reported even though the buff exists.
  holds("PIMU", "PIMU", 100);
  holds("MIMU", "MIMU", 100);
  holds(134, "Time", 7);
  holds(158, "Shield Value", 1);
  holds("TitanHead_atk5", "Time", 1);
  // Unlike in holds, a missing buff is a mistake here, as the condition needs the row as well as
  // the flag.
  for (const char* name : {"TB_ult", "BossTB_atk6"}) {
    const DataRow* buff = table->row(name);
    report.expect(buff && buff->flag("Clear On Death "), "Buff",
                  std::string("Name ") + name + ", Clear On Death",
                  "should be \"yes\", or the buff outlives its owner");
  }
}

void checkRanks(Report& report) {
  auto table = getDataTable("UnitRank");
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    // The dearest skill of the unit in Cost MP. It becomes the least E.MP that a monster must
    // have.
    double highestCost = 0;
    if (const qv::DataLevel* slots = getDataTable("SkillGroup")->level(unit->integer("ID"))) {
      for (const auto& [slot, entry] : slots->entries) {
        const DataRow* skill = skillRow(entry.row->integer("Skill Group ID"));
        if (skill) highestCost = std::max(highestCost, skill->number("Cost MP"));
      }
    }
    bool monster = unit->text("Unit Type") == "Monster";
    // The last rank that had a row. It isn't moved on past a missing rank, so if rank 3 is
    // missing, rank 4 is compared with rank 2.
    const DataRow* below = nullptr;
    for (int rank = 1; rank <= 12; ++rank) {
      const DataRow* row = table->row(unit->integer("ID"), rank);
      report.expect(row, *unit,
                    "UnitRank.csv has no row for rank " + std::to_string(rank) + " of " + unit->text("Name"));
      if (!row) continue;
      if (monster) {
        report.expect(row->number("E.HP") > 0, *row, "E.HP", "should be above 0; a monster needs health");
        // The sum is tested, so a monster may do without one of the two, but not without both.
        report.expect(row->number("E.AD") + row->number("E.AP") > 0, *row, "E.AD",
                      "should be above 0, or E.AP; a monster needs an attack");
        // With skills that cost 0, 300 and 500, E.MP must be at least 500, or the dearest could
        // never be paid. If nothing costs anything, at least 1 is asked for.
        report.range(*row, "E.MP", std::max(1.0, highestCost), 1000000);
      }
      for (const ColumnName column : ColumnNames{"SKL", "E.SKL"})
        report.equal(*row, column, 0, "as ranks raise no skills");
      // Each attribute stands in two columns, the plain one and one with "E." in front, and
      // neither may fall from rank to rank. Staying the same is fine.
      for (std::string_view attribute : qv::attrib_names) {
        for (const std::string& column : {std::string(attribute), "E." + std::string(attribute)}) {
          report.expect(!below || row->number(column) >= below->number(column), *row, column,
                        qv::textOf((*row)[column]) + " is less than at the rank before");
        }
      }
      // This has to come after the comparison, or each rank would be compared with itself.
      below = row;
    }
  }
}

void checkBattleFigures(Report& report) {
  auto durations = getDataTable("AnimDuration");
  // Takes the name of a puppet and finds its Resource itself. A missing row and a Duration of 0
  // give the same report.
  auto needs = [&](const std::string& puppet, const std::string& action) {
    const DataRow* row = durations->row(resourceOf(puppet), action);
    report.expect(row && row->number("Duration") > 0, "AnimDuration", "Cha " + resourceOf(puppet),
                  "needs the action " + action + " with a Duration");
  };
  for (const DataRow* puppet : getDataTable("Puppet")->rows()) {
    report.expect(puppet->has("Resource"), *puppet, "Resource", "is empty");
    report.expect(puppet->number("Scale") > 0, *puppet, "Scale", "should be above 0");
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    bool hero = unit->text("Unit Type") == "Hero";
    // Every look needs these four actions, also one that is only worn in a phase or through a
    // buff.
    for (const std::string& puppet : puppetsOf(*unit)) {
      for (const char* action : {"Idle", "Move", "Damaged", "Death"}) needs(puppet, action);
    }
    // Monsters are done here; cheering and the rule about names are for heroes only, and for their
    // own puppet only.
    if (!hero) continue;
    needs(unit->text("Puppet"), "Cheer");
    // resourceOf puts ".cha" behind the Resource, so for a puppet "CM.cha" the Resource has to be
    // "CM".
    report.expect(resourceOf(unit->text("Puppet")) == unit->text("Puppet"), "Puppet",
                  "Puppet " + unit->text("Puppet"),
                  "its Resource should be the same name without \".cha\", as for every hero");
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
    report.expect(wholeFrame(row->number("Duration")), *row, "Duration",
                  qv::textOf((*row)["Duration"]) + " is no whole number of frames, of which a second has 24");
  }
  // A blow in the last tick of its action is never struck, and the ticks of a figure in haste are longer.
  constexpr double rest = 0.2;
  for (const DataRow* row : getDataTable("AnimAtkFrame")->rows()) {
    // The way back from strikesOf: there an action looks for its blows, here each blow looks for
    // its action.
    const DataRow* action = durations->row(row->text("Cha"), row->text("Action"));
    report.expect(action, *row, "AnimDuration.csv has no such action");
    if (!action) continue;
    // For an action of 1 second the blow must come before 0.8: frame 19 at about 0.792 passes,
    // frame 20 at about 0.833 doesn't. An action of 0.2 seconds or less has no room for a blow at
    // all.
    const double time = row->number("Time"), last = action->number("Duration") - rest;
    // Both ends are excluded, so a blow at time 0 is a mistake, too.
    report.expect(
        time > 0 && time < last, *row, "Time",
        qv::textOf(time) + " is out of range, 0 to " + qv::textOf(last) + "; the action ends soon after");
    report.expect(wholeFrame(time), *row, "Time",
                  qv::textOf(time) + " is no whole number of frames, of which a second has 24");
  }
}

// Each entry of groups is a group of Period, the unit it belongs to and the least number of
// phases. A new group in the table is not looked at until it gets an entry here.
void checkPhases(Report& report) {
  // The units that have phases, and how many their scripts need.
  const std::vector<std::tuple<int, int, int>> groups = {{1, 137, 2}, {2, 135, 2}, {3, 136, 2},
                                                         {4, 138, 2}, {5, 139, 1}, {6, 140, 2},
                                                         {7, 49, 2},  {8, 141, 5}, {9, 142, 3}};
  auto table = getDataTable("Period");
  // puppetsOf looks up the Period Group of each unit, and a group 0 would be found for all units
  // that have 0 there.
  report.expect(!table->level(0), "Period", table->columns().keys.front() + " 0",
                "must not be there, or every unit without phases would have these");
  for (const auto& [group, unit, count] : groups) {
    // Phases are numbered from 1 without gaps up to the count. More than these may stand in the
    // table, but they are not checked.
    for (int number = 1; number <= count; ++number) {
      const DataRow* phase = table->row(group, number);
      report.expect(phase, "Period", table->columns().keys.front() + " " + std::to_string(group),
                    "needs a phase " + std::to_string(number) + " for unit " + std::to_string(unit));
      if (!phase) continue;
      const std::string& puppet = phase->text("Puppet ID");
      report.expect(getDataTable("Puppet")->row(puppet), *phase, "Puppet ID",
                    "\"" + puppet + "\" is no figure of Puppet.csv");
      // The active skills of the unit, as text, because the Skill List is read as text. Passive
      // ones are left out, so a list that names one is reported.
      std::vector<std::string> own;
      for (const auto& [slot, entry] : getDataTable("SkillGroup")->level(unit)->entries) {
        const int skill = entry.row->integer("Skill Group ID");
        if (skillRow(skill) && active(*skillRow(skill))) own.push_back(std::to_string(skill));
      }
      const std::vector<std::string> skills = phase->texts("Skill List");
      for (const std::string& skill : skills) {
        const std::string mistake =
            host::notKnown(skill, "active skill of unit " + std::to_string(unit), own);
        // Empty parts of the list are let through, as they name no skill.
        report.expect(skill.empty() || mistake.empty(), *phase, "Skill List", mistake);
      }
      const std::string basic = qv::textOf((*phase)["Basic Skill"]);
      // The ID is turned into text to be comparable with the list. A count of 0 means that the
      // basic skill isn't in it.
      report.expect(std::count(skills.begin(), skills.end(), basic), *phase, "Basic Skill",
                    basic + " should stand in the Skill List, too");
      const std::string& enter = phase->text("Enter Action");
      // The action is optional. If there is one, it must exist for the figure of this phase, not
      // for the one that the unit wore before.
      report.expect(enter.empty() || getDataTable("AnimDuration")->row(resourceOf(puppet), enter), *phase,
                    "Enter Action", "AnimDuration.csv has no \"" + enter + "\" for the figure " + puppet);
    }
  }
}

}  // namespace

void checkBattle(Report& report) {
  // checkSkill is reached by this way only, so a row of Skill that is in no unit's slots doesn't
  // get those tests.
  for (const DataRow* unit : getDataTable("Unit")->rows()) checkSkillsOf(report, *unit);
  for (const char* column : foreignColumns) {
    // Here the presence of a column is the mistake, hence the negated condition.
    report.expect(!getDataTable("Skill")->columns().places.contains(column), "Skill", column,
                  "this column must not be there, as it hides that of another table");
  }
  checkScriptedSkills(report);
  checkBuffs(report);
  checkRanks(report);
  checkBattleFigures(report);
  checkPhases(report);
}
