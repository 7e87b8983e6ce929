/*
 * Shows the player's bag, or the fragments, as a scrolling grid with tabs and a board for the
 * chosen item. lists holds the sorted entries and equips the icons made so far, by entry id.
 * asyncLoadEquips makes the icons a few per frame, refreshList places those of the chosen tab, and
 * createList also sets the scroll height and the text for an empty tab. When the player's
 * equipment changes, refreshEquips sorts anew and keeps the icons that still fit. A click opens
 * the board, whose buttons come back through act.
 */
#include "screens/items/package.h"

#include "core/localstring.h"
#include "core/text.h"
#include "screens/items/composewindow.h"
#include "screens/items/equipdetail.h"
#include "screens/items/saleboard.h"
#include "tables/items.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

using readequip::BagEntry;

namespace {

constexpr Rect clipArea{0, 35, 800, 355}, touchArea{355, 35, 295, 355};
constexpr Point firstPlace{393, 343}, firstTab{711, 363}, handbookPlace{711, 58};
constexpr double bagColumnStep = 75, bagRowStep = 80, bottomRoom = 5;
constexpr double bagPlaceLength = 66;
constexpr int bagColumns = 4, bagRowsInSight = 4, iconsAFrame = 4;

// Places fill rows of four from the top left: place 5 is the second in the second row, at 468,
// 263.
Point positionOf(int place) {
  return firstPlace + Point{bagColumnStep * (place % bagColumns), -bagRowStep * (place / bagColumns)};
}

// The order must match the arrays in getList, which are indexed by the number of the tab.
std::vector<const char*> tabTexts(BagSide side) {
  if (side == BagSide::fragments) return {"BATTLEPREPARE.WHOLE", "EQUIPCRAFT.GEAR", "EQUIP.REEL"};
  return {"BATTLEPREPARE.WHOLE", "EQUIPCRAFT.GEAR", "EQUIP.REEL", "EQUIP.SOUL_STONE", "EQUIP.CONSUMABLES"};
}

bool canCompose(const BagEntry& entry) {
  return entry.isFragment && readequip::canCompose(player, entry.makeId);
}

}  // namespace

Package::Package(BagSide side)
    : Framework(side == BagSide::items ? "package" : "fragment", {.replacesPackages = true}),
      side(side),
      lists(readequip::classify(player)),
      content(make<Node>()) {
  mainLayer->addChild(content);
  // As high as the board beside it.
  fixNodeSize(addPicture(content, art + "package_equip_bg.png", {500, 213}, 2), {0, ItemBoard::size.height});
  if (side == BagSide::items) createHandbookButton();
  // Tabs and grid must exist before createList, which asks for the chosen tab and sets the height
  // of the grid.
  createTabs();
  createGrid();
  createList(true);
  registerUpdateHandler("asyncLoadEquips", [this](double) { asyncLoadEquips(); });
  followPlayer(
      content, [] { return std::pair(player.equip_order(), player.equip_qunty()); },
      [this] { refreshEquips(); });
}

void Package::createHandbookButton() {
  const TextButton button = addTextButton(content, T(LSTR("HERODETAIL.BOOK")), handbookPlace, {84, 56}, 2);
  button.caption->setPosition(handbookPlace - Point{0, 10});

  fixNodeSize(addPicture(content, art + "package_handbook_icon.png", handbookPlace + Point{0, 12}, 4),
              {26, 26});
  ui.set("handbook", button.normal);
  onTap("handbook",
        [this] {
          grid->listLayer->stopAllActions();
          openScreen("handbook");
        },
        {.button = button.normal, .press = button.press});
}

// --- the lists ---

void Package::createTabs() {
  std::vector<std::string> texts;
  for (const char* key : tabTexts(side)) texts.push_back(T(LSTR(key)));
  tabs =
      std::make_unique<TabColumn>(*this, content, texts, TabColumn::Place{firstTab, 60}, [this](size_t tab) {
        report("package", "clickChangeList");
        tabs->choose(tab);
        createList(true);
      });
}

// Tab 0 holds everything on either side; the icon loading relies on that. The tab must be below 3
// for fragments and below 5 for items.
const std::vector<BagEntry>& Package::getList(size_t tab) const {
  const auto& items = lists.items;
  const auto& fragments = lists.fragments;
  if (side == BagSide::fragments) {
    return *std::array{&fragments.all, &fragments.equip, &fragments.scroll}[tab];
  }
  return *std::array{&items.all, &items.equip, &items.scroll, &items.stone, &items.consume}[tab];
}

