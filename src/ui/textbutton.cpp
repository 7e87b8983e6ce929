/*
 * Builds a button from two nine-slice pictures of one size and place, the pressed one hidden, and
 * a caption shrunk to the button's width.
 */
#include "ui/textbutton.h"

#include "view/placement.h"

namespace qv::ui {

TextButton addTextButton(const NodePtr& parent, const std::string& text, Point position, Size size, double z,
                         ButtonColor color) {
  const std::string art =
      std::string("UI/alpha/HVGA/tavern_button_") + (color == ButtonColor::blue ? "normal_" : "");
  TextButton button{createScale9Sprite(art + "1.png", Rect{10, 10, 108, 29}),
                    createScale9Sprite(art + "2.png", Rect{10, 10, 108, 29}),
                    createLabelWithFontInfo(text, "ui_normal_button")};
  for (const auto& look : {button.normal, button.press}) {
    look->setContentSize(size);
    look->setPosition(position);
    // Without a parent the pieces stay loose, and the caller has to add all three, the caption
    // above the pictures.
    if (parent) parent->addChild(look, z);
  }
  button.press->setVisible(false);
  button.caption->setPosition(position + Point{0, 2});
  fitCaption(button.caption, size.width);
  if (parent) parent->addChild(button.caption, z + 1);
  return button;
}

}  // namespace qv::ui
