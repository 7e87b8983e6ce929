/*
 * Leads from the type of a daily job to the place where it is done, through one map of functions.
 * hasFastEntry() tells whether a type is in the map, and openFastEntry() runs its function, or
 * does nothing for an unknown type. The id goes to each function, but only openTrial reads it.
 */
#include "screens/tasks/fastentry.h"

#include <map>

#include "screens/frame/openmode.h"
#include "ui/basescene.h"
#include "ui/closedarea.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

using Entry = void (*)(int id);

// The mode is a template argument because `Entry` is a plain function pointer and could not carry
// it along. An area for which tellWhyClosed() returns true is not opened.
template <ServerMode mode>
void openMode(int) {
  const char* area = mode == ServerMode::crusade ? "Crusade" : mode == ServerMode::guild ? "Guild" : "PVP";
  if (!tellWhyClosed(area)) openServerMode(mode, {});
}

// A place that is open already is gone back to, so that nobody passes it twice on the way home.
void openPlace(const char* screen, const char* identity) {
  if (!comeBackTo(identity)) openScreen(screen);
}

// The trials of gold and experience, and those of equipment.
void openTrial(int chapter) {
  if (chapter != 102 && chapter != 103) return;
  // Going back has to come first, as its result becomes `replace`. Unlike in openPlace(), the
  // screen is opened in both cases, since the one gone back to may show the other trial.
  const bool isOpen = comeBackTo("exercise") != nullptr;
  openScreen("exercise", Value::record({{"type", chapter == 102 ? "em" : "equip"}, {"replace", isOpen}}));
}

const std::map<std::string_view, Entry>& entries() {
  // The keys are views of string literals, which last as long as the program. A key put together
  // at run time would dangle.
  static const std::map<std::string_view, Entry> all = {
      {"FarmPVEStage", [](int) { openScreen("stageselect"); }},
      {"FarmElitePVEStage",
       [](int) {
         openScreen("stageselect", Value::record({{"mode", "elite"}}));
       }},
      {"FarmChapter", openTrial},
      {"PVPBattle", openMode<ServerMode::arena>},
      {"PVPWin", openMode<ServerMode::arena>},
      {"SkillUpgradeSuccess", [](int) { openPlace("heroPackage", "heroPackage"); }},
      {"EnhanceLevelUp", [](int) { openPlace("equipstrengthen", "equipStrengthen"); }},
      {"MidasUse", [](int) { openGoldenHand(); }},
      {"TavernGroupUse", [](int) { openPlace("tavern", "tavern"); }},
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
