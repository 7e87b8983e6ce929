/*
 * Supplies the grid of console buttons, pairing each cell and label with an action that takes the
 * console. Most actions read the number box, send a gm_cmd message through the gm functions and
 * show a toast; others open a screen, a dialog or the debug prompt. The toast follows the send
 * directly and does not depend on an answer. Small factories such as setMoney and say build the
 * actions that differ only in a field or a text.
 */
#include <iostream>

#include "core/debug/qvebug.h"
#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/player.h"
#include "screens/tools/gm.h"
#include "screens/tools/gmcommands.h"
#include "screens/tools/itembrowser.h"
#include "screens/tools/reload.h"
#include "tables/parameter.h"
#include "ui/dialog.h"
#include "ui/guide.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// Stands in for an empty box where an amount is asked for, so pressing such a button without
// typing gives this much.
constexpr std::int64_t most = 9999999;
constexpr int everyStage = 65536;

// One field of a command.
void command(FieldName field, std::int64_t value) {
  Message message = upmsg("gm_cmd");
  message[field] = value;
  gm::send(std::move(message));
}

// The words, the number, and what follows it.
std::string saying(const char* words, std::int64_t number, const char* after = nullptr) {
  return T(LSTR(words)) + std::to_string(number) + (after ? T(LSTR(after)) : "");
}

// An empty box opens everything. The toast is chosen by the value and not by whether something was
// typed, so typing 65536 gives the same words as leaving the box empty.
void openStages(Gm& console) {
  const std::int64_t last = console.getInput(everyStage);
  command("_unlock_all_stages", last);
  console.say(last == everyStage ? T(LSTR("GM.OPEN_TO_ALL_LEVELS"))
                                 : saying("GM.OPEN_TO", last, "GM.GAME_POINTS"));
}

// There is no sensible stage to fall back on, so an empty box only brings up the request for a
// number.
void enterStage(Gm& console) {
  const auto stage = console.getInput();
  if (!stage) return console.say(T(LSTR("GM.PLEASE_ENTER_THE_GAME_POINTS_ID")));
  openScreen("battleprepare", Value::record({{"stage", *stage}}));
}

// The server is given totals, not increases, so the present values are added here. With 500
// diamonds and a recharge sum of 200, typing 100 sends 600 and 300. Both go in one message, so
// that balance and sum change together.
void recharge(Gm& console) {
  const std::int64_t amount = console.getInput(most);
  Message message = upmsg("gm_cmd");
  message["_set_money"]["_type"] = "diamond";
  message["_set_money"]["_amount"] = player.rmb() + amount;
  message["_set_recharge_sum"] = player.record()["_recharge_sum"].integer() + amount;
  gm::send(std::move(message));
  console.say(T(LSTR("GM.RECHARGE_D_DIAMOND"), amount));
}

// A copy needs a number to be found by.
void archive(Gm& console, FieldName field, const char* words) {
  const auto number = console.getInput();
  if (!number) return console.say(T(LSTR("GM.PLEASE_ENTER_")));
  command(field, *number);
  console.say(saying(words, *number));
}

// The second step is tied to the dialog's button and not called at once, because gm::grantHeroes
// goes through the heroes that the client owns at that moment. Those from the first step must have
// reached the client by then.
void grantAll(Gm&) {
  gm::grantAll();
  showAlertDialog({.text = T(LSTR("GM.TYRANT_LET_US_BE_FRIENDS")),
                   .buttonText = T(LSTR("GM.WELL")),
                   .handler = gm::grantHeroes});
}

void openPrompt(Gm&) {
  // Parentheses matter here: with braces this would be a string of two characters.
  const std::string frame(52, '*');
  std::cout << frame
            << "\n1. Get equipments:\n>>> addEquip [equip ID] [count]\n"
               "2. Sync hero info to server:\n>>> syncHero [ID or name]\n"
               "3. Exit console and resume the game:\n>>> cont\n"
            << frame << std::endl;
  // The help is written with std::endl, so it is flushed before the prompt starts.
  QVDebug();
}

