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
//     start();
//     arrive("serverlogin");          // waits for that screen, and takes a picture of it
//     tap("entergame");               // a node by its name, or a place
//     arrive("main");
//     EXPECT_TRUE(until([] { return ...; }, 5));
//
// Pictures go to the folder `road` beside the test program, by test and in the order of the way.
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

  void play(double seconds);
  // Plays until the condition holds; false when it does not within so many seconds.
  bool until(const std::function<bool()>& condition, double seconds = 20);

  void tap(engine::Point place);
  // The topmost visible node of that name; a failure when there is none on the screen.
  void tap(const std::string& name);
  void drag(engine::Point from, engine::Point to, double seconds = 0.3);
  void type(const std::string& text);
  // Taps the middle hero whenever he may cast, and the way on after each wave, until that screen comes.
  void fightUntil(const std::string& result, double seconds);
  void fightUntil(const std::function<bool()>& condition, double seconds);

  // Opens the game server, or the account server; port 0 takes any that is free.
  void openServer(int port = 0);
  void openLogins(int port = 0);

  // Waits for the screen of that identity and lets it settle.
  void arrive(const std::string& screen, double seconds = 20);
  // Takes a picture of what the player sees now. A screen on which next to nothing is drawn is a failure.
  void look(const std::string& name);

  static std::string currentScreen();
  // Whether a label in sight has just this text.
  static bool shows(const std::string& text);
  // Shows a control that waits hidden for its time, so that it can be tapped.
  static void reveal(const std::string& name);
  // The player as the server keeps it.
  Player& theirs();

  bool guided = false;  // by the tutorial; without it the player may go anywhere at once
  TestDevice device;
  std::optional<practice::AccountServer> logins;
  std::optional<practice::GameServer> server;
  std::vector<std::string> failures;  // the test fails with any that is left

 private:
  void frame();

  engine::PixelRenderer screen;
  int pictures = 0;
};

}  // namespace qv
