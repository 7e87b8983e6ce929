#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "tables/battletables.h"

// Heroes and monsters as the player gets to know them: names, pictures, voices, and what a new hero starts
// with. What they are worth in a battle stands in `UnitInfo`.
namespace qv {

constexpr bool isHeroId(int id) {
  return id > 0 && id < 100;
}
constexpr bool isMonsterId(int id) {
  return id > 100;
}
// Every hero there is.
std::vector<int> heroIds();

// Where a fighter stands in a formation.
enum class FormationRow { None, Front, Middle, Rear };

struct UnitProfile {
  int initialRank = 0, initialStars = 0;
  std::optional<Attribute> mainAttrib;
  FormationRow row = FormationRow::None;
  int basicSkill = 0;
  StarGrowth growth{};

  // Text keys. Monsters have the first two only, some heroes no narrative.
  std::string displayName, description, artName, narrative;
  // Pictures and the animated figure; empty where the unit has none.
  std::string portrait, art, iconName, bgColor, puppet;
  std::string voiceMove, voiceReady, voiceUpgrade;
};

// The profile of a unit, or nullptr. It stays valid for whoever holds it, also when the tables are read
// again.
std::shared_ptr<const UnitProfile> unitProfile(int id);
// The unit's name in the language of the game, empty when there is no such unit.
std::string unitName(int id);

}  // namespace qv
