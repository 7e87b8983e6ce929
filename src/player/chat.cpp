/*
 * Writes the markup of chat links, and turns a call for defenders into text and back; both
 * directions must keep the same layout.
 */
#include "player/chat.h"

#include <cstdio>

#include "player/playerlimit.h"

namespace qv {

bool mayTellWorld(const Player& player) {
  return playerlimit::checkAreaUnlock(player, "WorldChannel");
}

std::string linkMarkup(const std::string& link, const std::string& shown) {
  return "<link|" + link + "|" + shown + ">";
}

std::string formatDefendLink(const DefendLink& link) {
  return "type:excavatedefend,uid:" + std::to_string(link.uid) + ",eid:" + std::to_string(link.treasure) +
         ",";
}

std::optional<DefendLink> parseDefendLink(const std::string& text) {
  long long uid = 0, treasure = 0;
  int end = 0;
  std::sscanf(text.c_str(), "type:excavatedefend,uid:%18lld,eid:%18lld,%n", &uid, &treasure, &end);
  // `end` stays 0 unless the final comma matched, and it must equal the length, so trailing text
  // is refused.
  if (end == 0 || static_cast<size_t>(end) != text.size() || uid <= 0 || treasure <= 0) return std::nullopt;
  return DefendLink{uid, treasure};
}

}  // namespace qv
