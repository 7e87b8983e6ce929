#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/message.h"

// What the map of the mines shows, and when: the rules without nodes.
namespace qv::ui::mines {

// A place that somebody defends, or could.
enum class PointState {
  held,
  send,      // the player may send heroes
  invite,    // his heroes are on the treasure already, but others may join them here
  finished,  // whoever stood here is beaten
  empty
};
struct DefencePoint {
  PointState state = PointState::empty;
  std::int64_t team = 0;  // who stands here, or stood
  bool partner = false;   // somebody else who defends a treasure of the player
};
inline constexpr size_t mostPoints = 3;
size_t pointsOf(const Message& treasure);
std::vector<DefencePoint> defencePoints(const Message& treasure, std::int64_t player);
// The place of the point that an arrow marks as the next thing to do. At larger treasures of others only a
// lesson does so.
std::optional<size_t> markedPoint(const Message& treasure, const std::vector<DefencePoint>& points);
// The lesson about attacking a treasure with so many points; empty for small ones.
std::string lessonFor(size_t points);

// What a kind yields: "gold", "diamond" or "exp". Its sizes are 1 to 3.
std::string yieldOf(int kind);
std::string titleArt(int kind);

// The pages whose icons are shown around the current one, counted from 1.
struct PageRange {
  size_t first = 1, last = 0;
  bool operator==(const PageRange&) const = default;
};
PageRange shownPages(size_t pages, size_t current);

// What the player reads about a treasure. Lines that are empty are left out.
struct Information {
  bool own = false;
  std::string stockTitle = "", stock = "";
  std::string speedTitle = "", speed = "";
  std::string time = "";
};
Information informationOf(std::int64_t treasure);
// How long it takes to dig up the rest at so much a minute; nothing when nobody digs.
std::string miningTime(double storage, double speed);

}  // namespace qv::ui::mines
