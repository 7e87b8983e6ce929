// What a player sees when the server is slow, away, or closes the door.
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "road.h"
#include "view/app.h"

namespace qv {
namespace {

// Disturbs the practice server by delays, refusals, error codes or its absence, and follows the
// screens through which the player gets back into the game. Most tests begin with enter, which
// stops at the loading screen while the login is still open, so the trouble set next strikes the
// login itself. Tests that need a player in the hub wait for it first.
class ConnectionRoad : public Road {
 protected:
  // As far as the loading screen, which waits for the server.
  void enter() {
    start();
    ASSERT_TRUE(until([] { return currentScreen() == "serverlogin"; }));
    play(0.5);
    tap("entergame");
    ASSERT_TRUE(until([] { return currentScreen() == "logo"; }, 1));
  }
};

TEST_F(ConnectionRoad, AWaitIsShownAndTakesTheTouches) {
  enter();
  server->mischief.delay = 3;
  // The notice may not appear within the first 0.8 seconds and must be there by 1.8, so short
  // waits pass without it.
  EXPECT_FALSE(until([] { return find("waiting").has_value(); }, 0.8));
  EXPECT_TRUE(until([] { return find("waiting").has_value(); }, 1));
  look("waiting");
  EXPECT_TRUE(until([] { return !find("waiting"); }, 5));
  arrive("main", 3);
}

TEST_F(ConnectionRoad, ALostServerIsTriedAgain) {
  enter();
  loseServer();
  EXPECT_TRUE(until([] { return find("tryAgain").has_value(); }, 20));
  look("network-error");
  tap("tryAgain");
  EXPECT_TRUE(until([] { return find("dialog_ok").has_value(); }, 20));
  play(0.5);
  look("server-update");
  returnServer();
  tap("dialog_ok");
  arrive("main", 10);
}

TEST_F(ConnectionRoad, AnotherServerTakesOverUnnoticed) {
  enter();
  arrive("main", 10);
  loseServer();
  play(0.5);
  returnServer();
  bool answered = false;
  send(upmsg("get_svr_time"), "get_svr_time", Request{.handler = [&](const Reply&) { answered = true; }});
  EXPECT_TRUE(until([&] { return answered; }, 2));
}

TEST_F(ConnectionRoad, AfterEightFailuresTheGameBeginsAnew) {
  enter();
  loseServer();
  // Seven failures are answered by a tap, the first in a window of its own. The eighth offers no
  // button and leads to the first screen.
  for (int failure = 1; failure < 8; ++failure) {
    const char* button = failure == 1 ? "tryAgain" : "dialog_ok";
    waitAndTap(button);
  }
  ASSERT_TRUE(until([] { return currentScreen() == "platformlogo"; }, 20));
  play(0.8);
  look("platformlogo");
  returnServer();
  arrive("serverlogin", 3);
  tap("entergame");
  arrive("main", 10);
}

TEST_F(ConnectionRoad, AFullServerLeadsBackToTheChoice) {
  enter();
  server->mischief.errorCode = 6;
  expectRefusal(T(LSTR("@ServerIsFull")));
  arrive("serverlogin", 2);
  tap("entergame");
  arrive("main", 10);
}

TEST_F(ConnectionRoad, ARefusedLoginLeadsBackOnceTheReasonIsRead) {
  enter();
  server->mischief.refusal = "unknown reason";
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, 5));
  // A second passes with the dialog open, to show that the screen changes after the reason is
  // confirmed and not before.
  play(1);
  EXPECT_EQ(currentScreen(), "logo");
  expectRefusal("unknown reason");
  arrive("serverlogin", 2);
}

TEST_F(ConnectionRoad, WhoIsKickedOutStartsAgain) {
  enter();
  arrive("main", 10);
  server->mischief.errorCode = 9;
  send(upmsg("get_svr_time"), "get_svr_time");
  expectRefusal(T(LSTR("KICKOUT.NOTICE")));
  arrive("serverlogin", 2);
  // The hub must be gone from below the login screen, or the old session would live on under the
  // new one.
  EXPECT_FALSE(hubBelow());
}

}  // namespace
}  // namespace qv
