#include <algorithm>

#include "bench.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "ui/battle/practicebattle.h"

namespace bench {

// A frame of ten heroes who fight with missiles, effects and numbers: the simulation, everything that moves,
// and the drawing in software.
void battleScreen() {
  constexpr int frames = 60 * 20;
  constexpr double dt = 1.0 / 60;
  constexpr int arena = -1;
  const auto scene = qv::ui::startPracticeBattle(arena);
  ::engine::director().step(0);
  double longest = 0, sum = 0;
  for (int i = 0; i < frames; ++i) {
    const double seconds = secondsOf([&] {
      scene->update(dt);
      ::engine::director().step(dt);
    });
    longest = std::max(longest, seconds);
    sum += seconds;
  }
  report("battle_screen.frame", sum / frames * 1000, "ms");
  report("battle_screen.slowest_frame", longest * 1000, "ms");
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().draw(renderer);
  report("battle_screen.draw", secondsOf([&] { ::engine::director().draw(renderer); }) * 1000, "ms");
  ::engine::director().reset();
}

}  // namespace bench
