#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/message.h"
#include "support/testdevice.h"
#include "ui/popwindow.h"

// Do the words have room? Opens what a player sees in all six languages, and finds texts that run off the
// screen, leave the board that they stand on, are cut by their list, or cover their neighbour. The window has
// another shape each time: no button may be cut off in any of them, what lies in a list has to come into sight
// when it is pulled, and the back key has to lead out again without asking anything of the server.
//
// A screen, window or board joins with a test of its own, in the file of its other tests:
//
//     TEST_F(RoomForWords, GuildHall) {
//       check([] { pushScene(std::make_shared<GuildHall>()); });
//     }
//     TEST_F(RoomForWords, GuildRules) {
//       check([] { openWindow<GuildRules>(); });
//     }
//
// The player has every hero, a long name and large numbers. Give the screen its longest content, such as the
// item `longestOf("equip", "Name")`, and with `receive` the server's reply where it waits for one. What opens
// only later is opened in the same function, after `settle()`.
//
// A text that was found wants to be fitted to its room, once for every language and every later text: in a
// layout by `max_width` of a label or of a row, in code by `shrinkNodeToWidth`, the `max_width` of
// `horizontalArrange` or, for paragraphs, `Label::setRoom`. What stands at an edge stays in the window by
// `inWindow` in its layout, or by `keepInWindow`. To look at the pictures, name a folder for them:
//
//     QV_PICTURES=/tmp/pictures build/test_screens --gtest_filter='RoomForWords.GuildHall'
namespace qv::ui {

// Names that fill their room: of a player, and of what takes ten letters.
constexpr const char* longName = "Maximilian the Uncommonly Late";
constexpr const char* wideName = "MWMWMWMWMW";

class RoomForWords : public testing::Test {
 protected:
  RoomForWords();
  ~RoomForWords() override;

  // Opens it in each language, on an empty screen, and looks when it has come to rest.
  void check(const std::function<void()>& open, double rest = 2);
  // Looks at a part alone, such as one of many cards; `check` looks at all that is there in the end.
  static void expectRoom(const NodePtr& root);
  // The server answers.
  static void receive(const std::function<void(Message& message)>& fill);
  // Lets time pass.
  static void settle(double seconds = 0.5);

  // The row of a table whose text is longest in the present language.
  static int longestOf(const std::string& table, const std::string& column);

  TestDevice device;
  bool wantsAnswer = false;  // what opens can't be left without one

 private:
  void meetPlayer();
  static void expectButtons();
  static void expectWayOut();
};

// What is wrong with the texts of a scene, a line for each fault.
std::vector<std::string> crampedWords(const engine::NodePtr& root);

}  // namespace qv::ui
