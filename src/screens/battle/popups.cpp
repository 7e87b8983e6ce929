#include "screens/battle/popups.h"

#include "view/numbers.h"

namespace qv::ui {

PopupSpacing::Turn PopupSpacing::take(const battle::Unit& over, std::int64_t now) {
  constexpr std::int64_t gap = 2;
  Turn turn{now, 0};
  auto found = latest.find(&over);
  if (found != latest.end() && now <= found->second) {
    turn.slot = found->second + gap;
    turn.delay = turn.slot - now;
  }
  latest[&over] = turn.slot;
  return turn;
}

void PopupSpacing::ended(const battle::Unit& over, std::int64_t slot) {
  auto found = latest.find(&over);
  if (found != latest.end() && found->second == slot) latest.erase(found);
}

namespace {

// How the popups of one style move: where they start above the ground, how large, and their way.
struct Motion {
  double height;
  double scale;
  ActionPtr action;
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
    return {unitHeight + 100, 0.5, sequence({burst(50), delay(life * 0.4), fadeOut(life * 0.4)})};
  }
  return {75, popup.critical ? 0.6 : 0.375,
          sequence({burst(popup.critical ? 70 : 45),
                    spawn({easeIn(moveBy(life * 0.8, {0, 60}), 3), fadeOut(life * 0.8)})})};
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
  node->setPosition(toViewPosition(place, motion.height));
  node->run(engine::sequence({motion.action, engine::call(std::move(after)), engine::removeSelf()}));
  return node;
}

}  // namespace qv::ui
