/*
 * Works out the length of the board over time as an evenly braked movement. The constructor picks
 * the start speed by direction and a braking that uses it up in `shortcut_board_pop_time`. `step`
 * cuts a frame into short pieces, moves through `open` or `close` and collects the buttons
 * crossed, until `over` is set and further calls change nothing.
 */
#include "screens/frame/boardmotion.h"

#include <algorithm>
#include <cmath>

#include "screens/frame/uires.h"

namespace qv::ui {

using namespace uires;

namespace {

// Braked evenly to a halt, a movement covers speed * time / 2, hence the factor 2. With heights of
// 50 and 300 the edge would travel 278 instead of 250 and so pass the full length by 28.
constexpr double openingSpeed = (shortcut_board_height_max - shortcut_board_height_min) * 1.1111111111111112 /
                                shortcut_board_pop_time * 2;
// The way includes a fifth of the least height: with 50 and 300 it is 260 and ends at 40, which is
// `shortest`.
constexpr double closingSpeed =
    -(shortcut_board_height_max - shortcut_board_height_min + shortcut_board_height_min / 5) /
    shortcut_board_pop_time * 2;
// How far it draws itself in before it comes to rest.
constexpr double shortest = shortcut_board_height_min * 4 / 5;

// The motion is made for sixty frames a second; longer frames are walked in several steps, or the board
// would jump far out of the screen.
constexpr double longestStep = 1.0 / 60;

}  // namespace

BoardMotion::BoardMotion(Direction direction, double height)
    : direction(direction),
      length(height),
      speed(direction == Direction::Opening ? openingSpeed : closingSpeed),
      acceleration(-speed / shortcut_board_pop_time) {}

std::vector<int> BoardMotion::step(double dt) {
  std::vector<int> passed;
  // The 0.1 forgives a frame slightly over a sixtieth: 1/60 gives one step, 1/30 gives two.
  const int steps = std::max(1, static_cast<int>(std::ceil(dt / longestStep - 0.1)));
  for (int i = 0; i < steps && !over; ++i) {
    const double before = length;
    const int phaseBefore = phase;
    direction == Direction::Opening ? open(dt / steps) : close(dt / steps);
    if (phaseBefore != 1) continue;
    for (size_t button = 0; button < shortcutBoardButtonHeight.size(); ++button) {
      const double edge = shortcutBoardButtonHeight[button];
      // A button exactly at the end of a step counts there and not again in the next.
      const bool out = edge > before && edge <= length;
      const bool in = edge < before && edge >= length;
      if (direction == Direction::Opening ? out : in) passed.push_back(static_cast<int>(button) + 1);
    }
  }
  return passed;
}

void BoardMotion::open(double dt) {
  const double usual = openingSpeed / shortcut_board_pop_time;
  if (phase == 1 && speed <= 0) {
    phase = 2;
    acceleration = -usual / 10;
  }
  if (phase == 2 && speed <= openingSpeed / 10) {
    phase = 3;
    acceleration = usual / 10;
  }
  length += speed * dt;
  speed += acceleration * dt;
  if (phase == 3 && speed >= 0) {
    length = shortcut_board_height_max;
    over = true;
  }
}

void BoardMotion::close(double dt) {
  length += speed * dt;
  speed += acceleration * dt;
  if (speed >= 0) {
    length = shortcut_board_height_min;
    over = true;
  }
  length = std::max(length, shortest);
}

}  // namespace qv::ui
