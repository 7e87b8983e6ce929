/*
 * Keeps the stack of scenes and drives the frame. Pushing, popping and replacing touch only the
 * stack and the list of dropped scenes; the end of a step compares the top with the running scene,
 * lets the old one leave and the new one enter. Drawing then visits the running scene under the
 * transform of the shake. The window's size yields the transform between points and pixels, and
 * nodes that follow the window are placed anew after it.
 */
#include "engine/director.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/renderer.h"
#include "host/log.h"

namespace engine {

namespace {

constexpr double longestStep = 0.125;
// Shorter side by longer side: between these the screen fills the window and is cropped.
constexpr double wideScreen = 0.561875;
constexpr double squareScreen = 0.67;

}  // namespace

void Director::push(const std::shared_ptr<Scene>& scene) {
  if (scene) stack.push_back(scene);
}

void Director::pop() {
  if (stack.size() <= 1) {
    host::KorvaxLog("engine: the last scene stays");
    return;
  }
  // Kept for switchScene, which still has to clean it up, even if it was pushed in this same frame
  // and never shown.
  dropped.push_back(std::move(stack.back()));
  stack.pop_back();
}

void Director::replace(const std::shared_ptr<Scene>& scene) {
  if (!scene) return;
  if (!stack.empty()) {
    dropped.push_back(std::move(stack.back()));
    stack.pop_back();
  }
  stack.push_back(scene);
}

void Director::switchScene() {
  std::shared_ptr<Scene> top = stack.empty() ? nullptr : stack.back();
  // Handlers may change the stack again; that counts for the next frame.
  std::vector<std::shared_ptr<Scene>> leaving = std::move(dropped);
  // A moved-from vector has no promised content, so it is emptied explicitly.
  dropped.clear();
  if (top != running) {
    std::shared_ptr<Scene> old = std::move(running);
    // Set before the old scene leaves, so that its onExit already finds the new one as the running
    // scene.
    running = top;
    if (old) old->onExit();
  }
  for (const auto& scene : leaving) {
    // A scene that was dropped and pushed again within the frame is still on the stack and must
    // keep what it has.
    if (std::find(stack.begin(), stack.end(), scene) == stack.end()) scene->cleanUpSubtree();
  }
  if (running && !running->isRunning()) running->onEnter();
}

void Director::setFrameSize(Size pixels) {
  if (pixels.width <= 0 || pixels.height <= 0) return;
  frame = pixels;
  const double ratio = pixels.height / pixels.width;
  // 1280 by 720 gives 0.5625 and fills the window; 1024 by 768 gives 0.75 and gets borders.
  const bool fills = ratio >= wideScreen && ratio < squareScreen;
  const double fitWidth = pixels.width / screenSize.width;
  const double fitHeight = pixels.height / screenSize.height;
  const double scale = fills ? std::max(fitWidth, fitHeight) : std::min(fitWidth, fitHeight);
  double left = (pixels.width - screenSize.width * scale) / 2;
  double top = (pixels.height - screenSize.height * scale) / 2;
  // Turns y over: y = 0 lands at pixels.height - top, and the screen's full height lands at top.
  pixelTransform = {scale, 0, 0, -scale, left, pixels.height - top};
  // Where the screen is cropped, left or top is negative: -30 pixels at scale 2 hide 15 points.
  // Borders give 0.
  origin = {std::max(0.0, -left / scale), std::max(0.0, -top / scale)};
  for (const Follower& follower : followers) {
    if (const NodePtr node = follower.node.lock()) follower.place(*node);
  }
}

void Director::followWindow(const NodePtr& node, std::function<void(Node&)> place) {
  place(*node);
  // Entries of nodes that are gone are removed here; setFrameSize merely skips them.
  std::erase_if(followers, [](const Follower& follower) { return follower.node.expired(); });
  followers.push_back({node, std::move(place)});
}

void Director::step(double dt) {
  dt = std::clamp(dt, 0.0, longestStep);
  touchDispatcher.step(dt);
  timers.update(dt);
  actionRunner.step(dt);
  shake.step(dt);
  switchScene();
}

void Director::draw(Renderer& renderer) {
  renderer.begin({0, 0, 0});
  if (running) {
    DrawState state;
    state.transform = shake.transform();
    running->visit(renderer, state);
  }
  renderer.end();
}

void Director::reset() {
  // Whoever leaves now finds that no scene follows.
  const std::vector<std::shared_ptr<Scene>> scenes = std::exchange(stack, {});
  if (running) std::exchange(running, nullptr)->onExit();
  for (const auto& scene : scenes) scene->cleanUpSubtree();
  dropped.clear();
  timers.clear();
  touchDispatcher.forget();
  stopShake();
}

void Director::Shake::step(double dt) {
  passed += dt;
  // At rest all fields are 0, so this holds as well and passed never adds up.
  if (passed >= seconds * count) *this = {};
}

Transform Director::Shake::transform() const {
  if (count == 0) return {};
  const double share = passed / (seconds * count);
  // One full sine per swing, fading evenly: size 10, 0.2 s and 5 swings give 10 * 0.95 * 1 = 9.5
  // after 0.05 s.
  const double shift = size * (1 - share) * std::sin(2 * std::numbers::pi * passed / seconds);
  // Grows by what it has moved, so that no edge comes into sight.
  const double growth = 2 * std::abs(shift) / screenSize.height;
  // Growing about the middle puts the upper and lower edges abs(shift) further out, just as far as
  // the shift can pull one of them in.
  return {
      1 + growth, 0, 0, 1 + growth, -growth * screenSize.width / 2, shift - growth * screenSize.height / 2};
}

Director& director() {
  // Never destroyed: nodes that are held until the program ends still take their leave of it.
  static Director& instance = *new Director;
  return instance;
}

}  // namespace engine