void Package::createGrid() {
  DragListInfo info{.cliprect = clipArea, .rect = touchArea, .priority = 5};
  info.bar = ScrollBarInfo{.bglen = 330, .bgpos = {350, 212}};
  const auto scale = [this](int item, double factor) {
    // Looked up by id at each call, because a refresh may replace or remove the icon while the
    // finger is down. An id without an icon, such as the 0 of itemAt, changes nothing.
    if (auto icon = equips.find(item); icon != equips.end()) icon->second.node->setScale(factor);
  };
  info.hooks.doPressIn = [this, scale](Point point) {
    const int item = itemAt(point);
    scale(item, pressedScale);
    return item;
  };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [scale](Point, int item) { scale(item, 1); };
  info.hooks.doClickIn = [this](Point point, int item) { clickItem(point, item); };
  info.hooks.onSwitchToDragMode = [this] {
    // The hint points at an icon that is about to move with the list.
    if (composeTutorialID != 0) breakTeach("composeFragment");
  };
  grid = DragList::create(info, content, 10);
}

// Runs every frame but makes at most four icons in each, so that a full bag does not stall the
// screen. Ten missing icons take three frames: 4, 4 and 2. Going through tab 0 covers the icons of
// the other tabs too.
void Package::asyncLoadEquips() {
  if (isLoaded) return;
  int made = 0;
  for (const BagEntry& entry : getList(0)) {
    if (equips.contains(entry.id)) continue;
    // Reached at the fifth missing icon. The four just made are placed now, and isLoaded stays
    // false so that the next frame goes on.
    if (made++ == iconsAFrame) return refreshList();
    loadEquip(entry);
  }
  isLoaded = true;
  refreshList();
}

// Tells whether the icon still matches its entry. Composability counts as well as the amount,
// since it can change while the amount stays the same.
bool Package::Icon::shows(const BagEntry& entry) const {
  return amount == entry.amount && isComposable == canCompose(entry);
}

void Package::loadEquip(const BagEntry& entry) {
  Icon& icon = equips[entry.id];
  // For a changed entry the old node is still in the grid and must go before its replacement
  // comes.
  if (icon.node) icon.node->removeFromParent();
  icon.amount = entry.amount;
  icon.isComposable = canCompose(entry);
  icon.node = side == BagSide::items ? readequip::createIconWithAmount(entry.id)
                                     : readequip::createIconWithTag(entry.makeId);
  icon.node->setName("item" + std::to_string(entry.id));
  grid->addItem(icon.node);
  // The first composable fragment becomes the subject of the tutorial, and later ones leave it
  // alone.
  if (composeTutorialID != 0 || !icon.isComposable) return;
  composeTutorialID = entry.id;
  // The new icon needs its place and visibility first, as teachCompose passes over a hidden one.
  refreshList();
  teachCompose();
}

void Package::refreshList() {
  for (auto& [id, icon] : equips) icon.node->setVisible(false);
  int place = 0;
  for (const BagEntry& entry : getList(tabs->chosen())) {
    const Point position = positionOf(place++);
    auto icon = equips.find(entry.id);
    // An entry without an icon yet still uses up its place, so the icons do not shift as the rest
    // are loaded.
    if (icon == equips.end()) continue;
    icon->second.node->setPosition(position);
    icon->second.node->setVisible(true);
  }
}

void Package::createList(bool needReset) {
  if (composeTutorialID != 0) breakTeach("composeFragment");
  refreshList();
  const int items = static_cast<int>(getList(tabs->chosen()).size());
  emptyPlaces.show(grid, items, {bagColumns, bagRowsInSight, bagPlaceLength, positionOf});
  // Rounds up: nine items make three rows and a height of 80 * 3 + 5 = 245.
  const int rows = (items + bagColumns - 1) / bagColumns;
  grid->initListHeight(bagRowStep * rows + bottomRoom, needReset);
  // Having no fragments at all gets another text than a tab that merely lacks its kind.
  const bool hasNoFragments = side == BagSide::fragments && lists.fragments.all.empty();
  if (rows == 0) {
    grid->sayWhenEmpty(T(LSTR(hasNoFragments ? "PACKAGE.NO_FRAGMENTS_YET" : "PACKAGE.NOTHING_OF_THIS_KIND")));
  }
  teachCompose();
}

