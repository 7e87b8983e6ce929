#pragma once

#include <string>

#include "screens/trials/trialgroup.h"
#include "ui/popwindow.h"

namespace qv::ui {

// The difficulties of a group of trials, with what they ask for, cost and give, and how often the player may
// still enter today. It stays open below the details of a stage.
class DegreeWindow : public PopWindow {
 public:
  DegreeWindow(int group, const std::string& descres, const std::string& type);

  NodeTable cdui;  // the line that tells how often, and when

 private:
  void createcdBoard();
  void refreshCountdown();
  void createDegree(const Difficulty& difficulty, int number);
  void doGotoStage(const Difficulty& difficulty);

  const int group;
  const std::string type;  // of the map
  NodePtr cdContainer;
};

// Over the current screen.
void openDegreeWindow(int group, const std::string& descres, const std::string& type);

}  // namespace qv::ui
