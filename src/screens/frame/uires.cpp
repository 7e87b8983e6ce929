/*
 * Works out places from the display's edges anew at each call, so a caller that keeps an answer
 * keeps the edges of that moment.
 */
#include "screens/frame/uires.h"

namespace qv::ui::uires {

Point shortcut_board_pos() {
  return {getDisplayVertex().right - shortcut_board_to_right, 460};
}

Rect shortcut_board_rect() {
  return {shortcut_pos_x() - shortcut_board_touch_width / 2, 0, shortcut_board_touch_width, 480};
}

Place head_bg() {
  return {{getDisplayVertex().left + 70, 434}, 30};
}

Place fblogin() {
  return {{getDisplayVertex().left + 35, 282}};
}

Place appremark() {
  return {{getDisplayVertex().left + 35, 342}};
}

}  // namespace qv::ui::uires
