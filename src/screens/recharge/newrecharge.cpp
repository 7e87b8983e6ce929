/*
 * Builds the window that sells diamonds and switches it between the goods and the VIP privileges.
 * The constructor fills the strip from getItems and gives followPlayer the two refresh methods;
 * the switch button flips showsPrivileges, and setPageToShow makes the nodes match it. items,
 * cells and descriptions run in parallel, so one index means the same product in all three. The
 * strip is filled once, and later refreshes change only texts. The privilege page is built on the
 * first switch to it. A tap on a cell hands its product to clickProduct, where the purchase
 * starts.
 */
#include "screens/recharge/newrecharge.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "engine/director.h"
#include "screens/recharge/purchase.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui::recharge {

namespace {

constexpr int topVip = 15;
constexpr Rect stripArea{50, 72, 700, 262};
constexpr Rect privilegeArea{180, 66, 440, 236};
constexpr Size cellSize{150, 254}, switchSize{170, 46};
constexpr Point switchPlace{650, 400}, nextVipPlace{68, 362};
constexpr double nextVipRoom = 480;

// The more diamonds a pack brings, the larger is its heap.
void addHeap(const NodePtr& cell, Point middle, int diamonds) {
  // The hindmost first.
  static const std::vector<Point> heaps[] = {{{0, 0}},
                                             {{-11, 0}, {11, 0}},
                                             {{0, 11}, {-12, -7}, {12, -7}},
                                             {{0, 14}, {-13, 2}, {13, 2}, {0, -11}},
                                             {{-9, 13}, {9, 13}, {-17, -3}, {17, -3}, {0, -9}},
                                             {{0, 17}, {-10, 9}, {10, 9}, {-18, -6}, {18, -6}, {0, -10}}};
  constexpr int larger[] = {400, 1000, 2000, 5000, 10000};
  // upper_bound finds the first limit above the amount, so a limit itself already belongs to the
  // larger heap: 399 gives index 0 and one icon, 400 gives index 1 and two, 10000 runs past the
  // last limit to index 5 and six icons. There must be one heap more than there are limits.
  const std::vector<Point>& heap = heaps[std::ranges::upper_bound(larger, diamonds) - std::begin(larger)];
  for (Point place : heap) {
    addPicture(cell, art + "task_rmb_icon.png", middle + place, 2)->setScale(heap.size() == 1 ? 0.8 : 0.56);
  }
}

}  // namespace

// The order counts here. The switch button has to exist before onTap and setPageToShow use it, and
// addChargeItem has to create the strip and the description labels before the refreshes or
// setPageToShow touch them.
NewRecharge::NewRecharge() : PopWindow("recharge") {
  editorui(nodeList("recharge", "page"), ui, container);
  pageSwitch = addTextButton(container, "", switchPlace, switchSize, 3, ButtonColor::gold);
  pageSwitch.normal->setName("mprivlegebtn");
  onTap("mprivlegebtn", [this] { onPrivLegeBtn(); },
        {.button = pageSwitch.normal, .press = pageSwitch.press, .clickInterval = toggleInterval});
  leaveBy("mclose");
  addChargeItem();
  followPlayer(container, [this] {
    refreshBar();
    refreshDescriptions();
  });
  setPageToShow();
}

// --- how far the player has come ---

void NewRecharge::refreshBar() {
  const VipLevel vip = player.getvip();
  // What has been recharged so far is derived from what is still missing: with nextRecharge 1000
  // and 300 missing it is 700, which reads "700/1000" and scales the bar to 0.7.
  const double sum = vip.nextRecharge - vip.missing;
  setString(ui.get<Label>("mVipTex"), std::to_string(vip.level));
  setString(ui.get<Label>("mExpNum"), formatNumWithComma(sum) + "/" + formatNumWithComma(vip.nextRecharge));
  // Without a next sum the bar is shown full, which also avoids a division by zero.
  ui["mExp"]->setScale(vip.nextRecharge > 0 ? sum / vip.nextRecharge : 1, 1);
  // The sentence is laid out anew on each refresh because its values change. The former row has to
  // leave the container first, or both would be drawn over each other.
  if (nextVipInfo) nextVipInfo->removeFromParent();
  nextVipInfo = sentenceRow(
      sentenceParts(LSTR("RECHARGE.CHARGE_ANOTHER"), {vip.missing, "VIP " + std::to_string(vip.level + 1)}),
      {.size = 17, .words = cream, .values = gold, .room = nextVipRoom});
  nextVipInfo->setAnchor(0, 0.5);
  nextVipInfo->setPosition(nextVipPlace);
  // At the top level the row is built all the same but stays hidden, since it would promise a VIP
  // 16.
  nextVipInfo->setVisible(vip.level < topVip);
  container->addChild(nextVipInfo, 2);
}

