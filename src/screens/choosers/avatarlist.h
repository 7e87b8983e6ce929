#pragma once

#include <string>
#include <vector>

#include "player/player.h"

namespace qv::ui {

// Who may wear which head: the avatars that a player has unlocked, in groups, and how much room each group
// takes in a list with five in a row.
struct AvatarEntry {
  int key = 0;
  std::string res;  // the picture
};
struct AvatarGroup {
  std::string name;      // "free", "hero" or "worldcup"
  std::string titleKey;  // text key
  std::vector<AvatarEntry> entries;
  double preHeight = 0;  // where it begins
  double height = 0;     // of its rows
  double endHeight = 0;  // where the next one begins
};

// A group of which nothing is unlocked is there as well, empty.
std::vector<AvatarGroup> avatarGroups(const Player& player);

}  // namespace qv::ui
