#pragma once

#include <string>

#include "view/resources.h"

namespace qv::ui {

// A button with words on it, for screens that make theirs in code. The words shrink to fit. The caller
// registers the touch:
//
//     const TextButton buy = addTextButton(board, T(LSTR("EQUIPINFO.PURCHASE")), {140, 40}, {150, 46});
//     btRegisterButtonClick({.key = "buy"}, {.button = buy.normal, .press = buy.press, ...});
struct TextButton {
  std::shared_ptr<NineSlice> normal, press;
  std::shared_ptr<Label> caption;
};
enum class ButtonColor { blue, gold };
TextButton addTextButton(const NodePtr& parent, const std::string& text, Point position, Size size,
                         double z = 0, ButtonColor color = ButtonColor::blue);

}  // namespace qv::ui
