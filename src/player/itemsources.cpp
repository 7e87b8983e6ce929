/*
 * Links items to the stages that drop them and tests whether a player may go there; both look into
 * the tables at each call and keep nothing.
 */
#include "player/itemsources.h"

#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace qv {

std::vector<int> getItemSources(int item) {
  std::vector<int> sources;
  auto profile = itemProfile(item);
  if (!profile) return sources;
  for (int stage : profile->drops) {
    const auto source = stageProfile(stage);
    if (source->id != 0 && source->chapter <= parameter::MaxChapter) sources.push_back(stage);
  }
  return sources;
}

bool isSourceOpen(const Player& player, int stage) {
  // No stars here and 3 on the stage before give 0 + 3 > 0, so the level decides.
  return getStageStar(player, stage) + getStageStar(player, stage - 1) > 0 &&
         stageProfile(stage)->unlockLevel <= player.getLevel();
}

}  // namespace qv
