/*
 * Builds a panel about a group of trials from the bottom up: a row of rewards, then the heading,
 * the advice, the schedule and the title. The member height is the place for the next node and at
 * the end the height of the whole panel, so the panel gets its size only after the last call of
 * stack. Pressing a reward shows a card about it until the press is cancelled.
 */
#include "screens/trials/detailwindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double width = 370, margin = 8, gap = 8;
constexpr double iconLength = 40, iconStep = 45;
constexpr double textSize = 18, stripHeight = 28;

}  // namespace

// The height starts at 40 + 2 * 8 = 56, the row of rewards with a gap below and above, so the
// first stacked node clears the icons.
DetailWindow::DetailWindow(int group, const std::string& descres)
    : PopWindow("detailWindow", {.shade = noShade}),
      panel(createScale9Sprite(art + "main_vit_tips.png")),
      height(iconLength + 2 * gap) {
  const ExerciseInfo info = getExerciseInfo(group);
  // This is the middle of an icon, not its edge: the first lies at 28, the second at 73.
  double x = margin + iconLength / 2;
  for (int item : info.reward) {
    addReward(item, x);
    x += iconStep;
  }
  stack(createLabelTTF(T(LSTR("EXERCISE.AWARDS_")), textSize), margin);
  // A group without advice gets no strip, and no gap is left for it.
  if (!info.advise.empty()) {
    auto strip = createScale9Sprite(art + "act/act_comment_bg.png");
    strip->setContentSize({width, stripHeight});
    auto advise = addText(strip, T(LSTR(info.advise)), {margin, stripHeight / 2}, {.size = textSize, .z = 1});
    shrinkNodeToWidth(advise, width - 2 * margin);
    stack(strip, 0);
  }
  auto schedule = createLabelTTF(T(LSTR(info.des)), textSize);
  // The width has to be set before stack reads the height, which depends on how the lines wrap.
  schedule->setDimensions({width - 2 * margin, 0});
  schedule->setAlignment(HorizontalAlignment::Left);
  stack(schedule, margin);
  auto title = createSprite(descres);
  // Stack anchors nodes at their lower left corner, so the title is centred by its x: one 100 wide
  // starts at 135.
  stack(title, (width - title->contentSize().width) / 2);
  panel->setContentSize({width, height});
  panel->setPosition(400, 240);
  container->addChild(panel);
  leaveBeside(panel);
}

// Raises the height by that of the node and a gap: a strip 28 high put at 56 leaves 92 for the
// next. The node must have its final size by now.
void DetailWindow::stack(const NodePtr& node, double x) {
  node->setAnchor({0, 0});
  node->setPosition(x, height);
  panel->addChild(node, 1);
  height += node->contentSize().height + gap;
}

void DetailWindow::addReward(int item, double x) {
  auto icon = readequip::createIcon(item, iconLength);
  icon->setPosition(x, gap + iconLength / 2);
  const std::string key = "reward_" + std::to_string(item);
  icon->setName(key);
  panel->addChild(icon, 1);
  const double scale = icon->scale();
  // The handlers do not keep the icon alive, and a cancelled press may come after it has gone. The
  // scale at rest is kept beside it, so that press and cancel set fixed values.
  std::weak_ptr<Node> weak = icon;
  btRegisterClick({.key = key},
                  {.checkClickHandler = [weak](Point point) { return containsPoint(weak.lock(), point); },
                   .pressHandler =
                       [this, weak, item, scale](Point) {
                         removeCard();
                         const NodePtr icon = weak.lock();
                         card = readequip::getDetailCard(item);
                         readequip::showCardAbove(card, icon, container, 10);
                         icon->setScale(scale * 0.95);
                       },
                   .cancelPressHandler =
                       [this, weak, scale](Point) {
                         removeCard();
                         if (const NodePtr icon = weak.lock()) icon->setScale(scale);
                       }});
}

// Press and cancel both call this, so there is at most one card; without one it does nothing.
void DetailWindow::removeCard() {
  if (card) card->removeFromParent();
  card = nullptr;
}

void openDetailWindow(int group, const std::string& descres) {
  openWindow<DetailWindow>(group, descres);
}

}  // namespace qv::ui
