// The rules of the catalogues: Unit, SkillGroup, NPC and Avatar.

#include <set>

#include "check.h"
#include "core/localstring.h"
#include "core/text.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

// --- fighters ---

bool isHero(const DataRow& unit) {
  return unit.text("Unit Type") == "Hero";
}

// Each star adds something to what a level brings.
void checkGrowths(Report& report, const DataRow& hero) {
  // The second value must be truly higher; two equal ones are told as well.
  for (const std::string attribute : {"STR", "INT", "AGI"}) {
    const std::string first = "+" + attribute + "1", second = "+" + attribute + "2";
    report.expect(
        hero.number(second) > hero.number(first), hero, second,
        qv::textOf(hero[second]) + " should be more than the " + qv::textOf(hero[first]) + " of " + first);
  }
}

void checkUnits(Report& report) {
  std::map<std::string, std::string> names;
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    const std::string id = qv::textOf((*unit)["ID"]);
    // emplace hands back the entry that is there already, so namesake is the first unit with this
    // name. If units 7 and 9 share a name, 7 is compared with itself and passes, while 9 gets 7
    // back and is told.
    const std::string namesake = names.emplace(unit->text("Name"), id).first->second;
    report.expect(namesake == id, *unit, "Name",
                  "unit " + namesake + " is called \"" + unit->text("Name") + "\", too");
    if (isHero(*unit)) checkGrowths(report, *unit);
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
  // A key with "##" needs "##" in its text, and a single "#" is not enough. A key with one "#" is
  // content with either, and a key without marks passes whatever its text says.
  std::string text = qv::LSTR(key);
  bool whole = key.find("##") != std::string::npos;
  if (whole) return text.find("##") != std::string::npos;
  return key.find('#') == std::string::npos || text.find('#') != std::string::npos;
}

void checkGrowth(Report& report, const DataRow& entry) {
  // Growths must be filled from the first on without a gap. With fields 1 and 3 filled and 2
  // empty, ended is set at 2 and the field of 3 is told. An entry where nothing grows at all
  // passes.
  bool ended = false;
  for (int n = 1; n <= 4; ++n) {
    const std::string column = "Growth " + std::to_string(n);
    const bool grows = entry.has(column + " Field");
    report.expect(!grows || !ended, entry, column + " Field",
                  "the growth before it is empty; fill that one first");
    ended = ended || !grows;
    for (const char* text : {" Popup", " Summary"}) {
      // An empty key passes both checks below, so a growth may go without these texts here;
      // checkShownSlots is stricter about the first growth of a hero's skills.
      const std::string& key = entry.text(column + text);
      report.expect(key.empty() || grows, entry, column + text,
                    "\"" + key + "\" should be empty, as nothing grows here");
      report.expect(key.empty() || keepsMarks(key), entry, column + text,
                    "the text " + key + " needs the # or ## that its name has, in place of the number");
    }
  }
}

// The texts of a passive skill name the attribute that it raises.
void checkPassive(Report& report, const DataRow& entry) {
  const DataRow* skill = getDataTable("Skill")->row(entry.integer("Skill Group ID"), 0);
  // A group without such a row, a skill that is not passive and an attribute without a word in
  // attributeWords are all passed over without a mistake.
  if (!skill || skill->text("Active Type") != "passive") return;
  const auto word = attributeWords.find(skill->text("Passive Attr"));
  if (word == attributeWords.end()) return;
  const std::string& summary = entry.text("Growth 1 Summary");
  // The underscore is part of the comparison, so the word must stand whole at the end: for AD a
  // key ending in _ATTACK passes, but one ending in _ATTACK_SPEED does not. An empty summary is
  // told here, though checkGrowth lets it pass.
  report.expect(
      summary.ends_with("_" + word->second), entry, "Growth 1 Summary",
      "\"" + summary + "\" should end with _" + word->second + ", as the skill raises " + word->first);
}

// Slots 1 to 4 of a hero are shown to the player.
void checkShownSlots(Report& report, const DataRow& unit) {
  // Both lists are read at slot - 1: the skill in slot 3 must have Unlock 4 and Init Level 21. For
  // the unit with the ID below, every slot must have 1 in both columns.
  constexpr int unlocks[] = {1, 2, 4, 7}, levels[] = {1, 1, 21, 41};
  constexpr int elementMaster = 53;  // knows everything from the start
  for (int slot = 1; slot <= 4; ++slot) {
    const DataRow* entry = getDataTable("SkillGroup")->row(unit.integer("ID"), slot);
    // Told at the row of the unit, as there is no entry to point to. The checks after it read the
    // entry, so the slot is left at once.
    report.expect(
        entry, unit,
        "SkillGroup.csv has no skill for slot " + std::to_string(slot) + " of " + unit.text("Name"));
    if (!entry) continue;
    for (const ColumnName column :
         ColumnNames{"Display Name", "Growth 1 Field", "Growth 1 Popup", "Growth 1 Summary"}) {
      report.expect(entry->has(column), *entry, column, "is empty, but players see this skill");
    }
    const bool early = unit.integer("ID") == elementMaster;
    report.equal(*entry, "Unlock", early ? 1 : unlocks[slot - 1], "the rank at which heroes learn this one");
    report.equal(*entry, "Init Level", early ? 1 : levels[slot - 1],
                 "the level of heroes who learn this one");
  }
}

