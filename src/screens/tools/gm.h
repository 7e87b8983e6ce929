#pragma once

#include <span>
#include <vector>

#include "engine/textinput.h"
#include "ui/basescene.h"
#include "ui/draglist.h"

namespace qv::ui {

class Gm;

// A button of the console, in a cell of its grid.
struct GmButton {
  double column, row;
  const char* label;  // a text key, or the text itself
  std::function<void(Gm& console)> press;
  Size size{200, 60};
  double labelWidth = 160;
};
// All but the number pad.
std::span<const GmButton> gmButtons();

// The developers' console: buttons that change the player's record on the server, and a box for the number
// that some of them take.
class Gm : public BaseScene {
 public:
  Gm();

  std::optional<std::int64_t> getInput() const;
  std::int64_t getInput(std::int64_t byDefault) const { return getInput().value_or(byDefault); }
  // Held to these limits; the lower one for an empty box.
  int getInput(int first, int last) const;
  void press(const char* padKey);
  void say(const std::string& text) const;

 private:
  struct Placed {
    NodePtr node, pressed;
    std::function<void(Gm& console)> press;
  };
  void addButton(const GmButton& button, Point center, Color3 color);
  void addNumberPad();
  int find(Point point) const;
  void setPressed(int item, bool pressed);

  std::shared_ptr<DragList> draglist;
  std::shared_ptr<engine::EditBox> number;
  std::vector<Placed> buttons;
};

// Opens the console over the present screen.
void gggggm();

}  // namespace qv::ui
