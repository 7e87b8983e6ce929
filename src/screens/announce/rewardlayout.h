#pragma once

#include <vector>

#include "screens/announce/announce.h"

namespace qv::ui {

// Where the rows of a reward list stand, going down from the first at y 0, and how much room they take.
struct RewardLayout {
  std::vector<Point> points;
  double contentHeight = 0;
  double areaHeight = 0;  // of the list on the board
  double firstRow = 0;    // below the top of that area
};

// The window of the list on the board, and how long a row may be.
inline constexpr double listLeft = 55;
inline constexpr double listWidth = 300;
double rowWidth(announcement::RowAlignment alignment);

// Explanations take the height of their text; the heights stand at their places in the list.
RewardLayout layOutRewards(const std::vector<announcement::Reward>& rewards,
                           announcement::RowAlignment alignment, const std::vector<double>& textHeights);

}  // namespace qv::ui
