#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/player.h"

// What a rise of the team level has brought, line by line.
namespace qv::ui {

// A title with an old and a new value, or with a text.
struct LevelupLine {
  std::string title;
  std::string text;
  struct Change {
    int pre = 0;
    int now = 0;
  };
  std::optional<Change> change;
};

// The level comes first, the others in the order of `PlayerLevelDisplay`. Only the new level's own unlocks
// count.
std::vector<LevelupLine> getUnlockDesc(const Player& player, int preLevel, int level);

}  // namespace qv::ui
