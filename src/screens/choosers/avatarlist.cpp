/*
 * Sorts the rows of the avatar table into groups, keeps the avatars that the player has unlocked,
 * and stacks the groups by height. The order on screen comes from kinds, not from the map.
 */
#include "screens/choosers/avatarlist.h"

#include <array>
#include <map>

#include "core/datatable.h"

namespace qv::ui {

namespace {

constexpr double titleHeight = 40;
constexpr double rowHeight = 90;
constexpr int columns = 5;
constexpr int basicAvatar = 1;

struct GroupKind {
  const char* name;
  const char* titleKey;
  double additionHeight;  // the tip under the first group
};
constexpr std::array<GroupKind, 3> kinds = {{{"free", "HEROSELECT.BASIC_AVATAR", 40},
                                             {"hero", "HEROSELECT.HERO_AVATAR", 0},
                                             {"worldcup", "ofavatar.1.10.1.001", 0}}};

// The act type is tested first, so it wins over any id. Otherwise 1 and ids above 100 are free, 2
// to 99 are hero, and 100 gets an empty name, which avatarGroups skips.
std::string groupOf(int id, const DataRow& row) {
  if (row.text("Act Type") == "WorldCup") return "worldcup";
  if (id > 100 || id == basicAvatar) return "free";
  return id < 100 ? "hero" : "";
}

// No requirement means unlocked, and an unknown type means locked. A hero's rank counts only if
// the player has that hero.
bool isUnlocked(const Player& player, const DataRow& row) {
  const std::string& type = row.text("Requirement Type");
  const int target = row.integer("Requirement Target");
  if (type == "HeroRank") {
    HeroPtr hero = player.getHero(row.integer("Requirement ID"));
    return hero && hero->rank() >= target;
  }
  if (type == "PlayerLevel") return player.getLevel() >= target;
  return type.empty();
}

}  // namespace

std::vector<AvatarGroup> avatarGroups(const Player& player) {
  std::map<std::string, std::vector<AvatarEntry>> found;
  auto table = getDataTable("Avatar");
  for (const auto& [key, entry] : table->levels().entries) {
    // Stops at the first text key, which relies on the numbers coming before the texts.
    if (key.isText) break;
    const int id = static_cast<int>(key.number);
    const std::string name = groupOf(id, *entry.row);
    if (name.empty()) continue;
    auto& entries = found[name];
    if (isUnlocked(player, *entry.row)) entries.push_back({id, entry.row->text("Picture")});
  }
  std::vector<AvatarGroup> groups;
  double height = 0;
  for (const GroupKind& kind : kinds) {
    auto entries = found.find(kind.name);
    if (entries == found.end()) continue;
    // Rounds up: 6 avatars take 2 rows, or 180. In the free group that makes 40 + 180 + 40, so the
    // next group begins at 260.
    const int rows = (static_cast<int>(entries->second.size()) + columns - 1) / columns;
    groups.push_back({kind.name, kind.titleKey, entries->second, height, rowHeight * rows, 0});
    height += titleHeight + groups.back().height + kind.additionHeight;
    groups.back().endHeight = height;
  }
  return groups;
}

}  // namespace qv::ui
