// From the first screen to the hub.
#include "core/identity.h"
#include "core/localstring.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/files.h"
#include "host/record.h"
#include "host/settings.h"
#include "road.h"

namespace qv {
namespace {

using LoginRoad = Road;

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

TEST_F(LoginRoad, TheChosenLanguageLasts) {
  start();
  arrive("serverlogin");
  tap("entergame");
  arrive("main", 5);
  tap(engine::Point{42, 435});  // the player's head
  play(0.5);
  look("profile");
  tap("language_button");
  play(0.5);
  look("languages");
  tap(engine::Point{286, 320});  // the second of them
  play(0.5);
  tap(engine::Point{474, 171});  // yes
  arrive("serverlogin", 5);
  EXPECT_EQ(currentLanguage(), "de-DE");
  tap("entergame");
  arrive("main", 5);
  start();
  EXPECT_EQ(currentLanguage(), "de-DE");
  setCurrentLanguage("en-US");
}

TEST_F(LoginRoad, WithoutServersTheListComesFromOutside) {
  host::provideSetting("servers", ":");
  start();
  arrive("serverlogin");
  tap("entergame");
  EXPECT_TRUE(until([] { return find("dialog_ok").has_value(); }, 6));
  play(0.5);
  look("no-servers");
  tap("dialog_ok");
  host::writeFile(
      device.folder / "patch" / "serverlist.txt",
      "[{\"name\": \"Refuge\", \"ip\": \"127.0.0.1\", \"port\": " + std::to_string(server->port()) + "}]");
  play(2);
  look("refuge");
  tap("entergame");
  arrive("main", 5);
}

TEST_F(LoginRoad, AMoveToAnotherServerBeginsAnewThere) {
  const std::string home = *host::setting("servers");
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
  EXPECT_EQ(identity().game_server_id, "1");
  tap(engine::Point{42, 435});  // the player's head
  play(0.5);
  tap("select_server");
  arrive("selectserverwin", 2);
  tap(engine::Point{300, 246});  // the second
  play(0.3);
  look("chosen");
  tap("entergame");
  arrive("serverlogin", 5);
  tap("entergame");
  arrive("battle", 5);  // the first of a new player
  EXPECT_EQ(identity().game_server_id, "2");
}

}  // namespace
}  // namespace qv
