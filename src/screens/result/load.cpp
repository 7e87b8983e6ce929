#include "screens/result/load.h"

#include "screens/result/replayresult.h"
#include "screens/result/stageaccount.h"
#include "ui/openscreen.h"

namespace qv::ui::result {

void load() {
  resultScreen() = stageaccount::initialize;
  registerScreen("vcdLayer", [](const Value&) { openReplayResult(); });
}

}  // namespace qv::ui::result
