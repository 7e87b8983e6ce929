/*
 * Turns the rows of the skill table into records under caster and slot, and the growths in them
 * into lines that a player reads. Look-ups go through one cache of records, while the texts are
 * put together anew at each call. The value at level 1 is not in the record: it is read from the
 * tables of skills and buffs whenever a text needs it.
 */
#include "tables/skillgroups.h"

#include <cmath>
#include <cstdio>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "tables/battletables.h"
#include "tables/records.h"

namespace qv {

namespace {

using SlotKey = std::pair<int, int>;

void readSlot(const DataRow& row, SlotKey& key, SkillSlot& skill) {
  skill.caster = row.integer("Caster ID");
  skill.slot = row.integer("Slot");
  key = {skill.caster, skill.slot};
  skill.groupId = row.integer("Skill Group ID");
  skill.displayName = row.text("Display Name");
  skill.icon = row.text("Icon");
  skill.unlock = row.integer("Unlock");
  skill.initLevel = row.integer("Init Level");
  for (int number = 1; number <= skillGrowths; ++number) {
    std::string column = "Growth " + std::to_string(number);
    // Growths are numbered without a gap: the first number that has no field ends the list, and
    // none behind it is read.
    if (!row.has(column + " Field")) return;
    skill.growths.push_back({row.text(column + " Field"), row.number(column + " Value"),
                             row.number(column + " Multiplier"), row.text(column + " Popup"),
                             row.text(column + " Summary")});
  }
}

// The value of a growing number at level 1. What the skill lacks is a number of its buff.
double firstValue(const SkillSlot& skill, const std::string& field) {
  auto skills = getDataTable("Skill");
  const DataRow* row = skills->row(skill.groupId, 0);
  if (!row) return 0;
  // The skill's own value wins even when it is zero; only nil sends the search on to its buff.
  if (const Value& own = row->optional(field); !own.isNil()) return own.number();
  auto buffs = getDataTable("Buff");
  const DataRow* buff = buffs->row(row->integer("Buff ID"));
  return buff ? buff->optional(field).number() : 0;
}

}  // namespace

std::shared_ptr<const SkillSlot> skillSlot(int caster, int slot) {
  static TableRecords<SlotKey, SkillSlot> slots("SkillGroup", readSlot);
  return slots.find({caster, slot});
}

std::string skillGrowthText(const SkillSlot& skill, double level) {
  std::string text;
  for (const SkillGrowth& growth : skill.growths) {
    double gain = growth.value * growth.multiplier;
    // The first growth without a summary or a gain ends the whole text, also for the growths
    // behind it.
    if (growth.summary.empty() || gain == 0) break;
    // With a first value of 30, a growth of 5, a multiplier of 2 and level 3, the gain is 10, "##"
    // becomes 60 + 20 = 80 and "#" becomes 30. The double sign is replaced first, since "#" would
    // match each half of it.
    double whole = firstValue(skill, growth.field) * growth.multiplier + gain * (level - 1);
    std::string line = replaceAll(LSTR(growth.summary), "##", decimalText(textOf(whole)));
    text += replaceAll(line, "#", decimalText(textOf(gain * level))) + "\n";
  }
  return text;
}

std::string skillUpgradeText(const SkillSlot& skill) {
  for (const SkillGrowth& growth : skill.growths) {
    // Only the first growth with a popup speaks; those without one are passed over.
    if (growth.popup.empty()) continue;
    double gain = growth.value * growth.multiplier;
    char number[32];
    // A gain below 2 keeps one decimal. A larger one is cut, 7.9 to 7, where the format alone
    // would round it to 8.
    std::snprintf(number, sizeof number, gain < 2 ? "%.1f" : "%.0f", gain < 2 ? gain : std::floor(gain));
    return replaceAll(LSTR(growth.popup), "#", decimalText(number));
  }
  return {};
}

}  // namespace qv
