#include "screens/story/storytable.h"

#include "core/datatable.h"

namespace qv {

Story findStory(const std::string& name) {
  Story story;
  const auto table = getDataTable("story");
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

}  // namespace qv
