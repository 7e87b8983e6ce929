#include "screens/tasks/fastentry.h"

#include <map>

#include "screens/frame/openmode.h"
#include "ui/closedarea.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

using Entry = void (*)(int id);

template <ServerMode mode>
void openMode(int) {
  const char* area = mode == ServerMode::crusade ? "Crusade" : mode == ServerMode::guild ? "Guild" : "PVP";
  if (!tellWhyClosed(area)) openServerMode(mode, {});
}

// The trials of gold and experience, and those of equipment.
void openTrial(int chapter) {
  if (chapter == 102 || chapter == 103) {
    openScreen("exercise", Value::record({{"type", chapter == 102 ? "em" : "equip"}}));
  }
}

const std::map<std::string_view, Entry>& entries() {
  static const std::map<std::string_view, Entry> all = {
      {"FarmPVEStage", [](int) { openScreen("stageselect"); }},
      {"FarmElitePVEStage",
       [](int) {
         openScreen("stageselect", Value::record({{"mode", "elite"}}));
       }},
      {"FarmChapter", openTrial},
      {"PVPBattle", openMode<ServerMode::arena>},
      {"PVPWin", openMode<ServerMode::arena>},
      {"SkillUpgradeSuccess", [](int) { openScreen("heroPackage"); }},
      {"EnhanceLevelUp", [](int) { openScreen("equipstrengthen"); }},
      {"MidasUse", [](int) { openGoldenHand(); }},
      {"TavernGroupUse", [](int) { openScreen("tavern"); }},
      {"MonthlyCardPeriod", [](int) { openScreen("recharge"); }},
      {"CompleteCrusadeStage", openMode<ServerMode::crusade>},
      {"SendMercenary", openMode<ServerMode::guild>},
      {"EnterRaid", openMode<ServerMode::guild>},
  };
  return all;
}

}  // namespace

bool hasFastEntry(std::string_view type) {
  return entries().contains(type);
}

void openFastEntry(std::string_view type, int id) {
  if (auto found = entries().find(type); found != entries().end()) found->second(id);
}

}  // namespace qv::ui
