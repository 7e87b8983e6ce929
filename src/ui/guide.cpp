/*
 * Passes each call of a screen on to the hook of the same purpose, if one is set. The hooks are
 * looked up anew at every call, so they can be filled in later than the screens are made. Without
 * its hook a call does nothing, or answers with a fixed value.
 */
#include "ui/guide.h"

#include "core/memory.h"

namespace qv {

GuideHooks& guideHooks() {
  return duringGame<GuideHooks>();
}

bool teach(std::string_view step, const TeachTarget& target) {
  return guideHooks().teach && guideHooks().teach(step, target);
}
bool canTeach(std::string_view step) {
  return guideHooks().canTeach && guideHooks().canTeach(step);
}
bool endTeach(std::string_view step) {
  return guideHooks().endTeach && guideHooks().endTeach(step);
}
void endLesson(std::string_view step) {
  if (guideHooks().endLesson) guideHooks().endLesson(step);
}
void breakTeach(std::string_view step) {
  if (guideHooks().breakTeach) guideHooks().breakTeach(step);
}
void clearTeach() {
  if (guideHooks().clear) guideHooks().clear();
}
void tellTeach(std::string_view step, const NodePtr& container, const NodePtr& subject) {
  if (guideHooks().tell) guideHooks().tell(step, container, subject);
}
void resumeTeach(std::string_view from) {
  if (guideHooks().resume) guideHooks().resume(from);
}
bool checkTeachDone(std::string_view step) {
  // Unlike the other questions this one is answered with true when no hook is set, so nothing
  // waits for a step that cannot come.
  return !guideHooks().checkDone || guideHooks().checkDone(step);
}
bool isTeaching() {
  return guideHooks().isTeaching && guideHooks().isTeaching();
}
void finishTeaching() {
  if (guideHooks().finishAll) guideHooks().finishAll();
}
void reportTeach(std::string_view step) {
  if (guideHooks().report && guideHooks().isShowing && guideHooks().isShowing()) guideHooks().report(step);
}

}  // namespace qv
