#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/offscreen.h"
#include "engine/pixelrenderer.h"
#include "player/player.h"
#include "practice/accountserver.h"
#include "practice/gameserver.h"
#include "support/testdevice.h"

namespace qv {

// The whole game off screen, against a real server, played by taps alone. Time is that of the game: it passes
// by frames, and every wait has its limit in it.
//
//     enterHub();                               // the client starts, and a new player signs in
//     theirs().addMoney(500);                   // the server gives him gold behind the client's back,
//     enterHub();                               // which hears of it as he signs in again
//     ui::openScreen("tavern");                 // or by taps, as he would
//     arrive("tavern");                         // waits for that screen, and takes a picture of it
//     EXPECT_TRUE(shows("Free today: 5/5"));    // what he reads
//     tap("bronze_check");                      // a node by its name, or a place
//     play(0.5);                                // a button takes one tap in half a second
//     server->mischief.refusal = "operation_not_permit";
//     waitAndTap("bronze_one_buy");             // one that has yet to come
//     expectRefusal("operation_not_permit");    // he reads why, and closes the dialog
//     loseServer();
//     returnServer();                           // which has started again, with the players as they were
//
// Pictures go to the folder `road` beside the test program, by test and in the order of the way. At each of
// them, and at the end, client and server have to agree about the player: see `sameplayer.h`. Where the way
// ends too early, the picture `lost` shows what was there instead.
//
// A new player has no name, and the mines and the guild ask for one first: setName(theirs(), "Anna").
class Road : public testing::Test {
 public:
  // Where the node stands on the screen, if it can be seen.
  static std::optional<engine::Rect> find(const std::string& name);

 protected:
  Road();
  ~Road() override;

  // The client starts, or starts again, as the same player on the same device.
  void start();
  // The same, and signs in.
  void enterHub();

  // One of 30 in a second, unless a test makes them longer where nobody looks.
  void frame();
  double frameTime = 1.0 / 30;
  void play(double seconds);
  // Plays until the condition holds; false when it does not within so many seconds.
  bool until(const std::function<bool()>& condition, double seconds = 20);

  void tap(engine::Point place);
  // The topmost visible node of that name; a failure when there is none on the screen.
  void tap(const std::string& name);
  // The same, once there is one and it has come to rest, and sees what follows.
  void waitAndTap(const std::string& name, double seconds = 20);
  void drag(engine::Point from, engine::Point to, double seconds = 0.3);
  // As many people click everything: the second one lands where the first did, on whatever lies there by
  // then.
  void tapTwice(const std::string& name);
  // Into the text field that a tap has opened.
  void type(const std::string& text);
  // Taps the middle hero whenever he may cast, and the way on after each wave, until that screen comes.
  void fightUntil(const std::string& result, double seconds);
  void fightUntil(const std::function<bool()>& condition, double seconds);

  // Waits for the screen of that identity and lets it settle.
  void arrive(const std::string& screen, double seconds = 20);
  // Takes a picture of what the player sees now. A screen on which next to nothing is drawn is a failure.
  void look(const std::string& name);

  static std::string currentScreen();
  // Whether just this text can be read: all of it, and neither below a window nor further down in a list.
  static bool shows(const std::string& text);
  // Waits for a dialog that says why something is refused, in these words or in those for a code of the
  // server, and closes it.
  void expectRefusal(const std::string& reason, double seconds = 20);
  // For a failure: what is there instead. Takes a picture of it, too.
  std::string whatIsThere();
  // Shows a control that waits hidden for its time, so that it can be tapped.
  static void reveal(const std::string& name);

  // The player as the server keeps it.
  Player& theirs();
  // Where the client parts from that, a line for each field. "" while an answer is on its way, the line is
  // down or somebody else has signed in.
  std::string differencesFromServer();
  // The game server ends, and comes back at the same address with the players that it has kept.
  void loseServer();
  void returnServer();
  // Opens the account server; port 0 takes any that is free.
  void openLogins(int port = 0);

  bool guided = false;  // by the tutorial; without it the player may go anywhere at once
  TestDevice device;
  std::optional<practice::AccountServer> logins;
  std::optional<practice::GameServer> server;
  std::uint64_t serverDice = 7;       // with which it starts
  std::vector<std::string> failures;  // the test fails with any that is left

 private:
  void expectSamePlayer(const std::string& station);

  engine::PixelRenderer screen;
  engine::Point tapped;  // where the last tap on a name landed
  int pictures = 0;
  int serverPort = 0;
  bool haveParted = false;  // client and server, which is told once
};

}  // namespace qv