void checkSkillGroups(Report& report) {
  auto units = getDataTable("Unit");
  std::map<std::string, std::string> groups, names;
  std::set<int> withBasicAttack;
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) {
    const std::string& name = entry->text("Skill Name");
    const std::string group = qv::textOf((*entry)["Skill Group ID"]);
    // Both maps keep the first row they meet, and later rows are compared with it. Two rows with
    // the same group but different names are told here; two with the same group and name pass here
    // and are told through names, which allows a name in one place only.
    const std::string owner = groups.emplace(group, name).first->second;
    report.expect(owner == name, *entry, "Skill Group ID", group + " belongs to " + owner + " already");
    const std::string place = rowOf(*entry), namesake = names.emplace(name, place).first->second;
    report.expect(namesake == place, *entry, "Skill Name",
                  "\"" + name + "\" stands at " + namesake + ", too");
    report.reference(*entry, "Caster ID", "Unit");
    const DataRow* unit = units->row(entry->integer("Caster ID"));
    // The basic attack counts only if the unit is also the caster of this entry. A Basic Skill
    // that names the skill of another unit leaves its owner out of withBasicAttack and is told in
    // the loop over the units. An unknown caster has been told by reference already and gives no
    // unit here.
    if (unit && std::to_string(unit->integer("Basic Skill")) == group) {
      withBasicAttack.insert(unit->integer("ID"));
      for (const ColumnName column : ColumnNames{"Unlock", "Unlock For Monster"})
        report.equal(*entry, column, 1, "as everybody knows his basic attack");
    }
    checkGrowth(report, *entry);
    checkPassive(report, *entry);
  }
  // Has to follow the loop over all entries, since only then is withBasicAttack complete.
  for (const DataRow* unit : units->rows()) {
    report.expect(
        withBasicAttack.contains(unit->integer("ID")), *unit, "Basic Skill",
        qv::textOf((*unit)["Basic Skill"]) + " is no skill of " + unit->text("Name") + " in SkillGroup.csv");
    if (isHero(*unit)) checkShownSlots(report, *unit);
  }
}

// --- boss parts and head pictures ---

void checkAvatars(Report& report) {
  auto table = getDataTable("Avatar");
  const DataRow* basic = table->row(1);
  // The row may be absent, so the mistake is placed by table and ID instead of by a row. The test
  // for basic comes first, as has must not be called on a null row.
  report.expect(basic && !basic->has("Requirement Type"), "Avatar", "Avatar ID 1",
                "must be there without a requirement, since new players have it");
  report.expect(!table->row(100), "Avatar", "Avatar ID 100",
                "must not be there; heroes have lower IDs, monsters higher ones");
  for (const DataRow* avatar : table->rows()) {
    // Only avatars that ask for a hero's rank are tied to a hero: they bear the hero's ID and show
    // the hero's portrait. For an ID that no unit has, the picture is not compared.
    if (avatar->text("Requirement Type") != "HeroRank") continue;
    report.equal(*avatar, "Requirement ID", (*avatar)["Avatar ID"], "the hero whose head it is");
    const DataRow* hero = getDataTable("Unit")->row(avatar->integer("Requirement ID"));
    if (hero)
      report.equal(*avatar, "Picture", hero->text("Portrait"), "the portrait of " + hero->text("Name"));
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    // The other direction: a hero without any avatar row is found only from the side of the units.
    // As avatar 100 is forbidden above, a hero with the ID 100 is told in either case.
    report.expect(!isHero(*unit) || table->row(unit->integer("ID")), *unit,
                  "Avatar.csv has no row for the head of " + unit->text("Name"));
  }
}

}  // namespace

// The checks only read the tables and add to the report, and none uses what another found, so a
// mistake in one catalogue does not keep the others from being checked.
void checkCatalogues(Report& report) {
  checkUnits(report);
  checkSkillGroups(report);
  checkAvatars(report);
  for (int part : {1, 2}) {
    const DataRow* row = getDataTable("NPC")->row(part);
    // A missing NPC row and a row whose Puppet is not in its table give the same mistake; the row
    // is tested first because its text is read for the second lookup.
    report.expect(row && getDataTable("Puppet")->row(row->text("Puppet")), "NPC",
                  "ID " + std::to_string(part), "must be there, with a figure of Puppet.csv");
  }
}
