#pragma once

#include <functional>
#include <string_view>

#include "view/resources.h"

// The guided steps of the tutorial as screens know them: they offer a step, and say when the player has done
// it. Without a tutorial every step counts as done, and all of this does nothing.
namespace qv {

// Where a step points: at a node, or at a place with the radius that takes its touch.
struct TeachTarget {
  NodePtr node = nullptr;
  Point position = {};
  double radius = 0;
  NodePtr caption = nullptr;          // its name, which the mark leaves to be read
  NodePtr container = nullptr;        // holds the mark, by default the screen
  NodePtr parent = nullptr;           // the position is in its space, by default the screen's
  NodePtr dialogContainer = nullptr;  // holds the words, by default the same
  bool force = false;                 // points there now, though the step points somewhere already
};

// The tutorial fills this in when it loads.
struct GuideHooks {
  std::function<bool(std::string_view step, const TeachTarget& target)> teach;
  std::function<bool(std::string_view step)> endTeach;
  std::function<void(std::string_view step)> endLesson;
  std::function<void(std::string_view step)> breakTeach;
  std::function<void()> clear;
  std::function<void(std::string_view step, const NodePtr& container, const NodePtr& subject)> tell;
  std::function<bool(std::string_view step)> canTeach;
  std::function<bool(std::string_view step)> checkDone;
  std::function<void(std::string_view from)> resume;
  std::function<bool()> isShowing;
  std::function<bool()> isTeaching;
  std::function<void(std::string_view step)> report;
  std::function<void()> finishAll;  // for developers who know it all
  std::function<void()> start5v5;   // the opening battle, which leads to the hub
};
GuideHooks& guideHooks();

// Shows the step when its turn has come. True while it is still to be done.
bool teach(std::string_view step, const TeachTarget& target = {});
// Its turn has come, and it is still to be done. Shows nothing.
bool canTeach(std::string_view step);
// The player has followed it. True when that ended the step.
bool endTeach(std::string_view step);
// The player has done what the step leads to, wherever he did it. None of its way there is shown to him any
// more, followed or not.
void endLesson(std::string_view step);
// It cannot be followed now.
void breakTeach(std::string_view step);
// Takes every overlay off the screen, without recording anything.
void clearTeach();
// Shows the step's words alone, and beside what they are about.
void tellTeach(std::string_view step, const NodePtr& container, const NodePtr& subject = nullptr);
// The player is back where that step begins, or on the hub, where every way does: what he left in the middle
// is shown again from there.
void resumeTeach(std::string_view from = {});
bool checkTeachDone(std::string_view step);
// Whether a step points somewhere on the screen now.
bool isTeaching();
// Counts every step as done, for developers.
void finishTeaching();
// Tells the server how far the player has come, when an overlay was shown since the last time.
void reportTeach(std::string_view step);

}  // namespace qv