void Package::teachCompose() {
  auto icon = equips.find(composeTutorialID);
  // An id of 0 means no tutorial and finds no icon. The icon may also be hidden because another
  // tab is chosen.
  if (icon == equips.end() || !icon->second.node->visible()) return;
  teach("composeFragment", {.node = icon->second.node, .container = mainLayer});
}

// Reuses the icons that still show the truth, remakes those that changed and removes those whose
// entry is gone. New entries get no icon here: clearing isLoaded leaves them to asyncLoadEquips.
void Package::refreshEquips() {
  lists = readequip::classify(player);
  std::map<int, Icon> old = std::move(equips);
  equips.clear();
  for (const BagEntry& entry : getList(0)) {
    auto icon = old.extract(entry.id);
    if (!icon) continue;
    const bool isSame = icon.mapped().shows(entry);
    // Must come before loadEquip, which finds the outdated node through equips and removes it.
    equips.insert(std::move(icon));
    if (!isSame) loadEquip(entry);
  }
  for (auto& [id, icon] : old) icon.node->removeFromParent();
  isLoaded = false;
  // Without a reset, since this is the same list and not a newly chosen tab.
  createList(false);
  // The board closes once the last of its item is used up, sold or composed.
  if (equipLayer && equipLayer->refreshAmount() == 0) {
    equipLayer->popout();
    equipLayer = nullptr;
  }
}

// --- one item ---

int Package::itemAt(Point point) const {
  for (const auto& [id, icon] : equips) {
    // Icons of other tabs are only hidden and keep their old positions, so they must be skipped.
    if (icon.node->visible() && containsPoint(icon.node, point)) return id;
  }
  return 0;
}

void Package::clickItem(Point point, int item) {
  // The finger must lift over the item it pressed; the grid may show another there by now.
  if (itemAt(point) != item) return;
  if (item == composeTutorialID) endTeach("composeFragment");
  report("package", "clickProp");
  doSelectEquip(item);
}

void Package::doSelectEquip(int item) {
  // An open board is turned to the new item instead of putting a second one on top.
  if (equipLayer) return equipLayer->refresh(item);
  equipLayer = makeWindow<BagBoard>(item, [this](BagAction action) { act(action); });
  mainLayer->addChild(equipLayer, 20);
  equipLayer->popin();
}

void Package::act(BagAction action) {
  // Asked of the board at the moment of the action, because refresh may have given it another item
  // since it was made.
  const int item = equipLayer->item();
  switch (action) {
    case BagAction::sell:
      report("package", "clickSellButton");
      return doSell(item);
    case BagAction::use:
      report("package", "clickUseProp");
      return openScreen("eatexp", Value::record({{"item", item}}));
    case BagAction::check:
      report("package", "clickCheckDetail");
      return openEquipDetail(item);
    case BagAction::compose:
      return openComposeWindow(item, lifetime.guard([this](bool success) { downFragmentCompose(success); }));
  }
}

void Package::doSell(int item) {
  auto profile = itemProfile(item);
  // Unknown items and those without a price are refused before the sale board opens.
  if (!profile || profile->sellPrice == 0) {
    return showToast(T(LSTR("PACKAGE.NO_BUSINESSMAN_IS_WILLING_TO_BUY_SUCH_ITEMS")));
  }
  sellLayer = openSaleBoard(item, lifetime.guard([this](bool success) { downSell(success); }));
}

void Package::downSell(bool success) {
  if (!success) {
    report("package", "sellPropFailed");
    return showToast(T(LSTR("PACKAGELSR.SELL_FAILED")));
  }
  report("package", "sellPropSuccess");
  // The sale board may already be gone by the time the answer comes. After a failure it is left as
  // it is.
  if (auto board = sellLayer.lock()) board->destroy();
}

// Reports and tells the result without touching the grid, which follows the player's equipment
// through refreshEquips.
void Package::downFragmentCompose(bool success) {
  report("package", success ? "composeFragmentSuccess" : "composeFragmentFailed");
  showToast(T(LSTR(success ? "PACKAGELSR.SYNTHESIS_SUCCESSFULLY" : "PACKAGELSR.SYNTHESIS_FAILED")));
}

}  // namespace qv::ui
