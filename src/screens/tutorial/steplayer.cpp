#include "screens/tutorial/steplayer.h"

#include "engine/director.h"
#include "host/protect.h"

namespace qv::tutorial {

namespace {
constexpr int beforeTheScreen = -305;
}

StepLayer::StepLayer(const Step& step, StepTarget target) : step(step), target(target), tap(step, target) {}

StepLayer::~StepLayer() {
  if (timer != 0) engine::director().scheduler().unschedule(timer);
}

void StepLayer::hearTaps(bool swallow) {
  setTouchHandler(
      [this](const engine::Touch& touch) {
        host::protect([&] {
          if (tap.hear(touch)) tapped();
        });
        return true;
      },
      beforeTheScreen, swallow);
}

void StepLayer::onEnter() {
  Layer::onEnter();
  watch();
  timer = engine::director().scheduler().schedule([this](double) { watch(); });
}

void StepLayer::onExit() {
  engine::director().scheduler().unschedule(std::exchange(timer, 0));
  Layer::onExit();
}

void StepLayer::watch() {
  if (target.isGone()) return removeFromParent();
  setVisible(target.isVisible());
  follow();
}

}  // namespace qv::tutorial
