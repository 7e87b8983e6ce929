#pragma once

#include <string_view>
#include <vector>

#include "view/resources.h"

// Where the groups of trials stand on their maps, and what they look like. Places are those of the 800 by 480
// design space.
namespace qv::ui::exerciseres {

struct Figure {
  const char* fca;
  Point pos;
};
struct Entry {
  const char* key;
  int group;
  std::vector<Figure> figures;
  double scale;
  Point center;         // of the circle that takes taps
  const char* descres;  // the group's name
};
struct TrialMap {
  const char* map;
  const char* title;
  std::vector<Entry> entry;  // asked for a tap in this order
};
inline constexpr double radius = 85;

// "em" or "equip"; nullptr for anything else.
const TrialMap* trialMap(std::string_view type);

}  // namespace qv::ui::exerciseres
