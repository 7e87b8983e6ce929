#include "screens/battle/popups.h"

#include <algorithm>

#include "view/numbers.h"

namespace qv::ui {

PopupSpacing::Turn PopupSpacing::take(const battle::Unit& over, std::int64_t now) {
  constexpr std::int64_t gap = 2;
  Turn turn{now, 0};
  auto found = latest.find(&over);
  if (found != latest.end()) {
    turn.left = !found->second.left;
    if (now <= found->second.slot) {
      turn.slot = found->second.slot + gap;
      turn.delay = turn.slot - now;
    }
  }
  latest[&over] = turn;
  return turn;
}

void PopupSpacing::ended(const battle::Unit& over, std::int64_t slot) {
  auto found = latest.find(&over);
  if (found != latest.end() && found->second.slot == slot) latest.erase(found);
}

namespace {

// How the popups of one style move: where they start above the ground, how large, and their way.
struct Motion {
  double height;
  double scale;
  ActionPtr action;
  double rise = 0;  // to where they can be read
};

constexpr double life = 0.8;

Motion motionOf(const Popup& popup, double unitHeight) {
  using namespace engine;
  const auto burst = [](double rise) {
    return spawn({easeExponentialOut(moveBy(life * 0.2, {0, rise})), scaleBy(life * 0.2, 2)});
  };
  if (popup.style == "heal") {
    return {100, 0.75, spawn({moveBy(life, {0, 100}), fadeOut(life)})};
  }
  if (popup.style == "gold") {
    return {30, 0.75,
            sequence({fadeTo(0, 0), delay(0.3), spawn({easeOut(moveBy(0.625, {0, 80}), 4), fadeIn(0.625)}),
                      delay(0.15), fadeOut(0.1)})};
  }
  if (popup.style == "text") {
    return {unitHeight + 100, 0.5, sequence({burst(50), delay(life * 0.4), fadeOut(life * 0.4)}), 50};
  }
  const double rise = popup.critical ? 70 : 45;
  return {75, popup.critical ? 0.6 : 0.375,
          sequence({burst(rise), spawn({easeIn(moveBy(life * 0.8, {0, 60}), 3), fadeOut(life * 0.8)})}),
          rise};
}

// Numbers rise beside the health bar. Nothing is read under the line of clock and markers, or beyond an edge.
Point startOf(const Popup& popup, Point above, double rise, double width) {
  constexpr double besideBar = 40;
  constexpr double screenWidth = 800, highest = 400;
  if (popup.style == "damage" || popup.style == "heal") above.x += popup.left ? -besideBar : besideBar;
  const double half = width / 2;
  return {std::clamp(above.x, half, screenWidth - half), std::min(above.y, highest - rise)};
}

}  // namespace

NodePtr createPopup(const Popup& popup, battle::Point place, double height, std::function<void()> after) {
  std::shared_ptr<Sprite> node;
  if (popup.style == "text") {
    node = createSprite(battleArt + "battletext/battletext_" + std::string(popup.text) + "_" +
                        std::string(popup.colour) + ".png");
  } else {
    node = make<Sprite>();
    const Size row = createNumbers(node, std::string(popup.text), -2, false, std::string(popup.colour));
    node->setContentSize({row.width, 20});
    node->setCascadeOpacity(true);
  }
  const Motion motion = motionOf(popup, height);
  if (popup.style == "gold") node->setOpacity(0);
  node->setScale(motion.scale);
  node->setPosition(
      startOf(popup, toViewPosition(place, motion.height), motion.rise, node->contentSize().width));
  node->run(engine::sequence({motion.action, engine::call(std::move(after)), engine::removeSelf()}));
  return node;
}

}  // namespace qv::ui
