/*
 * Reads stories from the "story" table and finds the fighter who says a line in a given battle.
 * Heroes are looked up by playIndex and enemies by monsterIndex.
 */
#include "screens/story/storytable.h"

#include <algorithm>

#include "core/datatable.h"

namespace qv {

namespace {

// An enemy keeps his own words when he has fallen before he could say them.
const battle::Unit* enemyAt(int place, const battle::BattleEngine& fight) {
  const auto found = std::ranges::find(fight.unit_list, place, &battle::Unit::monster_idx);
  return found == fight.unit_list.end() ? nullptr : *found;
}

}  // namespace

Story findStory(const std::string& name) {
  Story story;
  const auto table = getDataTable("story");
  // Entries count from 1 and the first gap ends the story: of rows 1, 2 and 4, the last is not
  // read. One row with "ShowOnce" marks the whole story.
  for (int entry = 1; const DataRow* row = table->row(name, entry); ++entry) {
    story.showOnce = story.showOnce || row->flag("ShowOnce");
    story.lines.push_back({.onTheRight = row->text("position") == "right",
                           .text = row->text("text"),
                           .name = row->text("name"),
                           .icon = row->text("icon"),
                           .playIndex = row->integer("playIndex"),
                           .monsterIndex = row->integer("monsterIndex")});
  }
  return story;
}

const battle::Unit* speakerOf(const Story& story, const StoryLine& line, const battle::BattleEngine& fight) {
  using namespace battle;
  if (!line.playIndex) return line.monsterIndex ? enemyAt(line.monsterIndex, fight) : nullptr;
  const auto speaksForEnemies = [&](const Unit* hero) {
    return std::ranges::any_of(story.lines, [&](const StoryLine& other) {
      // Lines with a playIndex are skipped, so the inner call returns from its first line and the
      // recursion ends there.
      const Unit* enemy = other.playIndex ? nullptr : speakerOf(story, other, fight);
      return enemy && enemy->tid == hero->tid;
    });
  };
  // A playIndex of 5 in a team of 3 picks hero 3.
  const Unit* named =
      fight.getUnitByIndex(std::min(line.playIndex, fight.getUnitNum(emCampPlayer)), emCampPlayer);
  if (!named || !speaksForEnemies(named)) return named;
  for (int place = 1; const Unit* hero = fight.getUnitByIndex(place, emCampPlayer); ++place) {
    if (!speaksForEnemies(hero)) return hero;
  }
  // Every hero there shares his tid with a speaking enemy, so the one named keeps the line.
  return named;
}

}  // namespace qv
