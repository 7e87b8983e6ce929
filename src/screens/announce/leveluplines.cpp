/*
 * Works out what a rise from one team level to another has changed and turns it into lines of
 * text. levelupInfo compares the two level rows and collects changes and unlocks by name.
 * getUnlockDesc then walks through the display table and takes up the names it finds there, so
 * that table decides on order and wording.
 */
#include "screens/announce/leveluplines.h"

#include <stdexcept>

#include "core/localstring.h"
#include "core/text.h"
#include "player/playerlimit.h"

namespace qv::ui {

namespace {

using Change = LevelupLine::Change;

// What the rise did, by the names that the rows of the notice use.
struct LevelupInfo {
  std::map<std::string, Change> changes;
  std::map<std::string, int> unlocks;  // a chapter with its number, anything else with 0
};

// Throws for a level without a row, so the callers can work with references.
const DataRow& levelRow(int level) {
  const DataRow* row = playerlimit::row(level);
  if (!row) throw std::runtime_error("no team level " + std::to_string(level));
  return *row;
}

LevelupInfo levelupInfo(const Player& player, int preLevel, int level) {
  const DataRow& now = levelRow(level);
  const DataRow& before = levelRow(preLevel);
  LevelupInfo info;
  // Enters a value only if it has risen. The bonus is added to both sides and does not affect the
  // comparison: 60 to 62 with a bonus of 10 is shown as 70 to 72.
  const auto raised = [&](ColumnName column, int bonus) {
    const int old = before.integer(column), fresh = now.integer(column);
    if (fresh > old) info.changes[std::string(column)] = {old + bonus, fresh + bonus};
  };
  raised("Max Hero Level", 0);
  raised("Max Vitality", lookupDataTable("VIP", "User Vitality Max", player.vipLevel()).integer());
  // Each level that was left pays its reward: from 10 to 12 these are rows 10 and 11, not 12.
  int gift = 0;
  for (int passed = preLevel; passed < level; ++passed) gift += levelRow(passed).integer("Vitality Reward");
  // The player's vitality already contains the gift, so the old value is found by subtraction: 150
  // now with a gift of 40 gives 110 to 150.
  info.changes["Vitality Reward"] = {player.getVitality() - gift, player.getVitality()};
  for (const std::string& name : now.texts("Unlock")) {
    info.unlocks[name] = name == "Chapter" ? now.integer("Chapter") : 0;
  }
  return info;
}

}  // namespace

std::vector<LevelupLine> getUnlockDesc(const Player& player, int preLevel, int level) {
  const LevelupInfo info = levelupInfo(player, preLevel, level);
  std::vector<LevelupLine> lines{{LSTR("ANNOUNCE.TEAM_RATING_"), "", Change{preLevel, level}}};
  auto table = getDataTable("PlayerLevelDisplay");
  // A gap in the numbers ends the list.
  for (int id = 1; const DataRow* row = table->row(id); ++id) {
    const std::string& name = row->text("Name");
    const std::string title = LSTR(row->text("Display"));
    // A change takes precedence over an unlock of the same name. A row whose name is in neither
    // map adds no line.
    if (auto change = info.changes.find(name); change != info.changes.end()) {
      lines.push_back({title, "", change->second});
    } else if (auto unlock = info.unlocks.find(name); unlock != info.unlocks.end()) {
      const std::string text = LSTR(row->text("Display2"));
      // A number other than 0 is put into the text; otherwise the text is used as it is.
      lines.push_back({title, unlock->second ? T(text, unlock->second) : text, std::nullopt});
    }
  }
  return lines;
}

}  // namespace qv::ui
