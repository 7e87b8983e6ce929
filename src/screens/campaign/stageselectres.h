#pragma once

#include <string>
#include <vector>

#include "view/resources.h"

// The pages of the campaign map: which stages a chapter has, where they stand, and their pictures. Places are
// those of the 800 by 480 design space.
namespace qv::ui::stageselectres {

struct StageMark {
  int id = 0;               // the normal stage
  int eid = 0;              // its elite twin; only key stages have one
  int guildInstanceId = 0;  // its raid twin, from chapter 7 on
  int resid = 0;            // whose picture it wears; 0 for its own
  Point pos;

  bool isKey() const { return eid != 0; }
  int picture() const { return resid != 0 ? resid : id; }
};

struct MapPicture {
  std::string res;
  Point pos;
};

struct MapPage {
  int tag = 0;  // the look of locked stages
  MapPicture bg;
  MapPicture route;
  std::vector<StageMark> stage;  // in the order of play
  bool guildInstance = false;    // the guild fights raids here; from `firstRaidPage` on
};

inline constexpr int lastPage = 14;
inline constexpr int firstRaidPage = 7;
// The window in which a page is seen.
inline constexpr Rect window{44, 20, 712, 372};

inline constexpr double chapter_dot_gap_x = 20;
inline constexpr double normal_chapter_dot_y = 40;
inline constexpr double elite_chapter_dot_y = 45;

// Chapters without stages on the map, as those of the trials, have the ground of the first one alone.
MapPage page(int chapter);

std::string lockedDot(int tag);
std::string keyStagePicture(int picture, bool locked = false);
// The picture by which items tell where they come from.
std::string getStageIcon(int stage);

}  // namespace qv::ui::stageselectres