// --- what is for sale ---

void NewRecharge::addChargeItem() {
  // The list is stored with the player as well, because the answer to a charge is looked up there
  // and not in this window. Both copies keep the order from getItems, which the indices below rely
  // on.
  items = shownItems() = getItems(player);
  DragListInfo info{.cliprect = stripArea};
  info.noshade = true;
  info.isFinal = true;
  // Items are counted from 1 in these hooks. The press hook returns the number it found, 0 for a
  // point outside the cells, and the later hooks are given an item number, hence items[item - 1].
  info.hooks.doPressIn = [this](Point point) { return pressItem(itemAt(point), true); };
  info.hooks.cancelPressIn = [this](Point, int item) { pressItem(item, false); };
  info.hooks.cancelClickIn = [this](Point, int item) { pressItem(item, false); };
  info.hooks.doClickIn = [this](Point, int item) { clickProduct(items[item - 1]); };
  strip = DragList::create(info, container, 2);
  for (const Product& product : items) {
    const NodePtr cell = createCell(product);
    // cells.size() is still the index of the cell being added, as the push comes last in the loop.
    // With cells 150 wide the centres lie at 125, 275, 425 and so on.
    const double x = stripArea.x + cellSize.width * (static_cast<double>(cells.size()) + 0.5);
    strip->addItem(cell, Point{x, stripArea.y + stripArea.height / 2});
    ui.set("product_" + std::to_string(product.id), cell);
    cells.push_back(cell);
  }
  strip->initListWidth(cellSize.width * static_cast<double>(cells.size()));
  strip->setListPos(strip->endPosition());
}

void NewRecharge::refreshDescriptions() {
  // The fresh list may have lost or gained products since the strip was built, so texts are
  // matched by id and not by position. A product that is no longer offered keeps its last text,
  // and a new one gets no cell.
  for (const Product& now : getItems(player)) {
    for (size_t item = 0; item < items.size(); ++item) {
      if (items[item].id == now.id) setString(descriptions[item], now.des);
    }
  }
}

// Besides returning the cell, this appends the description label to descriptions. It must
// therefore be called once per product and in the order of items, or refreshDescriptions would
// write into the wrong cells.
NodePtr NewRecharge::createCell(const Product& product) {
  auto cell = make<Node>();
  cell->setContentSize(cellSize);
  cell->setAnchor(0.5, 0.5);
  const double middle = cellSize.width / 2;
  auto board = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
  board->setContentSize({cellSize.width - 8, cellSize.height});
  board->setPosition(middle, cellSize.height / 2);
  cell->addChild(board);
  constexpr double pictureHeight = 158;
  addPicture(cell, product.icon, {middle, pictureHeight}, 1);
  // A card shows only its own icon; the heap stands for diamonds paid out at once.
  if (!product.isCard()) addHeap(cell, {middle, pictureHeight}, product.get);
  auto title = addText(cell, product.title, {middle, 226}, {.size = 17, .anchor = middleAnchor, .z = 2});
  shrinkNodeToWidth(title, 128);
  auto des = addText(cell, product.des, {middle, 86}, {.size = 15, .anchor = middleAnchor, .z = 2});
  des->setAlignment(HorizontalAlignment::Center, VerticalAlignment::Center);
  setLabelDimensions(des, {128, 0});
  des->setRoom({128, 54});
  descriptions.push_back(des);
  auto price = createScale9Sprite(art + "tavern_button_normal_1.png", Rect{10, 10, 108, 29});
  price->setContentSize({122, 40});
  price->setPosition(middle, 32);
  cell->addChild(price, 1);
  auto cost = addText(cell, T(LSTR("RECHARGE.$_F"), product.cost), {middle, 34},
                      {.size = 17, .color = gold, .anchor = middleAnchor, .z = 2});
  setLabelStroke(cost, {20, 40, 80}, 1.5);
  if (product.tag) addPicture(cell, art + "shop_hot.png", {24, 196}, 3);
  return cell;
}

