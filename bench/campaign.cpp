#include <algorithm>
#include <string>

#include "bench.h"
#include "core/identity.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "engine/shader.h"
#include "net/request.h"
#include "net/stages.h"
#include "ui/campaign/stagedetail.h"
#include "ui/campaign/stageselect.h"
#include "ui/prepare/battleprepare.h"
#include "ui/result/stagedone.h"
#include "ui/result/stagefailed.h"

namespace bench {

namespace {

// How long a screen takes to come, the frames while it moves, and how long it takes to draw.
template <typename Screen, typename Info>
void measure(std::string_view name, const Info& info) {
  std::shared_ptr<Screen> scene;
  report(std::string(name).append(".create"), secondsOf([&] {
                                                scene = std::make_shared<Screen>(info);
                                                qv::pushScene(scene);
                                                ::engine::director().step(0);
                                              }) * 1000,
         "ms");
  constexpr int frames = 300;
  double longest = 0, sum = 0;
  for (int i = 0; i < frames; ++i) {
    const double seconds = secondsOf([&] {
      scene->update(1.0 / 60);
      ::engine::director().step(1.0 / 60);
    });
    longest = std::max(longest, seconds);
    sum += seconds;
  }
  report(std::string(name).append(".frame"), sum / frames * 1000, "ms");
  report(std::string(name).append(".slowest_frame"), longest * 1000, "ms");
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().draw(renderer);
  report(std::string(name).append(".draw"), secondsOf([&] { ::engine::director().draw(renderer); }) * 1000,
         "ms");
  ::engine::director().reset();
}

}  // namespace

// The way into a fight and out of it, for a player with every hero and a half-won campaign.
void campaign() {
  qv::identity().game_server_id = std::string("1");
  qv::Message user = qv::downmsg("user");
  user["_level"] = 60;
  user["_vitality"]["_current"] = 60;
  qv::player.setup(user);
  qv::player.initialized = true;
  for (int hero = 1; hero <= 54; ++hero) qv::player.addHero(hero);
  for (int stage = 1; stage <= 120; ++stage) qv::setStageStars(qv::player, stage, 3);
  ::engine::KorvaxLoadShader("Blur");
  measure<qv::ui::StageSelect>("campaign.map", qv::ui::StageSelectInfo{});
  measure<qv::ui::StageDetail>("campaign.detail", qv::ui::StageDetailInfo{.stage = 120});
  measure<qv::ui::BattlePrepare>("campaign.prepare", qv::ui::PrepareInfo{.stage_id = 120});

  qv::ui::stageaccount::Result result{
      .stage_id = 120, .victory = true, .heroes = {1, 2, 3, 4, 12}, .stars = 3};
  for (int item = 101; item < 109; ++item) result.loots.push_back({"equip", item});
  measure<qv::ui::StageDone>("campaign.victory", qv::ui::stageaccount::account(qv::player, result, {}));
  result.victory = false;
  measure<qv::ui::StageFailed>("campaign.defeat", qv::ui::stageaccount::account(qv::player, result, {}));
}

}  // namespace bench
