/*
 * Shows the loot as a centred row of icons on the screen's main layer. The constructor places them
 * hidden and registers a press on each; play() makes them pop up in turn and reports each one, and
 * popTime() tells beforehand how long that takes. At most one card is open at a time, kept in
 * card.
 */
#include "screens/result/resultloots.h"

#include <algorithm>
#include <string>

#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {

constexpr Point lootMiddle{375, 100};
constexpr double lootGap = 70, lootRoom = 8 * lootGap;  // up to the buttons
constexpr double between = 8;
constexpr double popGap = 0.2, popEnd = 0.2;

}  // namespace

ResultLoots::ResultLoots(const std::vector<stageaccount::LootCount>& loots, BaseScene& screen,
                         Reports reports)
    : screen(screen), reports(std::move(reports)) {
  // Up to eight icons stand 70 apart; ten share the 560 as 56 each and are drawn 48 wide. The
  // lower bound of 1 keeps an empty list from dividing by zero.
  const double count = double(loots.size()), gap = std::min(lootGap, lootRoom / std::max(count, 1.0));
  double x = lootMiddle.x - gap * (count - 1) / 2;
  for (const stageaccount::LootCount& loot : loots) {
    auto icon = readequip::createStagedoneLootIcon(loot.id, gap - between, loot.amount);
    icon->setName("loot" + std::to_string(icons.size() + 1));
    icon->setVisible(false);
    icon->setPosition(x, lootMiddle.y);
    screen.mainLayer->addChild(icon, 10);
    tellWhilePressed(icon->name(), loot.id, icon);
    icons.push_back(icon);
    x += gap;
  }
}

double ResultLoots::popTime() const {
  // Four icons take 0.2 * 3 + 0.2 = 0.8 seconds. The empty case comes first because size() - 1
  // would wrap around.
  return icons.empty() ? 0 : popGap * double(icons.size() - 1) + popEnd;
}

void ResultLoots::play() {
  using namespace engine;
  // Without loot no icon would ever report the end, and whoever waits for it would wait for good.
  if (icons.empty()) reports.allShown();
  for (size_t i = 0; i < icons.size(); ++i) {
    const NodePtr& icon = icons[i];
    // The icon already has a scale of its own, so it is noted before the zero and grown back to,
    // rather than to 1.
    const double x = icon->scaleX(), y = icon->scaleY();
    icon->setScale(0);
    icon->setVisible(true);
    icon->run(sequence({delay(popGap * double(i)), call(lifetime.guard([this, i] {
                          reports.iconShown();
                          if (i + 1 == icons.size()) reports.allShown();
                        })),
                        easeElasticOut(scaleTo(popEnd, x, y))}));
  }
}

void ResultLoots::tellWhilePressed(const std::string& name, int id, const NodePtr& icon) {
  Click press;
  // The handler keeps only a weak hold on the icon. One that is gone or not yet shown takes no
  // press.
  press.checkClickHandler = [icon = std::weak_ptr(icon)](Point point) {
    const NodePtr shown = icon.lock();
    return shown && shown->visible() && containsPoint(shown, point);
  };
  press.pressHandler = [this, id, icon = std::weak_ptr(icon)](Point) {
    closeCard();
    reports.pressed();
    card = readequip::createRewardCard(id);
    readequip::showCardAbove(card, icon.lock(), screen.mainLayer, 50);
  };
  press.cancelPressHandler = [this](Point) { closeCard(); };
  screen.btRegisterClick({.key = name}, std::move(press));
}

void ResultLoots::closeCard() {
  if (card) card->removeFromParent();
  card = nullptr;
}

}  // namespace qv::ui
