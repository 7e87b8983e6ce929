/*
 * Polls the state of a wait once a frame and puts a layer with a flower over the top scene when
 * the wait has outlasted the patience. The scene owns that layer; only weak pointers are kept
 * here, so it may vanish with its scene at any time.
 */
#include "screens/login/waitingoverlay.h"

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "view/placement.h"

namespace qv::ui {

namespace {
constexpr int overlayTouchPriority = -240;
constexpr double overlayZ = 600;
constexpr double turnTime = 0.1;
constexpr double turnDegrees = 30;
}  // namespace

WaitingOverlay::~WaitingOverlay() {
  hide();
}

void WaitingOverlay::update(double dt) {
  const Waiting wait = source();
  // A new wait begins at 0 again.
  if (!wait.running || wait.elapsed < lastElapsed) {
    hide();
    shown = false;
  }
  lastElapsed = wait.running ? wait.elapsed : 0;
  if (!wait.running || !wait.visible) return;
  if (!shown && wait.elapsed > patience && engine::director().topScene()) show();
  flowerTime += dt;
  if (flowerTime <= turnTime) return;
  // Only one step is taken off, so the rest counts towards the next turn: at 0.016 a frame the
  // seventh reaches 0.112, turns the flower by 30 degrees and leaves 0.012.
  flowerTime -= turnTime;
  if (auto turning = flower.lock()) turning->setRotation(turning->rotation() + turnDegrees);
}

void WaitingOverlay::show() {
  shown = true;
  const auto root = make<Layer>();
  root->setName("waiting");
  // Answering true for each touch claims it, which keeps the screen below from reacting.
  root->setTouchHandler([](const engine::Touch&) { return true; }, overlayTouchPriority, true);
  auto board = createScale9Sprite("UI/alpha/HVGA/main_vit_tips.png", Rect{15, 20, 45, 15});
  board->setContentSize({180, 60});
  board->setPosition(393, 238);
  root->addChild(board, 9);
  auto picture = createSprite("installer/load_flower.png");
  scaleNodeByHeight(picture, 36);
  picture->setPosition(328, 240);
  root->addChild(picture, 10);
  auto text = createttf(T(LSTR("NETWORK.CONNECTING")), 20);
  text->setPosition(408, 240);
  root->addChild(text, 10);
  engine::director().topScene()->addChild(root, overlayZ);
  layer = root;
  flower = picture;
}

void WaitingOverlay::hide() {
  if (auto old = layer.lock()) old->removeFromParent();
  layer.reset();
}

}  // namespace qv::ui
