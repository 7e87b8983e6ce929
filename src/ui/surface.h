#pragma once

#include <functional>
#include <string>

#include "ui/basetouchnode.h"
#include "ui/nodetable.h"

namespace qv::ui {

// The name of a button in `ui`. One that lies over something that takes taps, too, is asked before it when it
// has a lower level: {"go", -1}.
struct ButtonName {
  ButtonName(const char* name, int level = 0) : name(name), level(level) {}
  ButtonName(std::string name, int level = 0) : name(std::move(name)), level(level) {}

  std::string name;
  int level;
};

// What screens and windows have in common: the nodes that their layouts have named, and buttons.
//
//   onTap("buy", [this] { buy(); });
//   leaveBy("close", [this] { destroy(); });
class Surface : public TouchNode {
 public:
  // A tap on the node of that name calls the function. While it is held, the node NAME_press shows. What else
  // a button can do stands in `ButtonClick`.
  void onTap(const ButtonName& name, std::function<void()> act, ButtonClick button = {}) {
    onTap(ui, name, std::move(act), std::move(button));
  }
  // For a part of the screen that has a table of its own.
  void onTap(const NodeTable& nodes, const ButtonName& name, std::function<void()> act, ButtonClick button = {});
  // The same for the button by which the player leaves: the back key presses it, too, and it stays whole in
  // windows of every shape.
  void leaveBy(const ButtonName& name, std::function<void()> act, ButtonClick button = {});

  NodeTable ui;
};

}  // namespace qv::ui
