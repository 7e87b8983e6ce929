#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "view/resources.h"

// The guided steps of the tutorial as screens know them: they offer a step, and say when the player has done
// it. Without a tutorial all of this does nothing.
namespace qv {

// Where a step points: at a node, or at a place of the screen with the radius that takes its touch.
struct TeachTarget {
  NodePtr node = nullptr;
  Point position = {};
  double radius = 0;
  NodePtr container = nullptr;  // holds the overlay
};

// The tutorial fills this in when it loads.
struct GuideHooks {
  std::function<void(std::string_view step, const TeachTarget& target)> teach;
  std::function<void(std::string_view step)> endTeach;
  std::function<void(std::string_view step)> breakTeach;
  std::function<void()> clear;
  std::function<void(std::string_view step, const NodePtr& container)> tell;
  std::function<bool(std::string_view step)> checkDone;
  std::function<bool()> isShowing;
  std::function<void(std::string_view step)> report;
};
GuideHooks& guideHooks();

// Shows the step when its turn has come.
void teach(std::string_view step, const TeachTarget& target = {});
// The player has followed it.
void endTeach(std::string_view step);
// It cannot be followed now.
void breakTeach(std::string_view step);
// Takes every overlay off the screen, without recording anything.
void clearTeach();
// Shows the step's words alone.
void tellTeach(std::string_view step, const NodePtr& container);
bool checkTeachDone(std::string_view step);
// Tells the server how far the player has come, when an overlay was shown since the last time.
void reportTeach(std::string_view step);

}  // namespace qv