// A currency that the box sets, and one that is taken away.
std::function<void(Gm&)> setMoney(const char* type, const char* words) {
  return [=](Gm& console) {
    const std::int64_t amount = console.getInput(most);
    gm::setMoney(type, amount);
    console.say(saying(words, amount));
  };
}
std::function<void(Gm&)> clearMoney(const char* type, const char* words) {
  return [=](Gm& console) {
    gm::setMoney(type, 0);
    console.say(T(LSTR(words)));
  };
}

// For actions that need nothing from the box: they run first, then the words are shown. The words
// are looked up at each press.
std::function<void(Gm&)> say(std::function<void()> run, const char* words) {
  return [=](Gm& console) {
    run();
    console.say(T(LSTR(words)));
  };
}

}  // namespace

// The table is built on the first call and kept until the program ends, which keeps the returned
// span valid and lets consoles share it.
std::span<const GmButton> gmButtons() {
  constexpr int topLevel = parameter::team_level_max;
  // Fields stand in the order column, row, label, action, size, label width; the last two fall
  // back to a full cell. The two archive buttons share one cell: at columns 1.75 and 2.25 their
  // centres are 100 apart, and a width of 95 leaves a gap of 5.
  static const std::vector<GmButton> buttons = {
      {.column = 1, .row = 6, .label = "Console", .press = openPrompt, .labelWidth = 135},
      {0, 1, "GM.OPEN_TO_ALL_LEVELS",
       say([] { command("_unlock_all_stages", everyStage); }, "GM.OPEN_TO_ALL_LEVELS")},
      {0, 2, "GM.OPEN_GAME_POINTS", openStages},
      {0, 3, "GM.ENTER_GAME_POINTS", enterStage},
      {0, 4, "GM.GET_MONEY", setMoney("gold", "EQUIPINFO.MONEY_GAINED")},
      {0, 5, "GM.GET_DIAMONDS", setMoney("diamond", "GM.GET_DIAMONDS")},
      {-1, 5, "GM.GET_ALL_HEROES", say([] { command("_get_all_heroes", 1); }, "GM.GET_ALL_HEROES")},
      {-1, 4, "GM.RESTORE_FULL_STRENGTH_",
       say([] { command("_set_vitality", 120); }, "GM.RESTORE_FULL_STRENGTH_")},
      {-1, 2, "GM.DELETE_YOUR_ACCOUNT_AND_RESET",
       say([] { command("_reset_device", 1); }, "GM.DELETE_YOUR_ACCOUNT_AND_RESET")},
      {2, 4, "GM.GET_ALL_THE_EQUIPMENT",
       say(
           [] {
             Message message = upmsg("gm_cmd");
             gm::addEveryItem(message);
             gm::send(std::move(message));
           },
           "GM.GET_ALL_THE_EQUIPMENT")},
      {2, 5, "GM.ADD_ITEMS", [](Gm&) { pushScene(std::make_shared<ItemBrowser>()); }},
      {3, 3, "GM.HERO_SKILL_REACHES_FULL_LEVEL", say(gm::raiseSkills, "GM.HERO_SKILL_REACHES_FULL_LEVEL")},
      {-1, 6, "GM.OPEN_THE_MYSTERY_SHOP",
       say([] { command("_open_mystery_shop", 1); }, "GM.OPEN_THE_MYSTERY_SHOP")},
      {2, 1, "GM.HEROES_UPGRADED_TO",
       [](Gm& console) {
         // An empty box means level 1 here, not the highest. The toast names the level after
         // limiting, which is the one that was sent.
         const int level = console.getInput(1, topLevel);
         gm::setHeroLevels(level);
         console.say(saying("GM.ALL_HEROES_UPGRADED_TO", level, "GM.LEVEL"));
       }},
      {2, 2, "GM.ADVANCE_TO",
       [](Gm& console) {
         // Limited to 1 through 5, so a typed 9 is sent and announced as 5.
         const int stars = console.getInput(1, 5);
         gm::setHeroStars(stars);
         console.say(saying("GM.ALL_HEROES_ADVANCE_TO", stars, "GM.STAR"));
       }},
      {1.75,
       6,
       "GM.SAVE_TO",
       [](Gm& console) { archive(console, "_archive_id", "GM.SAVE_SUCCESSFULLY"); },
       {95, 60},
       80},
      {2.25,
       6,
       "GM.READ_FILE_TO",
       [](Gm& console) { archive(console, "_restore_id", "GM.READING_FILE_SUCCESSFULLY_"); },
       {95, 60},
       80},
      {2, 3, "GM.UPGRADE_CLAN_TO",
       [](Gm& console) {
         const int level = console.getInput(1, topLevel);
         command("_set_player_level", level);
         console.say(saying("GM.UPGRADE_CLAN_TO", level, "GM.LEVEL"));
       }},
      {0, 6, "RECHARGE.CHARGE", recharge},
      {3, 4, "GM.RECHARGE_CLEARED", say([] { command("_set_recharge_sum", 0); }, "GM.RECHARGE_CLEARED")},
      {3, 2, "GM.SET_FREE_RAID_TIMES",
       [](Gm& console) {
         // An empty box sets the count to 0.
         const std::int64_t times = console.getInput(std::int64_t{0});
         command("_reset_sweep", times);
         console.say(T(LSTR("GM.SET_FREE_RAIDS_TO__D_TIMES"), times));
       }},
      {3, 5, "GM.CLEAR_DIAMOND", clearMoney("diamond", "GM.CLEAR_DIAMOND")},
      {3, 6, "GM.CLEAR_MONEY", clearMoney("gold", "GM.CLEAR_MONEY")},
      {-1, 3, "GM.ONCE_KEY_DUST_CLEARANCE", say(finishTeaching, "GM.ALL_BEGINNERS_GUIDE_HAS_BEEN_REMOVED")},
      {-1, 1, "GM.I_AM_A_TYRANT", grantAll},
      {3, 1, "GM.SET_THE_NUMBER_OF_DAYS_FOR_CONTINUOUS_LANDING",
       [](Gm& console) { command("_set_dailylogin_days", console.getInput(std::int64_t{0})); }},
      {1, 5, "GM.RELOAD_GM_SCENE",
       [](Gm& console) {
         // The order matters: data is forgotten before the new console is built, and the old scene
         // leaves before the new one is pushed. Once leaveScene has been called, the console
         // reference must not be used again.
         forgetData();
         leaveScene(console);
         gggggm();
       }},
      {4, 1, "GM.HERO_SKILL_RESET", say(gm::resetSkills, "GM.HERO_SKILL_RESET")},
      {4, 2, "GM.GET_EXPEDITION_COINS", setMoney("crusadepoint", "GM.GET_INTERFAX_COINS_")},
      {4, 3, "GM.GET_ARENA_COINS", setMoney("arenapoint", "GM.GET_GLADIATOR_COINS")},
      {4, 4, "GM.CLEAR_EXPEDITION_COINS", clearMoney("crusadepoint", "GM.CLEAR_INTERFAX_COINS_")},
      {4, 5, "GM.CLEAR_ARENA_COINS", clearMoney("arenapoint", "GM.CLEAR_GLADIATOR_COINS")},
      {4, 6, "2048", [](Gm&) { openScreen("fruit"); }},
      {5, 1, "GM.OPEN_STAR_STORE_", say([] { command("_open_mystery_shop", 6); }, "GM.OPEN_STAR_STORE_")},
      {5, 2, "GM.TO_ENTER_THE_MAIN_INTERFACE_", [](Gm&) { openHubAnew(); }},
  };
  return buttons;
}

}  // namespace qv::ui
