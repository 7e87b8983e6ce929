#pragma once

#include <cstdint>
#include <string>

#include "core/value.h"
#include "ui/basescene.h"

namespace qv::ui {

// How the map opens.
struct ExcavateMapInfo {
  static ExcavateMapInfo of(const Value& arguments);

  // Somebody has asked the player to defend the treasure; there is nothing to search here.
  bool defend = false;
  // A link of the chat has led here. Without a treasure the player goes back to the chat.
  bool fromChat = false;
  std::int64_t initId = 0;  // the treasure to begin with
  // What a search has just found.
  std::string searchOwner = "";
  int searchTypeid = 0;
};

// The treasures that the player knows, one on each page: what stands there to be won or is dug up, who defends
// it, and for how long.
class ExcavateMap : public BaseScene {
 public:
  explicit ExcavateMap(ExcavateMapInfo info = {});

  // Builds the pages anew and shows this one. Without any treasure the player leaves the map.
  void initMap(size_t index = 1);
  // Shows whether there is news of the defence.
  void refreshHistoryTag();

 private:
  bool checkWork();

  const ExcavateMapInfo info;
  NodePtr mapContainer;
};

}  // namespace qv::ui
