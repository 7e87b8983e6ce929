#pragma once

#include <algorithm>
#include <string>

#include "bench.h"
#include "engine/director.h"
#include "engine/listrenderer.h"
#include "ui/basescene.h"
#include "view/app.h"

// What the measurements of screens share.
namespace bench {

// A player of level 60 with every hero and a half-won campaign.
void setUpAdvancedPlayer();

// Takes what a screen hands over and leaves it undrawn.
class Undrawn : public ::engine::ListRenderer {
 public:
  Undrawn() : ListRenderer(800, 480) {}
  ::engine::Image capture() override { return {}; }

 protected:
  void draw(const ::engine::DrawList&, const ::engine::PixelBox&) override {}
};

// Hands the running scene over for the first time, which paints its pictures.
void measureFirstFrame(const std::string& name);
// Draws the whole running scene in software.
void measureDrawing(const std::string& name);

// The frames of a scene that runs: how long one takes until it is handed over, the slowest one, and how long
// the scene takes to draw.
template <typename Scene>
void measureFrames(const std::string& name, Scene& scene, int frames) {
  constexpr double tick = 1.0 / 60;
  double longest = 0, sum = 0;
  Undrawn renderer;
  ::engine::director().draw(renderer);  // paints what is missing
  for (int i = 0; i < frames; ++i) {
    const double seconds = secondsOf([&] {
      scene.update(tick);
      ::engine::director().step(tick);
      ::engine::director().draw(renderer);
    });
    longest = std::max(longest, seconds);
    sum += seconds;
  }
  report(name + ".frame", sum / frames * 1000, "ms");
  report(name + ".slowest_frame", longest * 1000, "ms");
  measureDrawing(name);
}

// Whether a finger pulls a list of the running scene.
bool isListDragged();

// A list under a finger that pulls it up and down without ever lifting. Stands in for the scene in
// `measureFrames`.
struct Scrolled {
  qv::ui::BaseScene& scene;
  double x = 400;  // of the finger
  int frame = 0;

  void update(double dt) {
    const double phase = frame % 240 / 240.0;
    const ::engine::Point place{x, 120 + 240 * (phase < 0.5 ? 2 * phase : 2 - 2 * phase)};
    ::engine::director().touch(
        {frame++ == 0 ? ::engine::TouchPhase::Began : ::engine::TouchPhase::Moved, place});
    scene.update(dt);
    if (frame == 60) expectReached(isListDragged(), "a list under the finger");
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
  measureFirstFrame(name);
  measureFrames(name, *scene, frames);
  expectReached(qv::getCurrentScene() == scene, name);
  ::engine::director().reset();
}

}  // namespace bench
