#pragma once

#include "engine/director.h"

// Whoever looks before he taps makes no double click.
inline void aim() {
  engine::director().touches().step(1.1);
}

// A short tap on the running screen, in design units from its lower left corner.
inline void tapScreen(double x, double y) {
  aim();
  engine::director().touch({engine::TouchPhase::Began, {x, y}});
  engine::director().touch({engine::TouchPhase::Ended, {x, y}});
}
