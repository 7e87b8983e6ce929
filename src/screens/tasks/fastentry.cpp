#include "screens/tasks/fastentry.h"

#include <map>

#include "player/player.h"
#include "player/playerlimit.h"
#include "screens/frame/openmode.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

using Refresh = std::function<void()>;
using Entry = void (*)(int id, const Refresh& refresh);

template <ServerMode mode>
void openMode(int, const Refresh&) {
  const char* area = mode == ServerMode::crusade ? "Crusade" : mode == ServerMode::guild ? "Guild" : "PVP";
  if (auto prompt = playerlimit::getAreaUnlockPrompt(player, area)) return showToast(prompt->text);
  openServerMode(mode, {});
}

// The trials of gold and experience, and those of equipment.
void openTrial(int chapter, const Refresh&) {
  if (chapter == 102 || chapter == 103) {
    openScreen("exercise", Value::record({{"type", chapter == 102 ? "em" : "equip"}}));
  }
}

const std::map<std::string_view, Entry>& entries() {
  static const std::map<std::string_view, Entry> all = {
      {"FarmPVEStage", [](int, const Refresh&) { openScreen("stageselect"); }},
      {"FarmElitePVEStage",
       [](int, const Refresh&) {
         openScreen("stageselect", Value::record({{"mode", "elite"}}));
       }},
      {"FarmChapter", openTrial},
      {"PVPBattle", openMode<ServerMode::arena>},
      {"PVPWin", openMode<ServerMode::arena>},
      {"SkillUpgradeSuccess", [](int, const Refresh&) { openScreen("heroPackage"); }},
      {"EnhanceLevelUp", [](int, const Refresh&) { openScreen("equipstrengthen"); }},
      {"MidasUse", [](int, const Refresh& refresh) { openGoldenHand({.callback = refresh}); }},
      {"TavernGroupUse", [](int, const Refresh&) { openScreen("tavern"); }},
      {"MonthlyCardPeriod", [](int, const Refresh&) { openScreen("recharge"); }},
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

void openFastEntry(std::string_view type, int id, std::function<void()> refresh) {
  if (auto found = entries().find(type); found != entries().end()) found->second(id, refresh);
}

}  // namespace qv::ui
