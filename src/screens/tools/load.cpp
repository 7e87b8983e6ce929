/*
 * Registers the tools for developers by name. The screens and the commands that change the player
 * or the data are added only on a development host, while the gallery pages and the two battle
 * commands are added on any host. A command gets its words as a list, and small helpers turn them
 * into a number, a name or a default before the work is passed on.
 */
#include "screens/tools/load.h"

#include <algorithm>

#include "core/debug/commands.h"
#include "host/development.h"
#include "player/player.h"
#include "screens/battle/practicebattle.h"
#include "screens/tools/banana.h"
#include "screens/tools/fontedit.h"
#include "screens/tools/gallery.h"
#include "screens/tools/gallerypages.h"
#include "screens/tools/gm.h"
#include "screens/tools/gmcommands.h"
#include "screens/tools/reload.h"
#include "tables/parameter.h"
#include "ui/openscreen.h"

namespace qv::ui::tools {

namespace {

// Joins the words with single blanks, so that a name of several words arrives as one text; an
// empty list gives an empty text.
std::string wordsOf(const CommandArguments& words) {
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
  return text;
}

// A number, or the text as it is; nil for none.
Value idOrName(const CommandArguments& words) {
  const std::string text = wordsOf(words);
  if (text.empty()) return {};
  const auto number = gm::numberIn(text);
  return number ? Value(*number) : Value(text);
}

// A word that is missing or is no number gives the default, so addEquip 5 and addEquip 5 x both
// give one piece.
int numberAt(const CommandArguments& words, size_t place, int byDefault) {
  if (place >= words.size()) return byDefault;
  return static_cast<int>(gm::numberIn(words[place]).value_or(byDefault));
}

// The level counts for this client alone, to see what opens with it.
void testunlock(int level) {
  while (player.getLevel() < std::min(level, parameter::team_level_max)) player.levelup("sweep");
}

void addCommands() {
  // addCommand wants an answer in text, but these commands have none, so each is wrapped to return
  // an empty string.
  const auto add = [](const char* name, const char* help, std::function<void(const CommandArguments&)> run) {
    addCommand(name, help, [run = std::move(run)](const CommandArguments& words) {
      run(words);
      return std::string();
    });
  };
  for (const char* name : {"gggggm", "gm"}) {
    add(name, "opens the developers' console", [](const auto&) { gggggm(); });
  }
  add("addEquip", "gives the player items: addEquip ID COUNT", [](const auto& words) {
    // Without an ID nothing happens. Only the first word names the item, as the second is the
    // count, so a name of several words does not work here.
    if (!words.empty()) gm::gmAddEquip(idOrName({words.front()}), numberAt(words, 1, 1));
  });
  // All words together form the name here, and none at all passes on an empty Value.
  add("syncHero", "sends the heroes to the server as they are here: syncHero [ID or NAME]",
      [](const auto& words) { gm::syncHero(idOrName(words)); });
  add("setAllHeroLevel", "gives every hero a level, and no items: setAllHeroLevel LEVEL",
      [](const auto& words) { gm::setAllHeroLevel(numberAt(words, 0, 1)); });
  add("setAllHeroToAlmostRanking", "gives every hero the level at which his rank ends",
      [](const auto&) { gm::setAllHeroToAlmostRanking(); });
  // A missing level becomes 0, so the loop in testunlock has nothing to raise. A level above
  // team_level_max is cut down to it.
  add("testunlock", "raises the team level on this client alone: testunlock LEVEL",
      [](const auto& words) { testunlock(numberAt(words, 0, 0)); });
  // The word itself is not looked at; any argument clears the pictures too.
  add("reload", "reads data/ again and builds the open screens anew: reload [textures]",
      [](const auto& words) { reload(!words.empty()); });
}

}  // namespace

void load() {
  if (host::isDevelopment()) {
    // The argument that a screen may be opened with is dropped, as these three take none.
    registerScreen("gm", [](const Value&) { gggggm(); });
    registerScreen("fontedit", [](const Value&) { showFontEdit(); });
    registerScreen("fruit", [](const Value&) { pushScene(std::make_shared<fruit::Banana>()); });
    addCommands();
  }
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

  // Only the first word is the record; the test for an empty list must come before front.
  addCommand("check", "shows a battle again that failed its check: check RECORD",
             [](const CommandArguments& record) {
               watchKeptCheck(record.empty() ? "" : record.front());
               return std::string();
             });
  addCommand("custom", "shows a battle of ten strong heroes", [](const CommandArguments&) {
    startCustomBattle();
    return std::string();
  });
}

}  // namespace qv::ui::tools
