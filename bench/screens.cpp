#include "screens.h"

#include "core/identity.h"
#include "engine/pixelrenderer.h"
#include "engine/shader.h"
#include "player/stages.h"

namespace bench {

void setUpAdvancedPlayer() {
  qv::identity().game_server_id = std::string("1");
  qv::Message user = qv::downmsg("user");
  user["_level"] = 60;
  user["_vitality"]["_current"] = 60;
  qv::player.setup(user);
  qv::player.initialized = true;
  for (int hero = 1; hero <= 54; ++hero) qv::player.addHero(hero);
  for (int stage = 1; stage <= 120; ++stage) qv::setStageStars(qv::player, stage, 3);
  ::engine::KorvaxLoadShader("Blur");
}

void measureDrawing(const std::string& name) {
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().draw(renderer);
  report(name + ".draw", secondsOf([&] { ::engine::director().draw(renderer); }) * 1000, "ms");
}

}  // namespace bench
