/*
 * Turns the reply to several sweeps into blocks and plays them one after another in a list that
 * grows downwards. Each block adds its nodes below the last, slides the list to its end and
 * schedules the next playBlock for when its items have popped out. The positions hang on the
 * shared counter down, so the order of the calls is the order on the screen. Past the last block,
 * finish shows the close button and sets the flag that scrolling and closing by a tap outside wait
 * for.
 */
#include "screens/campaign/repeatrewardwindow.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "ui/layout/readnode.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect clip{200, 21, 400, 374};
constexpr double top = 371;
constexpr int rowLength = 5;
constexpr double rowHeight = 90;
constexpr double popTime = 0.2;
constexpr double betweenBlocks = 0.2;

// The node jumps out after so many seconds.
void popUp(const NodePtr& node, double after) {
  // The present scale is the one the node comes to rest at, so callers set it before: the banner
  // at 0.8 starts at 1.2 and shrinks back to 0.8.
  const double scale = node->scale();
  node->setVisible(false);
  node->setScale(scale * 1.5);
  node->run(engine::sequence(
      {engine::delay(after), engine::show(), engine::easeBackOut(engine::scaleTo(popTime, scale))}));
}

}  // namespace

std::vector<SweepBlock> readSweepReply(const Message& reply) {
  const auto itemsOf = [](const Field& words) {
    std::vector<ItemAmount> items;
    for (std::int64_t word : words.integers()) items.push_back(analyzeItem(word));
    return items;
  };
  std::vector<SweepBlock> blocks;
  for (const Message& fight : reply["_loot"].records()) {
    blocks.push_back(
        {.exp = fight["_exp"].int32(), .money = fight["_money"].int32(), .loots = itemsOf(fight["_items"])});
  }
  // Added even without items, so the list of blocks is never empty and its last entry is the
  // bonus. Three fights give four blocks, with the bonus at index 3.
  blocks.push_back({.loots = itemsOf(reply["_items"])});
  return blocks;
}

RepeatRewardWindow::RepeatRewardWindow(std::vector<SweepBlock> blocks)
    : PopWindow("repeatRewardWindow"), lootList(std::move(blocks)) {
  NodeReader(container, &ui).addNode(nodeList("campaign", "sweepresult"));
  leaveBy({"close", -1});
  btRegisterOutClick({.key = "outside", .priority = -1},
                     {.area = ui["panel"],
                      .clickHandler = [this] { destroy(); },
                      .extraCheckHandler = [this](Point) { return finished; }});
  // While finished is false the touch is not passed to the list, so a drag cannot fight with the
  // slide from block to block.
  btRegisterHandler({.key = "list"}, [this](const Touch& touch, bool) {
    if (finished && list) list->doListLayerTouch(touch);
    return finished;
  });
}

void RepeatRewardWindow::open() {
  show([this] {
    list = DragList::create({.cliprect = clip,
                             .message = false,
                             .hooks = {.doPressIn =
                                           [this](Point point) {
                                             const int item = itemAt(point);
                                             pressItem(item);
                                             return item;
                                           },
                                       .cancelPressIn = [this](Point, int) { releaseItem(); },
                                       .cancelClickIn = [this](Point, int) { releaseItem(); }}},
                            container, 2);
    playBlock(0);
  });
}

// --- the blocks ---

void RepeatRewardWindow::addSubtitle(const std::string& text) {
  auto strip = createSprite(art + "stagedetail/stagedetail_raid_subtitle_bg.png");
  strip->setPosition(400, top - down);
  auto label = createLabelWithFontInfo(text, "title_yellow");
  label->setPosition(getCenterPos(strip));
  strip->addChild(label);
  list->addItem(strip);
  down += 35;
}

void RepeatRewardWindow::addGains(const SweepBlock& block) {
  auto exp = createLabelWithFontInfo(T(LSTR("SHORT.EXPERIENCE")) + ": " + formatNumWithComma(block.exp),
                                     "normal_button");
  auto coin = createSprite(art + "goldicon_small.png");
  auto money = createLabelWithFontInfo(formatNumWithComma(block.money), "normal_button");
  exp->setAnchor(0, 0.5);
  exp->setPosition(240, top - down);
  coin->setPosition(430, top - down);
  money->setAnchor(0, 0.5);
  money->setPosition(450, top - down);
  for (const NodePtr& node : std::initializer_list<NodePtr>{exp, coin, money}) list->addItem(node);
  down += 55;
}

