#include "ui/campaign/load.h"

#include "ui/campaign/stageselect.h"
#include "ui/openscreen.h"

namespace qv::ui::campaign {

namespace {

// {mode = "elite"}, or {stage} to show where a stage is.
void openMap(const Value& arguments) {
  StageSelectInfo info;
  if (arguments["mode"].text() == "elite") info.mode = MapMode::elite;
  if (arguments.has("stage")) info.getWayStage = arguments["stage"].integer();
  pushScene(std::make_shared<StageSelect>(info));
}

}  // namespace

void load() {
  registerScreen("stageselect", openMap);
}

}  // namespace qv::ui::campaign
