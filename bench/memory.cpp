#include <algorithm>

#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "game/game.h"
#include "host/application.h"
#include "host/device.h"
#include "host/log.h"
#include "screens.h"
#include "screens/battle/practicebattle.h"
#include "screens/campaign/stagedetail.h"
#include "screens/campaign/stagefight.h"
#include "screens/campaign/stageselect.h"
#include "screens/hub/mainscene.h"

namespace bench {

namespace {

constexpr double tick = 0.125;  // the longest step that the game takes

// A player who goes from screen to screen, each drawn once in a while. The game's own frame step runs, so
// what nobody looks at any more is released as it is in play.
class Stroll {
 public:
  Stroll() : renderer(1280, 768) {
    host::setLogSink([](std::string_view) {});
    host::device().clock = [this] { return now; };
    ::engine::director().setFrameSize({1280, 768});
    qv::chooseLoadFiles();
    const auto first = [] { return std::make_shared<qv::ui::BaseScene>("serverlogin"); };
    qv::start({first, first});
    setUpAdvancedPlayer();
  }
  ~Stroll() {
    ::engine::director().reset();
    host::device().clock = {};
  }

  void stay(double seconds) {
    for (double passed = 0; passed < seconds; passed += tick) {
      now += tick;
      ::engine::director().step(tick);
      if (++frames % 16 == 0) ::engine::director().draw(renderer);
      most = std::max(most, host::memoryUse());
    }
  }

  // Through the hub and the map into a fight, and back.
  void fight(int stage) {
    qv::replaceAllScenes(qv::ui::createMainScene());
    stay(10);
    qv::pushScene(std::make_shared<qv::ui::StageSelect>(qv::ui::StageSelectInfo{}));
    stay(5);
    qv::pushScene(std::make_shared<qv::ui::StageDetail>(qv::ui::StageDetailInfo{.stage = stage}));
    stay(5);
    qv::ui::prepareFor<qv::ui::StageFight>(stage);
    stay(5);
    qv::ui::startPracticeBattle(stage);
    stay(5);
    expectReached(qv::getCurrentScene()->identity == "battle", "the battle");
    stay(35);
  }

  double now = 1700000000;
  long frames = 0;
  long most = 0;  // kilobytes

 private:
  ::engine::PixelRenderer renderer;
};

}  // namespace

// How much memory the client holds at most while somebody plays.
void memory() {
  constexpr int fights = 12;
  Stroll stroll;
  for (int fight = 0; fight < fights; ++fight) stroll.fight(1 + fight * 11 % 120);
  report("memory.most", stroll.most / 1024.0, "MB");
}

}  // namespace bench
