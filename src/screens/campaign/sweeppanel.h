#pragma once

#include <functional>
#include <optional>

#include "net/request.h"
#include "screens/campaign/stageinfo.h"
#include "ui/basescene.h"

namespace qv::ui {

// The sweeps of a stage: the tickets that the player holds, and the buttons that sweep once and several
// times.
class SweepPanel {
 public:
  SweepPanel(BaseScene& scene, const NodePtr& parent, const StageInformation& info);

 private:
  void refresh();
  void addButton(const char* name, const char* area, const char* title, std::function<int()> times);
  void doClickSweep(int times);
  std::optional<int> sweepPrice(int times);
  void doSendSweep(int times, int price);
  void takeReply(const Reply& reply, int levelBefore);

  BaseScene& scene;
  const StageInformation info;
  NodePtr root;
  NodeTable ui;
  double lastTicketSweep = 0;
  Lifetime lifetime;
};

}  // namespace qv::ui
