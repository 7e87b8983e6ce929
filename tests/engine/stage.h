#pragma once

#include <gtest/gtest.h>

#include "engine/action.h"
#include "engine/director.h"
#include "support/touches.h"

namespace engine {

// A running scene for tests, and time that only they move.
class StageTest : public ::testing::Test {
 protected:
  StageTest() {
    director().push(scene);
    frame(0);
  }
  ~StageTest() override { director().reset(); }

  void frame(double dt = 1.0 / 60) { director().step(dt); }
  // Lets the actions that were run just now start, and then some time pass in small frames.
  void pass(double seconds) {
    frame(0);
    frame(0);
    for (; seconds > 0.1; seconds -= 0.1) frame(0.1);
    frame(seconds);
  }
  bool touch(TouchPhase phase, double x, double y, int finger = 0) {
    director().touch({phase, {x, y}, finger});
    return true;
  }
  void tap(double x, double y) {
    aim();
    touch(TouchPhase::Began, x, y);
    touch(TouchPhase::Ended, x, y);
  }

  std::shared_ptr<Scene> scene = make<Scene>();
};

}  // namespace engine