// Counted from 1; 0 where there is none.
int NewRecharge::itemAt(Point point) const {
  const auto cell = std::find_if(cells.begin(), cells.end(),
                                 [&](const NodePtr& node) { return containsPoint(node, point); });
  return cell == cells.end() ? 0 : static_cast<int>(cell - cells.begin()) + 1;
}

// Hands the item back unchanged so that the press hook can return the result directly. 0 means
// that no cell was hit, and nothing is scaled then.
int NewRecharge::pressItem(int item, bool pressed) {
  if (item > 0) cells[item - 1]->setScale(pressed ? 0.96 : 1);
  return item;
}

// --- what VIP levels bring ---

void NewRecharge::onPrivLegeBtn() {
  showsPrivileges = !showsPrivileges;
  // The pages are made when they are first asked for and kept afterwards, so going back and forth
  // returns to the page that was open last.
  if (showsPrivileges && !privileges) initSecondView();
  setPageToShow();
}

// Brings everything in line with showsPrivileges. The strip is a child of the container and not of
// mRechargeListNode, so it has to be hidden separately. The button names the page that a tap leads
// to, not the one on show.
void NewRecharge::setPageToShow() {
  strip->setVisible(!showsPrivileges);
  ui["mRechargeListNode"]->setVisible(!showsPrivileges);
  ui["mVipInfomationNode"]->setVisible(showsPrivileges);
  setString(pageSwitch.caption, T(LSTR(showsPrivileges ? "RECHARGE.CHARGE" : "RECHARGE.PRIVILEGE")));
  // The scale left from fitting the previous caption is undone first, so that the new one is
  // measured at its full size.
  pageSwitch.caption->setScale(1);
  fitCaption(pageSwitch.caption, switchSize.width);
}

// The pages must exist before setLeftRightButtonVisible, which calls show on them. The arrows get
// their handlers here too, so turnPage cannot run without pages.
void NewRecharge::initSecondView() {
  privileges = std::make_unique<PrivilegePages>(ui["mVipInfomationNode"], privilegeArea);
  // There is no page for level 0, so a player without VIP starts at page 1.
  curentPrivilegePage = std::clamp(player.vipLevel(), 1, topVip);
  onTap("mlastbtn", [this] { turnPage(-1); }, {.clickInterval = std::nullopt});
  onTap("mnextbtn", [this] { turnPage(1); }, {.clickInterval = std::nullopt});
  setLeftRightButtonVisible(false);
}

void NewRecharge::turnPage(int step) {
  // A step beyond either end stays on the same page.
  curentPrivilegePage = std::clamp(curentPrivilegePage + step, 1, topVip);
  setLeftRightButtonVisible(true);
  engine::director().touches().forget();
}

// Besides the arrows this sets the titles and shows the page itself. The neighbours' labels are
// written even at the ends, where they would read "VIP 0" or "VIP 16", but their nodes are hidden
// there. isAction decides whether the page slides in or is simply there, as on the first opening.
void NewRecharge::setLeftRightButtonVisible(bool isAction) {
  const int page = curentPrivilegePage;
  setString(ui.get<Label>("mVipListTex"), T(LSTR("RECHARGE.LEVEL_PRIVILEGES"), page));
  setString(ui.get<Label>("mLastVipTex"), "VIP " + std::to_string(page - 1));
  setString(ui.get<Label>("mNextVipTex"), "VIP " + std::to_string(page + 1));
  ui["mLastInfoNode"]->setVisible(page > 1);
  ui["mRightInfoNode"]->setVisible(page < topVip);
  privileges->show(page, isAction);
}

void openRecharge() {
  openWindow<NewRecharge>();
}

}  // namespace qv::ui::recharge
