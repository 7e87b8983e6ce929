#pragma once

#include <memory>
#include <string>
#include <vector>

#include "screens/frame/framework.h"
#include "screens/trials/exerciseres.h"

namespace qv::ui {

// A map on which the groups of trials stand as figures. One that is open leads to its difficulties, and one
// that stands there as stone tells when it opens.
class Exercise : public Framework {
 public:
  explicit Exercise(const std::string& type);

 private:
  void createMap(const exerciseres::TrialMap& res);
  void createExerciseButton(const exerciseres::Entry& entry);
  // Tells at the figures what they are, when they open and what they give.
  NodePtr addSign(const exerciseres::Entry& entry);
  void doClickExerciseButton(const exerciseres::Entry& entry);

  const std::string type;
  NodePtr container;
  std::vector<std::shared_ptr<AnimationPlayer>> figures;
};

}  // namespace qv::ui
