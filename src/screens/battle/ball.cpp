/*
 * Shows an energy ball from its drop to its collection. The constructor starts a timed sequence of
 * flying in, staying and fading, which runs by itself unless the ball is collected. A tap only
 * reserves a slot and gives the engine an order; `onTapped2` then breaks off the sequence and
 * sends the ball to the collector. `status` follows these phases, and `tapped` keeps a second
 * order from going out.
 */
#include "screens/battle/ball.h"

#include <algorithm>
#include <cmath>

#include "battle/engine.h"
#include "engine/menu.h"
#include "screens/battle/battlescene.h"

namespace qv::ui {

namespace {

constexpr double flightSpeed = 500;  // points a second
// Where the collector's three slots are, above the portraits.
constexpr Point slotPlaces[] = {{340, 150}, {400, 150}, {460, 150}};

void showEffect(BattleScene& scene, const std::string& effect, Point where) {
  auto player = createFcaNode(effect);
  player->setPosition(where);
  scene.addEffect(player, battle::layerInterface);
}

}  // namespace

Ball::Ball(battle::Unit& deliverer, const Drop& drop, BattleScene& scene)
    : node(make<Node>()), deliverer(deliverer), scene(scene), ballType(drop.kind), index(drop.index) {
  orb = createFcaActor("eff_UI_Kael_dropball");
  node->addChild(orb, 1);
  auto touchArea = make<Node>();
  touchArea->setContentSize({60, 60});
  auto button = make<engine::MenuItem>(touchArea);
  button->setHandler([this] { onTapped(); });
  node->addChild(make<engine::Menu>(std::vector{button}), 2);

  using namespace engine;
  node->setPosition(toViewPosition(drop.from, drop.height));
  play("_drop", false);
  const battle::Point target = deliverer.engine.slotPositions[drop.place];
  // Measured from the drop position, so that has to be set first.
  const double flight = aimAt({target.x, target.y}, 0.25);
  const auto enter = [this](Status next, const char* action) {
    return call(lifetime.guard([this, next, action] {
      status = next;
      play(action, true);
    }));
  };
  // The 1.8 seconds come off the lifetime before fading starts: with a lifetime of 6 the ball
  // stays for 4.2. A lifetime below 1.8 gives no stay at all instead of a negative delay.
  node->run(
      sequence({moveTo(flight, {target.x, target.y}), call(lifetime.guard([this] { play("_birth", false); })),
                delay(0.4), enter(Status::Staying, "_stay"), delay(std::max(0.0, drop.lifetime - 1.8)),
                enter(Status::Fading, "_fade")}));
}

// Action names are the kind plus a suffix, as in "ice_stay".
void Ball::play(const char* action, bool loop) {
  orb->setAction(ballType + action);
  orb->setLoop(loop);
}

// Starts from where the node is now, so it must be called before the move begins. At 500 points a
// second, 100 points take 0.2 seconds; 300 would take 0.6 and are cut to `longest`, which makes
// long flights faster.
double Ball::aimAt(Point target, double longest) {
  const Point way = target - node->position();
  node->setRotation(-std::atan2(way.y, way.x) * degrees);
  return std::min(std::hypot(way.x, way.y) / flightSpeed, longest);
}

void Ball::update(double dt) {
  if (!terminated) orb->update(dt);
}

void Ball::onTapped() {
  battle::BattleEngine& engine = deliverer.engine;
  if (tapped || !engine.running || engine.mode == battle::BattleMode::Replay || scene.modeInfo().watched)
    return;
  battle::EnergyBallManager::Slot* slot = engine.getAvailableBallSlot(deliverer);
  // With no free slot the ball shakes and `tapped` stays false, so the player can try again.
  if (!slot) {
    play("_vibrate", false);
    showEffect(scene, "eff_UI_Kael_notpick", slotPlaces[1]);
    return;
  }
  tapped = true;
  // Marked at once, before the battle carries out the order, so that the slot counts as taken in
  // the meantime.
  slot->occupied = true;
  engine.manualTapBall(deliverer, index, slot->myslotidx, false);
}

void Ball::onTapped2(int slot) {
  showEffect(scene, "eff_UI_Kael_pickball_" + ballType, node->position());
  // Slots count from 1 and the array from 0; a number out of range lands on the nearest slot.
  const Point target = slotPlaces[std::clamp(slot, 1, 3) - 1];
  status = Status::Flying;
  play("_fly", true);
  // Otherwise the old sequence would later set the status back to staying or fading and move the
  // ball off its course.
  node->stopAllActions();
  const double flight = aimAt(target, 0.4);
  node->run(engine::sequence({engine::moveTo(flight, target), engine::call(lifetime.guard([this] {
                                terminated = true;
                                status = Status::Collected;
                                node->setVisible(false);
                              }))}));
}

}  // namespace qv::ui
