/*
 * Reads and edits the ids under `_chat._black_list` in the player's own record, so there is no
 * second list to keep in step.
 */
#include "player/blacklist.h"

#include <algorithm>

namespace qv {

std::vector<std::int64_t> getBlacklistData(const Player& player) {
  return player.record()["_chat"]["_black_list"].integers();
}

bool isInBlacklist(const Player& player, std::int64_t uid) {
  const std::vector<std::int64_t> uids = getBlacklistData(player);
  return std::find(uids.begin(), uids.end(), uid) != uids.end();
}

void addBlacklist(Player& player, std::int64_t uid) {
  if (!isInBlacklist(player, uid)) player.record()["_chat"]["_black_list"].add(uid);
}

void deleteBlacklist(Player& player, std::int64_t uid) {
  std::vector<std::int64_t> uids = getBlacklistData(player);
  // This is a copy, so the shortened list must be assigned back.
  std::erase(uids, uid);
  player.record()["_chat"]["_black_list"] = uids;
}

}  // namespace qv
