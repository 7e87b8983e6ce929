#include "screens/result/resultloots.h"

#include <algorithm>
#include <string>

#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {

constexpr Rect window{160, 60, 460, 80};
constexpr Point lootFirstPlace{200, 100};
constexpr double lootGap = 70;
constexpr double lootsInWindow = 6;
constexpr double iconLength = 62;
constexpr double popGap = 0.2;

}  // namespace

ResultLoots::ResultLoots(const std::vector<stageaccount::LootCount>& loots,
                         const std::shared_ptr<Layer>& layer, Reports reports)
    : layer(layer), reports(std::move(reports)) {
  DragListInfo info{.cliprect = window};
  info.leftShade = "UI/alpha/HVGA/stagedone_left_shade.png";
  info.rightShade = "UI/alpha/HVGA/stagedone_right_shade.png";
  info.hooks.doPressIn = [this](Point point) { return doPress(point); };
  const auto close = [this](Point, int) { closeCard(); };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = info.hooks.doClickIn = close;
  list = DragList::create(info, layer, 10);
  // Few stand in the middle.
  const double room = std::max(0.0, lootsInWindow - double(loots.size())) * lootGap / 2;
  for (const stageaccount::LootCount& loot : loots) {
    auto icon = readequip::createStagedoneLootIcon(loot.id, iconLength, loot.amount);
    icon->setName("loot" + std::to_string(rows.size() + 1));
    icon->setVisible(false);
    icon->setPosition(lootFirstPlace + Point{room + lootGap * double(rows.size()), 0});
    list->addItem(icon);
    rows.push_back({loot.id, icon});
  }
}

void ResultLoots::play() {
  using namespace engine;
  if (rows.empty()) reports.allShown();
  for (size_t i = 0; i < rows.size(); ++i) {
    const NodePtr& icon = rows[i].icon;
    const double x = icon->scaleX(), y = icon->scaleY();
    icon->setScale(0);
    icon->setVisible(true);
    icon->run(sequence({delay(popGap * double(i)), call(lifetime.guard([this, i] {
                          makeRoom(int(i) + 1);
                          reports.iconShown();
                          if (i + 1 == rows.size()) reports.allShown();
                        })),
                        easeElasticOut(scaleTo(0.2, x, y))}));
  }
}

// The list follows its newest icon.
void ResultLoots::makeRoom(int count) {
  list->initListWidth(lootGap * count + 20);
  const double edge = lootFirstPlace.x + lootGap * (count - 1) + 40;
  const double beyond = edge - (window.x + window.width);
  if (beyond <= 0) return;
  const auto slide = engine::easeBackOut(engine::moveBy(0.2, {-beyond, 0}));
  list->listLayer->run(engine::sequence(
      {slide, engine::call(lifetime.guard([this] { list->setListPos(list->getListPos()); }))}));
}

int ResultLoots::doPress(Point point) {
  for (size_t i = 0; i < rows.size(); ++i) {
    if (!containsPoint(rows[i].icon, point)) continue;
    closeCard();
    reports.pressed();
    card = readequip::createRewardCard(rows[i].id);
    readequip::showCardAbove(card, rows[i].icon, layer, 50);
    return int(i) + 1;
  }
  return 0;
}

void ResultLoots::closeCard() {
  if (card) card->removeFromParent();
  card = nullptr;
}

}  // namespace qv::ui
