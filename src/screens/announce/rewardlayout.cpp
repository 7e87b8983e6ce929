/*
 * Works out where the rows of a reward list stand and how high its visible area must be, without
 * creating any nodes. Rows run downwards from 0 into negative y, and texts, offsety and bottomy
 * push the later ones further down. The heights of the texts have to be measured beforehand and
 * passed in by row.
 */
#include "screens/announce/rewardlayout.h"

#include <algorithm>

namespace qv::ui {

namespace {

constexpr double rowHeight = 35;
constexpr double firstRow = 18;  // its middle, below the upper edge
constexpr double leastArea = 50;
constexpr double mostArea = 165;

double xOf(announcement::RowAlignment alignment) {
  switch (alignment) {
    case announcement::RowAlignment::left:
      return 100;
    case announcement::RowAlignment::leftSide:
      return 60;
    case announcement::RowAlignment::center:
      break;
  }
  return 200;
}

}  // namespace

// A centred row keeps a margin of 5 on both sides; the others reach from their own x to 5 before
// the right edge of the list.
double rowWidth(announcement::RowAlignment alignment) {
  constexpr double margin = 5;
  if (alignment == announcement::RowAlignment::center) return listWidth - 2 * margin;
  return listLeft + listWidth - margin - xOf(alignment);
}

// textHeights needs an entry at the index of each reward that has an `explain`; the others are not
// read, except that the list must keep step with the rewards.
RewardLayout layOutRewards(const std::vector<announcement::Reward>& rewards,
                           announcement::RowAlignment alignment, const std::vector<double>& textHeights) {
  RewardLayout layout;
  double offset = 0;
  for (size_t i = 0; i < rewards.size(); ++i) {
    const announcement::Reward& reward = rewards[i];
    // A text makes room for itself below its row: if row 0 has one of 40, row 1 stands at -35 - 40
    // = -75.
    if (i > 0 && !rewards[i - 1].explain.empty()) offset += textHeights[i - 1];
    offset += reward.offsety;
    layout.points.push_back({xOf(reward.alignment.value_or(alignment)), -rowHeight * double(i) - offset});
    offset += reward.bottomy;
  }
  layout.contentHeight = rowHeight * double(rewards.size()) + offset;
  if (!rewards.empty() && !rewards.back().explain.empty()) {
    // A text hangs from the middle of its row, and the last line of a long one is to be seen, too.
    const double height = textHeights.back();
    // For a last text of 40, the larger of 20 and 40 - 17 = 23 is added; for one of 20, it is 10
    // rather than 3.
    layout.contentHeight += std::max(height / 2, height - (rowHeight - firstRow));
  }
  // Three plain rows want 3 * 35 + 5 = 110 and get it. A single one wants 40, gets the least area
  // of 50, and its middle moves from 18 down to 28.
  const double wanted = std::min(layout.contentHeight + 5, mostArea);
  layout.areaHeight = std::max(wanted, leastArea);
  layout.firstRow = wanted < leastArea ? 28 : firstRow;
  return layout;
}

}  // namespace qv::ui
