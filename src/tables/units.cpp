/*
 * Makes profiles of heroes and monsters from the table of units and finds them by id. Profiles and
 * names come by way of one cache, while the list of hero ids is gathered from the rows at each
 * call.
 */
#include "tables/units.h"

#include "core/localstring.h"
#include "tables/records.h"

namespace qv {

namespace {

// A text that is none of the three keys, an empty one included, gives None.
FormationRow formationRowOf(const std::string& positionType) {
  if (positionType == "UNIT.FRONT_ROW") return FormationRow::Front;
  if (positionType == "UNIT.MIDDLE_ROW") return FormationRow::Middle;
  if (positionType == "UNIT.REAR_ROW") return FormationRow::Rear;
  return FormationRow::None;
}

void readProfile(const DataRow& row, int& id, UnitProfile& unit) {
  id = row.integer("ID");
  unit.initialRank = row.integer("Initial Rank");
  unit.initialStars = row.integer("Initial Stars");
  unit.mainAttrib = attributeOf(row.text("Main Attrib"));
  unit.row = formationRowOf(row.text("Position Type"));
  unit.basicSkill = row.integer("Basic Skill");
  unit.growth = growthOf(row);
  unit.displayName = row.text("Display Name");
  unit.description = row.text("Description");
  unit.artName = row.text("Art Name");
  unit.narrative = row.text("Narrative");
  unit.portrait = row.text("Portrait");
  unit.art = row.text("Art");
  unit.iconName = row.text("Icon Name");
  unit.bgColor = row.text("Bg Color");
  unit.puppet = row.text("Puppet");
  unit.voiceMove = row.text("Voice Move");
  unit.voiceReady = row.text("Voice Ready");
  unit.voiceUpgrade = row.text("Voice Upgrade");
}

}  // namespace

std::vector<int> heroIds() {
  std::vector<int> ids;
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    // Ids 1 to 99 pass, in the order of the rows; monsters share the table and are left out.
    if (const int id = unit->integer("ID"); isHeroId(id)) ids.push_back(id);
  }
  return ids;
}

std::shared_ptr<const UnitProfile> unitProfile(int id) {
  static TableRecords<int, UnitProfile> profiles("Unit", readProfile);
  // An unknown id gives nullptr here and not an empty record, so a caller has to test the result
  // before reading it.
  return profiles.find(id);
}

std::string unitName(int id) {
  const auto profile = unitProfile(id);
  // The profile holds only the text key, so the name is looked up in the game's language at each
  // call.
  return profile ? LSTR(profile->displayName) : "";
}

}  // namespace qv
