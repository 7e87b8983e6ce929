/*
 * Lists the rows of the equip table as a grid of icons or captions, narrowed by category and
 * length, and gives the player the item that is tapped. The mode, category and length buttons
 * change a member and call listCreate, which builds the grid again from the table. The drag list
 * hands a touch to press, which answers with a place in equips counted from 1, and later to
 * release or click, which look the icon up by that place. The list and equips must therefore be
 * cleared and filled together.
 */
#include "screens/tools/itembrowser.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "screens/tools/gmcommands.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect browserListArea{140, 35, 620, 376};
constexpr double longPress = 0.5;
constexpr double iconLength = 50;
constexpr Size toggleSize{94, 38};

std::shared_ptr<NineSlice> toggle(bool chosen) {
  auto slice =
      createScale9Sprite(chosen ? "UI/alpha/HVGA/elitetoggle-s.png" : "UI/alpha/HVGA/elitetoggle-ns.png");
  slice->setContentSize(toggleSize);
  return slice;
}

// A wanted 0 lets any length through, 4 means four or more, and other values must match exactly: a
// length of 7 passes for 0 and 4, but not for 2 or 3.
bool hasLength(int wanted, int length) {
  return wanted == 0 || (wanted == 4 ? length >= 4 : length == wanted);
}

}  // namespace

std::vector<BrowsedItem> browsedItems(const ItemFilter& filter) {
  // A row that gives no length counts as 7, so it stays in the unfiltered list and among the long
  // names.
  constexpr int unknownLength = 7;
  std::vector<BrowsedItem> items;
  for (const DataRow* row : getDataTable("equip")->rows()) {
    const int id = row->integer("Item_ID");
    if (row->text("Icon").find("UI/") == std::string::npos) continue;
    // Without a chosen category the comparison is skipped, since an empty optional differs from
    // every category and would reject the items.
    if (filter.category && categoryOf(id) != filter.category) continue;
    if (!hasLength(filter.length, row->integer("length", unknownLength))) continue;
    items.push_back({id, LSTR(row->text("Name"))});
  }
  return items;
}

ItemBrowser::ItemBrowser() : BaseScene("") {
  NodeReader(mainLayer, &ui).addNode(nodeList("gm", "items"));
  leaveBy("back", [this] { leaveScene(*this); });
  // The count is only read when an item is tapped, so this choice needs no new list, unlike the
  // three below.
  const auto count = [this](int amount) {
    return Choice{std::to_string(amount), [this, amount] { addNumber = amount; }};
  };
  const auto mode = [this](const char* caption, bool text) {
    return Choice{caption, [this, text] {
                    asText = text;
                    listCreate();
                  }};
  };
  const auto category = [this](const char* caption, std::optional<ItemCategory> wanted) {
    return Choice{caption, [this, wanted] {
                    filter.category = wanted;
                    listCreate();
                  }};
  };
  const auto length = [this](const char* caption, int wanted) {
    return Choice{caption, [this, wanted] {
                    filter.length = wanted;
                    listCreate();
                  }};
  };
  // The list has to exist before listCreate, which starts by clearing it.
  createList();
  addChoices("count", {count(1), count(99)}, {170, 443}, {95, 0});
  addChoices("mode", {mode("ADDEQUIP.IMAGE_MODE", false), mode("ADDEQUIP.TEXT_MODE", true)}, {56, 385},
             {0, -44});
  addChoices("category",
             {category("BATTLEPREPARE.WHOLE", std::nullopt), category("EQUIP.PARTS", ItemCategory::PARTS),
              category("EQUIP.SYNTHETICS", ItemCategory::SYNTHETICS),
              category("EQUIP.CONSUMABLES", ItemCategory::CONSUMABLES),
              category("EQUIP.REEL", ItemCategory::REEL), category("EQUIP.FRAGMENT", ItemCategory::FRAGMENT)},
             {56, 280}, {0, -44});
  addChoices("length", {length("BATTLEPREPARE.WHOLE", 0), length("2", 2), length("3", 3), length(">4", 4)},
             {440, 443}, {95, 0});
  // Adding choices runs none of them, so the first fill happens here. It relies on the members
  // starting out as the first choice of each group says: count 1, icons, no category, any length.
  listCreate();
}

// One of a group is chosen, at first the first one.
void ItemBrowser::addChoices(const std::string& group, const std::vector<Choice>& choices, Point first,
                             Point step) {
  // Shared by the tap handlers of the group, which live on after this call; each needs all
  // overlays to hide the others.
  auto overlays = std::make_shared<std::vector<NodePtr>>();
  for (size_t i = 0; i < choices.size(); ++i) {
    const Point place{first.x + step.x * double(i), first.y + step.y * double(i)};
    auto button = toggle(false);
    button->setPosition(place);
    // The name is also the key of the tap handler, so groups need different names: the second
    // button of "count" is "count2".
    button->setName(group + std::to_string(i + 1));
    mainLayer->addChild(button, 5);
    keepInWindow(button);
    const Point middle{toggleSize.width / 2, toggleSize.height / 2};
    overlays->push_back(toggle(true));
    overlays->back()->setPosition(middle);
    overlays->back()->setVisible(i == 0);
    button->addChild(overlays->back());
    auto caption =
        addText(button, T(LSTR(choices[i].caption)), middle, {.size = 20, .anchor = middleAnchor, .z = 1});
    fitCaption(caption, toggleSize.width);
    // The choice is copied, because the vector of choices is a temporary of the constructor and
    // gone when a tap comes.
    const auto turnOn = [overlays, i, choose = choices[i].choose] {
      for (size_t other = 0; other < overlays->size(); ++other) (*overlays)[other]->setVisible(other == i);
      choose();
    };
    onTap(button->name(), turnOn, {.button = button, .clickInterval = std::nullopt});
  }
}

