/*
 * Runs the layers of steps that are on the screen and decides which of them is seen. Each layer
 * joins a shared list when it enters and leaves it when it exits. Every frame watch() removes a
 * layer whose target is gone, shows it only if no other layer that could be seen comes before it,
 * and then calls follow().
 */
#include "screens/tutorial/steplayer.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/director.h"
#include "host/protect.h"

namespace qv::tutorial {

namespace {

constexpr int beforeTheScreen = -305;

std::vector<StepLayer*>& onTheScreen() {
  // Outlives every screen: some close only as the program ends.
  static auto& layers = *new std::vector<StepLayer*>;
  return layers;
}

}  // namespace

StepLayer::StepLayer(const Step& step, StepTarget target) : step(step), target(target), tap(step, target) {}

StepLayer::~StepLayer() {
  if (timer != 0) engine::director().scheduler().unschedule(timer);
  std::erase(onTheScreen(), this);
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
  onTheScreen().push_back(this);
  watch();
  timer = engine::director().scheduler().schedule([this](double) { watch(); });
}

void StepLayer::onExit() {
  engine::director().scheduler().unschedule(std::exchange(timer, 0));
  std::erase(onTheScreen(), this);
  Layer::onExit();
}

void StepLayer::watch() {
  // Removal may release the last reference to the layer, so nothing of it is used afterwards.
  if (target.isGone()) return removeFromParent();
  setVisible(couldBeSeen() && std::ranges::none_of(onTheScreen(), [this](const StepLayer* other) {
               return other->isBefore(*this) && other->couldBeSeen();
             }));
  follow();
}

bool StepLayer::couldBeSeen() const {
  return target.isVisible() && !engine::director().touches().isCovered(*this);
}

// What is only told goes with the next tap.
bool StepLayer::isBefore(const StepLayer& other) const {
  // False sorts before true: a layer without a target precedes any with one, whatever the ids. No
  // layer precedes itself, so watch() need not leave itself out.
  return std::pair(target.isAnything(), step.id) < std::pair(other.target.isAnything(), other.step.id);
}

}  // namespace qv::tutorial
