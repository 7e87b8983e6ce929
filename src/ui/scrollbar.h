#pragma once

#include <memory>
#include <string>

#include "view/resources.h"

namespace qv::ui {

class DragList;

struct ScrollBarInfo {
  std::string bgres = "UI/alpha/HVGA/scroll_bar_bg.png";
  std::string barres = "UI/alpha/HVGA/scroll_bar.png";
  double barthick = 4;
  double bgthick = 2;
  double bglen = 0;  // the track's length; 0 is that of the view
  Point bgpos;       // the track's centre
  bool horizontal = false;
};

// The thin bar beside a list that shows which part of the content is in view. It fades in while the player
// drags, follows the list, gets shorter when the list is pulled past an end, and fades out once the list
// stands still.
class ScrollBar {
 public:
  ScrollBar(DragList& list, const ScrollBarInfo& info);

  // Takes the bar's length and travel from the list's extent.
  void refresh();
  void hide();
  // The list is being dragged.
  void show();
  // Follows the list; called every frame while the bar shows. `held` while a finger is down or the list still
  // moves.
  void follow(bool held);
  bool visible() const { return shown; }

 private:
  DragList& list;
  ScrollBarInfo info;
  std::shared_ptr<Sprite> track;
  std::shared_ptr<Sprite> bar;
  double trackLength;
  double barLength = 0;
  double lastPosition = 0;
  int stillFrames = 0;
  bool shown = false;
};

}  // namespace qv::ui