void ItemBrowser::createList() {
  DragListInfo info{.cliprect = browserListArea, .noshade = true};
  info.bar = ScrollBarInfo{.bglen = 360, .bgpos = {132, 223}};
  info.hooks.doPressIn = [this](Point point) { return press(point); };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int item) { release(item); };
  info.hooks.doClickIn = [this](Point point, int item) { click(point, item); };
  draglist = DragList::create(info, mainLayer, 10);
  draglist->registerLongPressHandler(
      "name",
      [this](Point point) {
        // A long press brings only a point, so the icon is looked for again; one is added because
        // showEquipName counts from 1.
        for (size_t i = 0; i < equips.size(); ++i) {
          if (containsPoint(equips[i].icon, point)) showEquipName(static_cast<int>(i) + 1);
        }
      },
      longPress);
}

void ItemBrowser::listCreate() {
  // Zero removes the bubble and leaves the icons alone. They are about to go, and asText may
  // already be that of the new mode, which would give the old icons a wrong scale.
  release(0);
  draglist->clearList();
  equips.clear();
  // Captions are wider than icons, so six columns 102 apart fill about the room of nine columns 65
  // apart: the last ones lie at x 704 and 712.
  const int columns = asText ? 6 : 9;
  const Point first{asText ? 194.0 : 192.0, 375}, step{asText ? 102.0 : 65.0, 65};
  for (const BrowsedItem& item : browsedItems(filter)) {
    // Places count from 0, row by row downwards. With nine columns, place 20 is column 2 of row 2,
    // at x 322 and y 245.
    const int place = static_cast<int>(equips.size());
    NodePtr icon;
    if (asText) {
      icon = toggle(false);
      shrinkNodeToWidth(addText(icon, item.name, {toggleSize.width / 2, toggleSize.height / 2},
                                {.size = 15, .anchor = middleAnchor}),
                        toggleSize.width - 8);
    } else {
      icon = readequip::createIcon(item.id, iconLength);
    }
    icon->setName("item" + std::to_string(item.id));
    draglist->addItem(icon,
                      Point{first.x + step.x * (place % columns), first.y - step.y * (place / columns)});
    equips.push_back({item, icon});
  }
  // Rounds up so that a row begun counts in full: 20 icons in nine columns give 28 / 9 = 3 rows
  // and a height of 200. An empty list gets 0 rows.
  const int rows = (static_cast<int>(equips.size()) + columns - 1) / columns;
  draglist->initListHeight(step.y * rows + 5);
}

// Shrinks the icon under the finger a little and answers with its place from 1, or 0 when there is
// none. The long press flag is cleared here, so it holds for one touch.
int ItemBrowser::press(Point point) {
  isLongPress = false;
  const auto found = std::find_if(equips.begin(), equips.end(),
                                  [&](const Shown& shown) { return containsPoint(shown.icon, point); });
  if (found == equips.end()) return 0;
  found->icon->setScale(found->icon->scaleX() * 0.95);
  return static_cast<int>(found - equips.begin()) + 1;
}

void ItemBrowser::release(int item) {
  if (bubble) bubble->removeFromParent();
  bubble = nullptr;
  if (item > 0) {
    const NodePtr& icon = equips[static_cast<size_t>(item) - 1].icon;
    // The scale at rest is worked out anew instead of dividing by 0.95, so calling this twice does
    // no harm: an icon 100 wide goes back to 0.5, a caption to 1.
    icon->setScale(asText ? 1 : iconLength / icon->contentSize().width);
  }
}

void ItemBrowser::showEquipName(int item) {
  const Shown& shown = equips[static_cast<size_t>(item) - 1];
  // Keeps click from giving the item when the finger lifts after a look at the name.
  isLongPress = true;
  // The bubble hangs on mainLayer, not in the list, so the middle of the icon is converted first.
  const Point place =
      shown.icon->convertToWorld({shown.icon->contentSize().width / 2, shown.icon->contentSize().height / 2});
  bubble = make<Node>();
  bubble->setPosition(place.x, place.y + 56);
  auto board = addPicture(bubble, "UI/alpha/HVGA/craft_promt_bg.png", {0, 0});
  auto name = addText(bubble, shown.item.name, {0, 5}, {.size = 20, .anchor = middleAnchor, .z = 1});
  const double width = name->contentSize().width, room = board->contentSize().width;
  // Only a name wider than the board stretches it, and only sideways: a name of 300 on a board of
  // 200 gives 318 / 200 = 1.59.
  if (width > room) board->setScale(width * 1.06 / room, 1);
  mainLayer->addChild(bubble, 20);
}

void ItemBrowser::click(Point point, int item) {
  if (item == 0 || isLongPress) return;
  const Shown& shown = equips[static_cast<size_t>(item) - 1];
  // The finger may have left the icon since the press, and then nothing is given.
  if (!containsPoint(shown.icon, point)) return;
  gm::gmAddEquip(shown.item.id, addNumber);
  showToast(
      T(LSTR("ADDEQUIP.GET")) + " " + std::to_string(addNumber) + T(LSTR("ADDEQUIP.A")) + shown.item.name,
      Point{440, 440});
}

}  // namespace qv::ui
