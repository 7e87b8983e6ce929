#pragma once

#include "engine/director.h"

// A short tap on the running screen, in design units from its lower left corner.
inline void tapScreen(double x, double y) {
  engine::director().touch({engine::TouchPhase::Began, {x, y}});
  engine::director().touch({engine::TouchPhase::Ended, {x, y}});
}
