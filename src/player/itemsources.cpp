#include "player/itemsources.h"

#include "core/datatable.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"

namespace qv {

std::vector<int> getItemSources(int item) {
  std::vector<int> sources;
  auto profile = itemProfile(item);
  if (!profile) return sources;
  for (int stage : profile->drops) {
    const DataRow* row = getDataTable("Stage")->row(stage);
    if (row && row->integer("Chapter ID") <= parameter::MaxChapter) sources.push_back(stage);
  }
  return sources;
}

bool isSourceOpen(const Player& player, int stage) {
  return getStageStar(player, stage) + getStageStar(player, stage - 1) > 0;
}

}  // namespace qv
