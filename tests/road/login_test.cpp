// From the first screen to the hub.
#include "core/localstring.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/files.h"
#include "host/record.h"
#include "host/settings.h"
#include "host/signin.h"
#include "net/request.h"
#include "player/session.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/recharge/purchase.h"
#include "ui/openscreen.h"
#include "view/app.h"
#include "view/sound.h"

namespace qv {
namespace {

using LoginRoad = Road;

// Walks from the choice of a server through the loading screen into the hub, and compares what the
// game holds with what the server holds for the player. The tests share this path: start() brings
// up the game, "entergame" leaves the server screen, and the arrival in the hub shows that the
// player's data has come. Some of them then go back to the server screen, to see what lasts and
// what has to be gone. Changes to settings or to the account come before the start or entry that
// is to pick them up.
TEST_F(LoginRoad, LeadsANewcomerIntoTheHub) {
  start();
  arrive("serverlogin");
  tap("selectserver");
  play(0.5);
  look("servers");
  tap("selectlastserve");
  play(0.5);
  tap("entergame");
  ASSERT_TRUE(until([] { return currentScreen() == "logo"; }, 1));
  ASSERT_TRUE(until([] { return find("loadingbar").has_value(); }, 3));
  play(0.1);
  look("loading");
  arrive("main", 3);
  EXPECT_TRUE(player.initialized);
  EXPECT_EQ(player.money(), theirs().money());

  FireEvent("ExitGame");
  EXPECT_EQ(host::recordedCalls().back().name, "releaseMemory");
}

TEST_F(LoginRoad, EveryTapIsHeard) {
  start();
  arrive("serverlogin");
  // Asking for the number of an effect plays one itself. If before is 7, the click of the tap
  // takes 8 and the check below gets 9, hence the 2. A silent tap would give 8, a doubled one 10.
  for (const char* name : {"selectserver", "selectlastserve", "entergame"}) {
    // Each effect gets the next number.
    const int before = *playEffect("click");
    tap(name);
    EXPECT_EQ(*playEffect("click"), before + 2) << name;
    play(0.5);
  }
}

TEST_F(LoginRoad, TheChosenLanguageLasts) {
  start();
  arrive("serverlogin");
  tap("entergame");
  arrive("main", 5);
  tap("head_frame");
  play(0.5);
  look("profile");
  tap("setup_button");
  play(0.5);
  drag({400, 150}, {400, 300});
  play(1);
  EXPECT_TRUE(shows(T(LSTR("LOCALNOTIFY.ARENA_REWARD_PUSH_TITLE")))) << "the last switch";
  // The list of switches has to be left first, as the language button is tapped on the screen
  // beneath it.
  engine::director().backKey();
  play(0.5);
  tap("language_button");
  play(0.5);
  look("languages");
  tap(engine::Point{286, 320});  // the second of them
  play(0.5);
  tap("dialog_right");
  arrive("serverlogin", 5);
  EXPECT_EQ(currentLanguage(), "de-DE");
  tap("entergame");
  arrive("main", 5);
  // A second start shows that the choice was stored and not merely held by the running game.
  start();
  EXPECT_EQ(currentLanguage(), "de-DE");
  // Since the choice outlives a start, the test puts English back itself.
  setCurrentLanguage("en-US");
}

TEST_F(LoginRoad, WithoutServersTheListComesFromOutside) {
  // Has to be set before start(), so that the game finds no server of its own to offer.
  host::provideSetting("servers", ":");
  start();
  arrive("serverlogin");
  tap("entergame");
  EXPECT_TRUE(until([] { return find("dialog_ok").has_value(); }, 6));
  play(0.5);
  look("no-servers");
  tap("dialog_ok");
  // Written after the dialog is closed, while the game runs. The port is that of the running test
  // server, so the entry can really be entered.
  host::writeFile(
      device.folder / "patch" / "serverlist.txt",
      "[{\"name\": \"Refuge\", \"ip\": \"127.0.0.1\", \"port\": " + std::to_string(server->port()) + "}]");
  // No tap asks for the list here: the game has to look again by itself within this time.
  play(6);
  EXPECT_FALSE(find("dialog_ok")) << "the list has come";
  look("refuge");
  tap("entergame");
  arrive("main", 5);
}

TEST_F(LoginRoad, AMoveToAnotherServerBeginsAnewThere) {
  const std::string home = *host::setting("servers");
  // The new entry is "2_Island" followed by the rest of the first from "_127" on. Both therefore
  // lead to the same running server and differ in number and name, which is why session().server
  // is what tells them apart below.
  host::provideSetting("servers", home + ":2_Island" + home.substr(home.find("_127")));
  start();
  arrive("serverlogin");
  tap("selectserver");
  play(0.5);
  engine::director().backKey();
  play(0.5);
  EXPECT_TRUE(find("entergame")) << "the key leads back from the list";
  tap("selectserver");
  play(0.5);
  look("two-servers");
  tap(engine::Point{400, 199});  // the first of them
  play(0.5);
  tap("entergame");
  arrive("main", 5);
  EXPECT_EQ(session().server, "1");
  tap("head_frame");
  play(0.5);
  tap("select_server");
  arrive("selectserverwin", 2);
  tap(engine::Point{300, 246});  // the second
  play(0.3);
  look("chosen");
  // This leads back to the first screen with the new choice, not straight into the game, so
  // "entergame" is needed once more there.
  tap("entergame");
  arrive("serverlogin", 5);
  tap("entergame");
  arrive("battle", 5);  // the first of a new player
  EXPECT_EQ(session().server, "2");
}

// All that is known of a player is held by his session, so it is enough that this one ends, whatever was
// played.
TEST_F(LoginRoad, WhoeverSignsInNextFindsNothingOfTheLast) {
  enterHub();
  // The level is changed on the server's side, and the game takes it over by entering again. At
  // the end, level 1 can then be told from what the last player had.
  theirs().record()["_level"] = 30;
  enterHub();
  // Each screen is opened so that it fetches and keeps something which could be left behind.
  for (const char* screen : {"mailbox", "task", "chat", "recharge", "tavern", "ranklist"}) {
    ui::openScreen(screen);
    play(1);
  }
  ui::startBattle({.stage_id = 1, .heroes = {{.tid = 1, .level = 30}}}, {.practice = true}, true);
  play(1);
  // These must hold before the change of player, or finding everything empty afterwards would
  // prove nothing.
  ASSERT_FALSE(ui::clientEngine()->unit_list.empty());
  ASSERT_FALSE(ui::recharge::shownItems().empty());
  ASSERT_TRUE(player.mail_list);
  // The session holds the one shared pointer and the test merely watches it. It expires when the
  // session lets go of its memory, and a shared pointer here would keep it alive and spoil both
  // checks.
  const std::weak_ptr<int> memory = player.remembered<std::shared_ptr<int>>() = std::make_shared<int>();
  const std::string key = getSessionKey();
  const std::int64_t number = getUserid();

  // The same one comes back to all of it.
  OnRestartGame()();
  arrive("serverlogin");
  tap("entergame");
  arrive("main");
  EXPECT_FALSE(memory.expired());

  // Both the new user and the forgetting come before the restart, which signs in anew.
  host::provideSetting("user", "another");
  host::getPlatform().forget();
  OnRestartGame()();
  arrive("serverlogin");
  tap("entergame");
  ASSERT_TRUE(until([] { return currentScreen() == "main"; }));
  EXPECT_EQ(getPuid(), "another");
  EXPECT_NE(getUserid(), number);
  EXPECT_NE(getSessionKey(), key);
  EXPECT_TRUE(memory.expired());
  EXPECT_TRUE(ui::clientEngine()->unit_list.empty());
  EXPECT_TRUE(ui::recharge::shownItems().empty());
  EXPECT_EQ(player.getLevel(), 1);
}

}  // namespace
}  // namespace qv