// Answers when the last item has come out.
double RepeatRewardWindow::addLoots(const std::vector<ItemAmount>& loots) {
  // Rounds up, with one row at least: 0 loots give (0 - 1) / 5 = 0 and so 1 row for the message, 5
  // give 1, 6 give 2. The size is cast first because subtracting 1 from an unsigned 0 would wrap.
  const int rows = std::max((static_cast<int>(loots.size()) - 1) / rowLength, 0) + 1;
  for (int row = 0; row < rows; ++row) {
    auto board = createSprite(art + "stagedetail/stagedetail_raid_item_bg.png");
    board->setPosition(400, top - down - row * rowHeight);
    if (loots.empty()) {
      auto none =
          createLabelWithFontInfo(T(LSTR("STAGEDETAIL.NO_ITEM_DROPPED_IN_THIS_RAID")), "normal_black");
      none->setPosition(getCenterPos(board));
      shrinkNodeToWidth(none, board->contentSize().width - 30);
      board->addChild(none);
    }
    list->addItem(board);
    popUp(board, 0.1);
  }
  double at = 0.5;
  for (size_t index = 0; index < loots.size(); ++index) {
    const int place = static_cast<int>(index) % rowLength;
    const int row = static_cast<int>(index) / rowLength;
    // The first item comes at 0.6 and its neighbours 0.1 apart; a new row waits 0.2, so the sixth
    // item comes at 1.2.
    at += place == 0 && row > 0 ? 0.2 : 0.1;
    auto icon = readequip::createIconWithAmount(loots[index].id, 0, loots[index].amount);
    // Counted from the middle of the board: places 0 to 4 stand at 250, 325, 400, 475 and 550.
    icon->setPosition(400 + (place - 2) * 75, top - down - row * rowHeight);
    list->addItem(icon);
    // Stored before popUp enlarges the icon, so that releaseItem can bring back the resting size.
    items.push_back({loots[index].id, icon, icon->scale()});
    popUp(icon, at);
  }
  down += 70 + (rows - 1) * rowHeight;
  return at + popTime;
}

void RepeatRewardWindow::addBanner() {
  down += 30;
  auto light = createSprite(art + "lettherebelight.png");
  auto banner = createSprite(art + "stagedetail/stagedetail_raid_title.png");
  for (const auto& sprite : {light, banner}) {
    sprite->setScale(0.8);
    sprite->setPosition(400, top - down);
    list->addItem(sprite);
  }
  // The light stays hidden until the banner has landed, 0.5 + 0.2 = 0.7 seconds on, though it
  // already turns.
  light->setVisible(false);
  light->run(engine::sequence({engine::delay(0.5 + popTime), engine::show()}));
  light->run(engine::repeatForever(engine::rotateBy(5, 360)));
  popUp(banner, 0.5);
  // The banner is centred on down, so only its lower half still has to be added.
  down += banner->contentSize().height / 2;
}

void RepeatRewardWindow::playBlock(size_t index) {
  if (index >= lootList.size()) return finish();
  const bool isBonus = index + 1 == lootList.size();
  double wait = 0;
  if (isBonus) {
    addBanner();
    down += 20;
    addSubtitle(T(LSTR("STAGEDETAIL.EXTRA_BONUS")));
    down += 25;
  } else {
    addSubtitle(T(LSTR("STAGEDETAIL.THE__D_BATTLE"), index + 1));
    addGains(lootList[index]);
  }
  wait += addLoots(lootList[index].loots);
  slideToEnd();
  // The wait lets the last item land and adds a pause: a block with one item ends at 0.6 + 0.2 =
  // 0.8, and the next begins at 1.0.
  container->run(engine::sequence(
      {engine::delay(wait + betweenBlocks), engine::call([this, index] { playBlock(index + 1); })}));
}

void RepeatRewardWindow::slideToEnd() {
  list->initListHeight(down, false);
  const Point end = list->endPosition();
  list->listLayer->run(engine::easeBackOut(engine::moveTo(popTime, {list->getListPos().x, end.y})));
}

void RepeatRewardWindow::finish() {
  finished = true;
  ui["close"]->setVisible(true);
}

// --- a look at an item ---

int RepeatRewardWindow::itemAt(Point point) const {
  for (size_t index = 0; index < items.size(); ++index) {
    // Numbers start from 1 because 0 stands for no item.
    if (containsPoint(items[index].icon, point)) return static_cast<int>(index) + 1;
  }
  return 0;
}

void RepeatRewardWindow::pressItem(int item) {
  // Clears the card and the scale of an earlier press, so at most one item is pressed; a press
  // beside the items ends here with just that.
  releaseItem();
  if (item == 0) return;
  pressedItem = item;
  const Item& pressed = items[static_cast<size_t>(item - 1)];
  pressed.icon->setScale(pressed.scale * 0.95);
  card = readequip::createRewardCard(pressed.id);
  readequip::showCardAbove(card, pressed.icon, container, 10);
}

void RepeatRewardWindow::releaseItem() {
  if (pressedItem > 0) {
    const Item& pressed = items[static_cast<size_t>(pressedItem - 1)];
    pressed.icon->setScale(pressed.scale);
  }
  pressedItem = 0;
  if (card) card->removeFromParent();
  card = nullptr;
}

}  // namespace qv::ui
