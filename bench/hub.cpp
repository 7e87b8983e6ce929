#include <algorithm>

#include "bench.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "net/request.h"
#include "ui/main/mainscene.h"

namespace bench {

// The hub of a new player: how long it takes to come, and a frame while everything on it moves.
void hub() {
  qv::Message user = qv::downmsg("user");
  user["_level"] = 1;
  user["_vitality"]["_current"] = 60;
  qv::player.setup(user);
  qv::player.initialized = true;
  std::shared_ptr<qv::ui::MainScene> scene;
  report("hub.create", secondsOf([&] {
                         scene = qv::ui::createMainScene();
                         qv::pushScene(scene);
                         ::engine::director().step(0);
                       }) * 1000,
         "ms");
  constexpr int frames = 600;
  double longest = 0, sum = 0;
  for (int i = 0; i < frames; ++i) {
    const double seconds = secondsOf([&] {
      scene->update(1.0 / 60);
      ::engine::director().step(1.0 / 60);
    });
    longest = std::max(longest, seconds);
    sum += seconds;
  }
  report("hub.frame", sum / frames * 1000, "ms");
  report("hub.slowest_frame", longest * 1000, "ms");
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().draw(renderer);
  report("hub.draw", secondsOf([&] { ::engine::director().draw(renderer); }) * 1000, "ms");
  ::engine::director().reset();
}

}  // namespace bench
