#include "ui/guide.h"

namespace qv {

GuideHooks& guideHooks() {
  static GuideHooks hooks;
  return hooks;
}

void teach(std::string_view step, const TeachTarget& target) {
  if (guideHooks().teach) guideHooks().teach(step, target);
}
void endTeach(std::string_view step) {
  if (guideHooks().endTeach) guideHooks().endTeach(step);
}
void breakTeach(std::string_view step) {
  if (guideHooks().breakTeach) guideHooks().breakTeach(step);
}
void clearTeach() {
  if (guideHooks().clear) guideHooks().clear();
}
void tellTeach(std::string_view step, const NodePtr& container) {
  if (guideHooks().tell) guideHooks().tell(step, container);
}
bool checkTeachDone(std::string_view step) {
  return guideHooks().checkDone && guideHooks().checkDone(step);
}
void reportTeach(std::string_view step) {
  if (guideHooks().report && guideHooks().isShowing && guideHooks().isShowing()) guideHooks().report(step);
}

}  // namespace qv
