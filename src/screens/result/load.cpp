/*
 * Makes stageaccount::initialize the result screen after battles and registers the replay's result
 * as "vcdLayer".
 */
#include "screens/result/replayresult.h"
#include "screens/result/stageaccount.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadResult() {
  resultScreen() = stageaccount::initialize;
  registerScreen("vcdLayer", [](const Value&) { openReplayResult(); });
}

}  // namespace qv::ui
