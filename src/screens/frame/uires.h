#pragma once

#include <array>

#include "tables/parameter.h"
#include "view/geometry.h"

// Where the common frame of most screens puts its buttons: the status bar above, and the board of shortcuts
// that opens along the right edge. Windows that crop the screen move both inwards.
namespace qv::ui::uires {

inline constexpr int vit_gap = parameter::sync_vitality_gap / 60;  // minutes for a point of vitality

// A round button with the radius in which it takes touches.
struct Place {
  Point position;
  double radius = 23;
};

// The board of shortcuts.
inline constexpr double shortcut_board_pop_time = 0.2;
inline constexpr double shortcut_board_width = 82;
inline constexpr double shortcut_board_touch_width = 100;
inline constexpr double shortcut_board_height_max = 460;
inline constexpr double shortcut_board_height_min = 40;
inline constexpr double shortcut_pos_y = 440;  // the buttons start here when it opens
// Of its five buttons: the height of the board at which each appears, and where it stands in the end.
inline constexpr std::array<double, 5> shortcutBoardButtonHeight = {118, 188, 264, 334, 414};
inline constexpr std::array<double, 5> shortcutBoardButtonPosY = {362, 287, 217, 142, 63};
inline constexpr Point shortcut_board_pos = {760, 460};  // the middle of its top
inline constexpr Rect shortcut_board_rect = {shortcut_board_pos.x - shortcut_board_touch_width / 2, 0,
                                             shortcut_board_touch_width, 480};

// The status bar and the buttons below it.
inline constexpr Point head_bg = {70, 434};       // from the left edge
inline constexpr Point head_icon_pos = {40, 54};  // in the badge
inline constexpr Place dailylogin = {{220, 392}};
inline constexpr Place recharge = {{330, 392}};
inline constexpr Place activity = {{440, 392}};
inline constexpr Point appremark = {35, 342};  // from the left edge

// A value that has changed grows to the large scale and back.
inline constexpr double mrv_scale = 1;
inline constexpr double mrv_scale_large = 1.5;

}  // namespace qv::ui::uires
