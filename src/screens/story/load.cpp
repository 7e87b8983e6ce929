#include "event/event.h"
#include "screens/story/storylayer.h"

namespace qv::ui {

// Stories belong to the waves of battles and to the way back from them.
void loadStory() {
  storiesAreTold() = true;
  ListenEvent("EnterBattleStage", [](const EventArguments& wave) {
    showStory("Stage" + std::to_string(wave[0].integer()) + "Wave" + std::to_string(wave[1].integer()));
  });
  ListenEvent("EnterMainUI", [] { showStory("OpeningMain"); });
  ListenEvent("WinBackToSelect", [](const EventArguments& stage) {
    showStory("WinBackToSelect" + std::to_string(stage[0].integer()));
  });
}

}  // namespace qv::ui
