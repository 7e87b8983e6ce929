#include "screens/tools/load.h"

#include "core/debug/commands.h"
#include "screens/battle/practicebattle.h"
#include "screens/tools/banana.h"
#include "screens/tools/fontedit.h"
#include "screens/tools/gallery.h"
#include "screens/tools/gallerypages.h"
#include "ui/openscreen.h"

namespace qv::ui::tools {

void load() {
  Gallery::addPage("Hero icons", heroIconsPage);
  Gallery::addPage("Item icons", itemIconsPage);
  Gallery::addPage("Cards", cardsPage);
  Gallery::addPage("Choosers and dialogs", choosersPage);
  Gallery::addPage("New hero", newHeroPage);
  Gallery::addPage("Rank up", rankUpPage);
  Gallery::addPage("New star", newStarPage);
  Gallery::addPage("Level up", levelUpPage);
  Gallery::addPage("Rewards", rewardsPage);
  Gallery::addPage("Hero card", heroCardPage);
  Gallery::addPage("VIP level", vipPage);
  Gallery::addPage("Sounds", soundsPage);

  addCommand("check", "shows a battle again that failed its check: check RECORD",
             [](const CommandArguments& record) {
               watchKeptCheck(record.empty() ? "" : record.front());
               return std::string();
             });
  addCommand("custom", "shows a battle of ten strong heroes", [](const CommandArguments&) {
    startCustomBattle();
    return std::string();
  });

  if (debug_mode) {
    registerScreen("fontedit", [](const Value&) { showFontEdit(); });
    registerScreen("fruit", [](const Value&) { pushScene(std::make_shared<fruit::Banana>()); });
  }
}

}  // namespace qv::ui::tools
