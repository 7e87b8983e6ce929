/*
 * Lays out a scrolling grid of icons in a framed window and fills it a few places a frame. The
 * base constructor builds the frame and the list and measures the explanation. A derived window
 * then sets the height of the list and starts the loading, so explainHeight is known before
 * placeOf and heightOf need it.
 */
#include "screens/choosers/selectwindow.h"

#include "ui/widget/itemicon.h"

namespace qv::ui {

namespace {

constexpr Point listCorner{160, 410};
constexpr double explainGap = 15;
constexpr double listMargin = 20;
constexpr double columnStep = 100;

}  // namespace

SelectWindow::SelectWindow(const std::string& explain) : PopWindow("heroselect", {.zooms = false}) {
  auto frame = createScale9Sprite("UI/alpha/HVGA/main_vit_tips.png", Rect{10, 10, 58, 26});
  frame->setContentSize({530, 375});
  frame->setPosition(400, 240);
  container->addChild(frame);
  ui.set("frame", frame);

  DragListInfo info{.cliprect = {154, 60, 492, 365}, .isFinal = true};
  info.bar = ScrollBarInfo{.bglen = 320, .bgpos = {150, 240}};
  draglist = DragList::create(info, container);
  if (!explain.empty()) {
    auto label = createLabelTTF(explain, 20);
    setLabelColor(label, {255, 218, 128});
    label->setDimensions({480, 0});
    label->setAlignment(HorizontalAlignment::Left);
    label->setAnchor(0, 1);
    draglist->addItem(label, listCorner);
    explainHeight = label->contentSize().height + explainGap;
  }
  leaveBeside(frame, [this] { close(); });
}

void SelectWindow::loadByAndBy(int count, int aFrame, std::function<void(int place)> create) {
  updateUntil("asyncLoadList", [count, aFrame, create = std::move(create), next = 0](double) mutable {
    // With 12 places and 10 a frame, the first call makes places 0 to 9, the second makes 10 and
    // 11 and ends the loading.
    for (int i = 0; i < aFrame && next < count; ++i) create(next++);
    return next >= count;
  });
}

Point SelectWindow::placeOf(int place, Point first, double rowStep) const {
  // Place 7 is column 2 of row 1: 200 to the right of `first` and one rowStep below it.
  return {first.x + columnStep * (place % columns), first.y - rowStep * (place / columns) - explainHeight};
}

double SelectWindow::heightOf(int count, double rowStep) const {
  // Rounds the rows up: 11 items need 3 rows, so with a step of 95 the height is 285 + 20 = 305
  // without an explanation.
  return rowStep * ((count + columns - 1) / columns) + listMargin + explainHeight;
}

// Items

namespace {

constexpr double itemStep = 95;

}

ItemChooser::ItemChooser(const ItemChoice& choice) : SelectWindow(choice.explain), choice(choice) {
  const int count = static_cast<int>(choice.itemList.size());
  draglist->initListHeight(heightOf(count, itemStep));
  loadByAndBy(count, 10, [this](int place) { createItem(place); });
}

void ItemChooser::createItem(int place) {
  const ItemAmount item = choice.itemList[place];
  auto icon = readequip::createIconWithAmount(item.id, 0, item.amount);
  draglist->addItem(icon, placeOf(place, {197.5, 372.5}, itemStep));
  ButtonClick click{.button = icon, .pressScale = 0.95, .mcpMode = true};
  click.cliprect = draglist->getTouchArea();
  const auto choose = [this, item] {
    // Holds the window until the tap is done, in case the callback or close() lets go of its last
    // other owner.
    auto self = shared_from_this();
    if (choice.callback) choice.callback(item);
    close();
  };
  onTap("item_" + std::to_string(place + 1), choose, std::move(click));
}

}  // namespace qv::ui
