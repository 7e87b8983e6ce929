#include "player/stages.h"
#include "screens/campaign/stagedetail.h"
#include "screens/campaign/stagefight.h"
#include "screens/campaign/stageselect.h"
#include "tables/stages.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// {mode = "elite"}, {mode = "guild", chapter}, or {stage} to show where a stage is.
void openMap(const Value& arguments) {
  StageSelectInfo info;
  if (arguments["mode"].text() == "elite") info.mode = MapMode::elite;
  if (arguments["mode"].text() == "guild") info.mode = MapMode::guild;
  info.raidChapter = arguments["chapter"].integer();
  const int stage = arguments["stage"].integer();
  if (stageType(stage) == "raid") {
    info.mode = MapMode::guild;
    info.raidChapter = stageProfile(stage)->chapter;
  } else if (stage != 0) {
    info.getWayStage = stage;
  }
  // One map is enough: the player goes back to the one that lies below already.
  static std::weak_ptr<StageSelect> opened;
  const bool isPlain = !info.getWayStage && info.mode != MapMode::guild;
  if (const auto map = opened.lock(); isPlain && map && map->comeBack()) return map->showMode(info.mode);
  const auto map = std::make_shared<StageSelect>(info);
  if (isPlain) opened = map;
  pushScene(map);
}

// {stage}, and what the sources of items, the trials and the result of a battle add to it. With `replace` it
// takes the place of the current screen.
void openDetail(const Value& arguments) {
  auto detail = std::make_shared<StageDetail>(StageDetailInfo{.stage = arguments["stage"].integer(1),
                                                              .isGetWay = arguments["isGetWay"].flag(),
                                                              .isExercise = arguments["isExercise"].flag(),
                                                              .actType = arguments["actType"].text()});
  if (arguments["replace"].flag()) {
    replaceScene(detail);
  } else {
    pushScene(detail);
  }
}

// {stage}, and what the details of the stage know of the way there.
void openPreparation(const Value& arguments) {
  const int stage = arguments["stage"].integer(1);
  if (stageType(stage) == "act") return openScreen("trialprepare", arguments);
  prepareFor<StageFight>(stage, Preparation{.gwMode = arguments["isGetWay"].flag()});
}

}  // namespace

void loadCampaign() {
  registerScreen("stageselect", openMap);
  registerScreen("stagedetail", openDetail);
  registerScreen("battleprepare", openPreparation);
}

}  // namespace qv::ui
