/*
 * Shows the remaining seconds of a battle as minutes and seconds on a panel at the screen's edge.
 * The constructor builds the panel once, with a mask that pulses forever but stays hidden. After
 * that `update` takes the time left and redraws only when the whole second changes.
 */
#include "screens/battle/clock.h"

#include <algorithm>
#include <cmath>

#include "core/text.h"
#include "view/numbers.h"

namespace qv::ui {

BattleClock::BattleClock(const NodePtr& uiLayer, const EdgePlace& place) {
  constexpr Size size{106, 44};
  background = createScale9Sprite(art + "battle_number_bg.png");
  background->setContentSize(size);
  background->setAnchor(0, 0.5);
  keepAtEdges(background, place);
  uiLayer->addChild(background);

  mask = createScale9Sprite(art + "timermask.png");
  mask->setContentSize(size);
  mask->setPosition(size.width / 2, size.height / 2);
  mask->setVisible(false);
  mask->run(engine::repeatForever(engine::sequence({engine::fadeTo(0.8, 128), engine::fadeTo(0.2, 255)})));
  background->addChild(mask);

  text = make<Sprite>();
  text->setAnchor(0, 0.5);
  text->setPosition(12, 22);
  text->setCascadeColor(true);
  background->addChild(text);

  auto hourglass = createSprite(art + "hourglass.png");
  hourglass->setPosition(size.width - 27, size.height / 2);
  background->addChild(hourglass);
}

std::string BattleClock::textOf(int seconds) {
  return fillPatterns("%02i:%02i", {seconds / 60, seconds % 60});
}

void BattleClock::update(double timeLeft, bool running) {
  // Rounding up keeps 00:01 on show until the time is really over: 0.3 gives 1, and 0 or less
  // gives 0. As `value` starts at -1, the first call draws in any case.
  const int seconds = std::max(0, static_cast<int>(std::ceil(timeLeft)));
  if (seconds != value) {
    value = seconds;
    createNumbers(text, textOf(seconds), -3);
    if (seconds < warningBelow) {
      mask->setVisible(true);
      text->stopAllActions();
      // Each new second below the limit starts again at the stronger red and pales within one
      // second.
      text->setColor({255, 144, 144});
      text->run(engine::tintTo(1, {255, 210, 210}));
    }
  }
  if (running) return;
  mask->setVisible(false);
  text->stopAllActions();
  text->setColor({});
}

}  // namespace qv::ui
