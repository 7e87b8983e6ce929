#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "view/resources.h"

// The guided steps of the tutorial: in what order they come, and how each is shown. Which screen offers a
// step, and when, the screens decide (ui/guide.h).
namespace qv::tutorial {

struct Step {
  // A finger with its circle; the same with a bubble; a panel that tells of something new. Steps without a
  // mark are told by the assistant alone, or only counted.
  enum class Mark { none, finger, tips, announce };
  enum class Side { none, left, right, top, bottom };

  std::string key;
  int id = 0;  // its place in the player's record, from 1
  std::string pre;
  std::vector<std::string> addition;  // done together with it
  int count = 1;                      // so often until it is done
  Mark mark = Mark::none;
  bool mustShow = false;   // counts only while it is on the screen
  bool stillShow = false;  // stays on the screen when it is done
  double showDelay = 0;    // seconds from the offer to the mark; 0 shows it at once

  bool needCheckDrag = false;  // dragging the target is no tap on it
  double dragRange = 0;
  double duration = 0;  // goes by itself after so many seconds; 0 never
  std::optional<Point> circleCenter;
  double circleRadius = 0;
  bool bigCircle = false;
  bool fingerBeLeft = false;

  std::string text;                   // in the bubble or on the panel
  Side arrowDirection = Side::right;  // from the bubble to the target
  bool smallBubble = false;
  bool oneLine = false;
  Point offset;  // of the arrow and the bubble; without words, of the finger

  std::string dialogText;
  int dialogTimes = 0;  // so often she says it in an evening, then the mark speaks for itself; 0 is always
  Point headPosition;   // as a share of the screen
  bool headAtTheRight = false;
  bool dialogFlipped = false;
  double headWidth = 0;
  double talkWidth = 0;
  Side popFrom = Side::none;
  double popDelay = 0;
  bool dialogLock = false;  // nothing below can be touched

  std::string icon;
  std::string effect;
  double effectScale = 1;
};

// nullptr for a name that is no step.
const Step* findStep(std::string_view key);
const std::vector<Step>& allSteps();
int lastStepId();

}  // namespace qv::tutorial
