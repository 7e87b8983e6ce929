#pragma once

#include <algorithm>
#include <string>

#include "bench.h"
#include "engine/director.h"
#include "ui/basescene.h"

// What the measurements of screens share.
namespace bench {

// A player of level 60 with every hero and a half-won campaign.
void setUpAdvancedPlayer();

// Draws the running scene in software; the first picture, which paints what is missing, does not count.
void measureDrawing(const std::string& name);

// The frames of a scene that runs: how long one takes, the slowest one, and how long it takes to draw.
template <typename Scene>
void measureFrames(const std::string& name, Scene& scene, int frames) {
  constexpr double tick = 1.0 / 60;
  double longest = 0, sum = 0;
  for (int i = 0; i < frames; ++i) {
    const double seconds = secondsOf([&] {
      scene.update(tick);
      ::engine::director().step(tick);
    });
    longest = std::max(longest, seconds);
    sum += seconds;
  }
  report(name + ".frame", sum / frames * 1000, "ms");
  report(name + ".slowest_frame", longest * 1000, "ms");
  measureDrawing(name);
}

// A list under a finger that pulls it up and down without ever lifting. Stands in for the scene in
// `measureFrames`.
struct Scrolled {
  qv::ui::BaseScene& scene;
  double x = 400;  // of the finger
  int frame = 0;

  void update(double dt) {
    const double phase = frame % 240 / 240.0;
    const ::engine::Point place{x, 60 + 300 * (phase < 0.5 ? 2 * phase : 2 - 2 * phase)};
    ::engine::director().touch(
        {frame++ == 0 ? ::engine::TouchPhase::Began : ::engine::TouchPhase::Moved, place});
    scene.update(dt);
  }
};

// How long a screen takes to come, and its frames. `create` makes the screen.
template <typename Create>
void measureScreen(const std::string& name, int frames, Create create) {
  decltype(create()) scene;
  const double seconds = secondsOf([&] {
    scene = create();
    qv::pushScene(scene);
    ::engine::director().step(0);
  });
  report(name + ".create", seconds * 1000, "ms");
  measureFrames(name, *scene, frames);
  ::engine::director().reset();
}

}  // namespace bench
