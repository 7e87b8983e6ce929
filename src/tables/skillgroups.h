#pragma once

#include <memory>
#include <string>
#include <vector>

// The skills of a caster, slot by slot: what the hero screens show of them and when they open. What a skill
// does in a battle stands in `SkillInfo`.
namespace qv {

// A number of a skill, or of the buff that it lays, that grows with the level of the skill.
struct SkillGrowth {
  std::string field;
  double value = 0;            // what each level above the first adds
  double multiplier = 0;       // turns the number into the one that the player sees
  std::string popup, summary;  // text keys
};

struct SkillSlot {
  int caster = 0, slot = 0;
  int groupId = 0;          // key of the `Skill` row
  std::string displayName;  // text key
  std::string icon;
  int unlock = 0;     // the rank that opens the slot
  int initLevel = 0;  // the stored level that is shown as level 1
  std::vector<SkillGrowth> growths;
};

// The skill in a slot of a caster, or nullptr. It stays valid for whoever holds it, also when the tables are
// read again.
std::shared_ptr<const SkillSlot> skillSlot(int caster, int slot);

// What the skill has gained at a stored level: one line for each number that is shown.
std::string skillGrowthText(const SkillSlot& skill, double level);

// What one more level brings, or nothing when that is not shown.
std::string skillUpgradeText(const SkillSlot& skill);

}  // namespace qv
