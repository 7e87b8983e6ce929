/*
 * Builds rows from a layout template, stacks them in a drag list and finds the row that a finger
 * presses. `addItem` reads the template, fills and measures the row, and only then places it,
 * since its position depends on its size. A touch runs from `began` to `ended`, or to `releaseRow`
 * when it becomes a drag; `activeIndex` names the pressed row in between, with 0 for none.
 * Handlers may remove rows at almost any point, so rows are held by shared pointers and looked up
 * again after each call.
 */
#include "ui/controllers/listview.h"

#include <algorithm>

#include "engine/tap.h"
#include "host/protect.h"
#include "ui/layout/panel.h"
#include "ui/widget/richtext.h"
#include "view/headicon.h"

namespace qv::ui {

namespace {

constexpr double topMargin = 10;
constexpr int listPriority = -5;
constexpr double headScale = 0.6;

// The node of a row, which is drawn only when it is near what can be seen of the list.
class RowNode : public Sprite {
 public:
  explicit RowNode(const Rect& view) : view(view) {}

  // The position is taken as the row's top edge, with one more row height allowed on either side.
  // For a view from y 100 to 500 and a row 50 high, it is drawn while `top` lies between 50 and
  // 600. A row of height 0 is drawn wherever it is.
  void visit(engine::Renderer& renderer, const engine::DrawState& inherited) override {
    const double top = position().y + (parent() ? parent()->position().y : 0);
    // Parts of a row may stand out from it.
    const bool near = top + height > view.y && top - 2 * height < view.y + view.height;
    if (height == 0 || near) Sprite::visit(renderer, inherited);
  }

  double height = 0;  // 0 while it is not known

 private:
  const Rect view;
};

DragListInfo dragListInfo(const Value& base) {
  DragListInfo info{.cliprect = rectOf(base["cliprect"])};
  info.priority = base["priority"].integer(listPriority);
  info.noshade = base["noShade"].flag(true);
  // When the view deals with messages itself, it passes touches on to the drag list in `touch` and
  // `began`.
  info.message = !base["selfDealMessage"].flag();
  info.upShade = base["upShade"].text(info.upShade);
  info.downShade = base["downShade"].text(info.downShade);
  if (const Value& bar = base["bar"]; bar.isTable()) {
    info.bar = ScrollBarInfo();
    info.bar->bgres = bar["bgres"].text(info.bar->bgres);
    info.bar->barres = bar["barres"].text(info.bar->barres);
    info.bar->barthick = bar["barthick"].number(info.bar->barthick);
    info.bar->bgthick = bar["bgthick"].number(info.bar->bgthick);
    info.bar->bglen = bar["bglen"].number();
    info.bar->horizontal = bar["direction"].text() == "horizontal";
    if (bar.has("bgpos")) info.bar->bgpos = pointOf(bar["bgpos"]);
  }
  return info;
}

// The handler is a copy, so it may be replaced while it runs. The row is a plain reference, so the
// caller must hold a shared pointer to it during the call.
void run(ListView::RowHandler handler, ListRow& row, Point point, int index) {
  if (handler) host::protect([&] { handler(row, point, index); });
}

}  // namespace

// `index` and `panelLogic` must be set before the template is read, because the control takes its
// index and its handlers from them here. The order of these calls is also the order in which
// controls are offered a touch.
void ListRow::addControl(const ControlPtr& control, const Element& element) {
  const Value& base = element.base;
  control->setArrayIndex(index);
  itemNode->addChild(control->node(), base["z"].number());
  if (auto button = std::dynamic_pointer_cast<Button>(control); button && panelLogic) {
    button->setHandler(panelLogic->handler(base["handleName"], element.place),
                       panelLogic->handler(base["downHandleName"], element.place),
                       panelLogic->handler(base["upHandleName"], element.place));
  }
  if (base.has("name")) controllers.set(base["name"].text(), control);
  buttonList.push_back(control);
}

void ListRow::addText(const ControlPtr& text) {
  // The links in it come before the buttons under them.
  buttonList.insert(buttonList.begin(), text);
}

bool ListRow::touch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    // A copy, since a handler that runs inside `touch` may add controls to the row.
    const auto offered = buttonList;
    for (const ControlPtr& control : offered) {
      if (!control->touch(touch)) continue;
      activeController = control;
      return true;
    }
    return false;
  }
  if (touch.phase != TouchPhase::Ended || !activeController) return false;
  // Emptied before the control's handlers run, so that a `cancelTouch` from one of them does not
  // reach the control again.
  auto control = std::exchange(activeController, nullptr);
  control->touch(touch);
  return true;
}

void ListRow::cancelTouch() {
  if (auto control = std::exchange(activeController, nullptr)) control->cancelTouch();
}

ControlPtr ListRow::touchedControl(Point point) const {
  auto found = std::find_if(buttonList.begin(), buttonList.end(),
                            [&](const ControlPtr& control) { return control->isContainPoint(point); });
  return found == buttonList.end() ? nullptr : *found;
}

void ListRow::setIndex(int place) {
  index = place;
  for (const ControlPtr& control : buttonList) control->setArrayIndex(place);
}

ListView::ListView(const Element& element, const NodePtr& parent)
    : dragList(DragList::create(dragListInfo(element.base), parent)), element(element), panelLayer(parent) {
  const Value& base = element.base;
  // At least 1, because `placeNewRow` divides by it.
  colNum = std::max(base["colNum"].integer(1), 1);
  itemWidthInner = base["widthInner"].number(itemWidthInner);
  itemHeightInner = base["heightInner"].number(itemHeightInner);
  if (base.has("anchor")) anchor = pointOf(base["anchor"]);
  newestFirst = base["layoutMode"].text() == "up";
  maxItem = base["maxItem"].integer();
  selfDealMessage = base["selfDealMessage"].flag();
  newClickFunc = base["newClickFunc"].flag();
}

void ListView::setHandler(RowHandler click, RowHandler press, RowHandler release, RowHandler move) {
  if (click) handler = std::move(click);
  if (press) downhandler = std::move(press);
  if (release) uphandler = std::move(release);
  if (move) movehandler = std::move(move);
}

// Number 0 gives "itemConfig" and 2 gives "itemConfig2". An unknown name gives an empty template,
// and so a row without slots.
const NodeList& ListView::itemConfig() const {
  static const NodeList none;
  auto found = element.itemConfigs.find(itemConfigIndex ? "itemConfig" + std::to_string(itemConfigIndex)
                                                        : "itemConfig");
  return found == element.itemConfigs.end() ? none : found->second;
}

// Places outside the list give nullptr, among them the 0 that `activeIndex` holds when no row is
// pressed.
std::shared_ptr<ListRow> ListView::rowNumber(int index) const {
  return index >= 1 && index <= getListDataNum() ? rows[index - 1] : nullptr;
}

ListRow* ListView::getListData(int index) const {
  return rowNumber(index).get();
}

ListRow& ListView::addItem(const std::vector<ListValue>& values, const Value& extraData,
                           const std::function<void(ListRow&)>& arrange) {
  // Row 1 is the oldest in both layout modes. With a limit of 3 and three rows, the first goes,
  // the others become 1 and 2, and the new one is 3.
  if (maxItem > 0 && getListDataNum() >= maxItem) removeItem(1);
  auto row = std::make_shared<ListRow>();
  row->index = getListDataNum() + 1;
  row->panelLogic = panelLogic;
  row->extraData = extraData;
  row->itemNode = make<RowNode>(dragList->cliprect);
  NodeReader(row->itemNode, &row->controllers, row.get()).addNode(itemConfig());
  fillRow(*row, itemConfig(), values);
  if (arrange) arrange(*row);
  // Before it joins the list, whose window may be zooming.
  row->size = measure(*row);
  dragList->addItem(row->itemNode);
  rows.push_back(std::move(row));
  placeNewRow();
  return *rows.back();
}

// Values go in order to the slots marked `listData`; other elements use none up. A nil value skips
// its slot and leaves what the layout put there, as do missing values at the end. Values beyond
// the last slot are ignored.
void ListView::fillRow(ListRow& row, const NodeList& rowTemplate, const std::vector<ListValue>& values) {
  auto value = values.begin();
  for (const Element& slot : rowTemplate) {
    if (value == values.end()) return;
    if (slot.listData) fillElement(row, slot, *value++);
  }
}

void ListView::fillElement(ListRow& row, const Element& slot, const ListValue& value) {
  const std::string& name = slot.base["name"].text();
  const auto target = row.controllers[name];
  if (!target || (value.data.isNil() && !value.node)) return;
  if (value.node) {
    target->addChild(value.node);
  } else if (slot.specialType == "heroIcon") {
    auto icon = getWholeHeadIcon({{.id = value.data.integer()}});
    if (!icon) return;
    icon->setScale(headScale);
    // The old icon goes only once there is a new one, so a failed lookup leaves the slot as it
    // was.
    target->removeAllChildren();
    target->addChild(icon);
  } else if (slot.t == "Label") {
    setString(std::dynamic_pointer_cast<Label>(target), textOf(value.data));
  } else if (slot.t == "RichText") {
    auto text = row.controllers.control<RichText>(name);
    text->setString(textOf(value.data), row.extraData);
    row.addText(text);
  } else if (auto sprite = std::dynamic_pointer_cast<Sprite>(target)) {
    // Read before the picture changes, so that a stretched sprite can be given its size back.
    Size size = sprite->contentSize();
    initSpriteWithFrame(sprite, value.data.text());
    if (slot.t == "Scale9Sprite") sprite->setContentSize(size);
  }
}

// The rectangle around everything that has a name in the row.
Size ListView::measure(const ListRow& row) const {
  // The bounds start inside out, so the first rectangle replaces them all. Rectangles from x 0 to
  // 100 and from 80 to 150 give a width of 150. If nothing can be measured, `right` stays below
  // `left` and the size is zero.
  double left = 1e9, right = -1e9, bottom = 1e9, top = -1e9;
  for (const auto& [name, entry] : row.controllers.entries()) {
    auto rect = entry.control ? entry.control->getControllerSize() : getNodeSize(entry.node.lock());
    if (!rect) continue;
    left = std::min(left, rect->x);
    right = std::max(right, rect->x + rect->width);
    bottom = std::min(bottom, rect->y);
    top = std::max(top, rect->y + rect->height);
  }
  return right < left ? Size{} : Size{right - left, top - bottom};
}

// Places the last row at the running cursor. With one column, rows 50 high, a gap of 5 and a view
// from y 0 to 400, the first row stands at 390 and the second at 335, and the list height is then
// 10 + 55 + 50 + 5 = 120. With more columns, `currentMaxHeight` keeps the tallest row of the open
// line until its last column is filled.
void ListView::placeNewRow() {
  ListRow& row = *rows.back();
  std::static_pointer_cast<RowNode>(row.itemNode)->height = row.size.height;
  currentMaxHeight = std::max(currentMaxHeight, row.size.height);
  int column = (getListDataNum() - 1) % colNum;
  if (column == 0) currentWidth = 0;
  dragList->initListHeight(topMargin + currentHeight + currentMaxHeight + itemHeightInner, false);
  const Rect& view = dragList->cliprect;
  double top = view.y + view.height - topMargin;
  if (newestFirst) {
    moveRows(1, getListDataNum() - 1, -(currentMaxHeight + itemHeightInner));
    row.itemNode->setPosition(view.x + currentWidth, top);
  } else {
    row.itemNode->setPosition(view.x + currentWidth, top - currentHeight);
  }
  currentWidth += row.size.width + itemWidthInner;
  if (column != colNum - 1) return;
  currentHeight += currentMaxHeight + itemHeightInner;
  currentMaxHeight = 0;
}

// Both ends are included and count from 1. When `to` is below `from`, as for the first row of a
// list, nothing moves.
void ListView::moveRows(int from, int to, double up) {
  for (int i = from; i <= to; ++i) {
    const NodePtr& node = rows[i - 1]->itemNode;
    node->setPosition(node->position() + Point{0, up});
  }
}

void ListView::removeItem(int index) {
  ListRow* row = getListData(index);
  if (!row) return;
  double height = row->size.height + itemHeightInner;
  // Done before the erase, while the places still fit. In the mode "up" the older rows stand below
  // the removed one, so it is the lower places that close the gap.
  if (newestFirst) {
    moveRows(1, index - 1, height);
  } else {
    moveRows(index + 1, getListDataNum(), height);
  }
  row->itemNode->removeFromParent();
  rows.erase(rows.begin() + (index - 1));
  for (int i = index; i <= getListDataNum(); ++i) rows[i - 1]->setIndex(i);
  // Keeps the press on the same row: with row 3 pressed, removing row 1 makes it 2, and removing
  // row 3 itself ends the press without a call to the release handler.
  if (activeIndex == index) activeIndex = 0;
  if (activeIndex > index) --activeIndex;
  currentHeight -= height;
  dragList->initListHeight(topMargin + currentHeight, false);
}

void ListView::clear() {
  dragList->clearList();
  rows.clear();
  activeIndex = 0;
  currentWidth = currentHeight = currentMaxHeight = 0;
  dragList->initListHeight(0, false);
}

void ListView::setVisible(bool show) {
  visible = show;
  dragList->listLayer->setVisible(show);
}

// In the mode `newClickFunc` a row counts only where one of its controls is. Otherwise its
// measured rectangle counts, without the edges: with the origin at y 300 and a height of 50, an
// `anchor.y` of 1 covers 250 to 300, and 0 covers 300 to 350.
int ListView::rowAt(Point point) const {
  for (const auto& row : rows) {
    if (newClickFunc) {
      if (row->touchedControl(point)) return row->index;
      continue;
    }
    Point origin = row->itemNode->convertToWorld({0, 0});
    double bottom = origin.y - row->size.height * anchor.y,
           top = origin.y + row->size.height * (1 - anchor.y);
    if (point.x > origin.x && point.x < origin.x + row->size.width && point.y > bottom && point.y < top)
      return row->index;
  }
  return 0;
}

void ListView::cancelTouch() {
  if (selfDealMessage) dragList->cancelTouch();
  releaseRow();
}

// Takes the press back from the row and from what is pressed in it.
void ListView::releaseRow() {
  // Cleared first, so later events of the same touch find no row and the release handler is not
  // run twice.
  const int index = std::exchange(activeIndex, 0);
  auto row = rowNumber(index);
  if (!row) return;
  row->cancelTouch();
  run(uphandler, *row, lastTouch, index);
}

bool ListView::touch(const Touch& touch) {
  lastTouch = touch.point;
  const bool usable = visible && !rows.empty() && checkVisible(panelLayer.lock());
  if (touch.phase == TouchPhase::Began) return usable && began(touch);
  // The drag list gets the event first, so `dragMode` below already takes this movement into
  // account.
  if (selfDealMessage) dragList->doListLayerTouch(touch);
  if (!usable || dragList->dragMode() || touch.phase == TouchPhase::Cancelled) {
    releaseRow();
  } else if (touch.phase == TouchPhase::Ended) {
    ended(touch.point);
  } else if (auto row = rowNumber(activeIndex)) {
    run(movehandler, *row, touch.point, activeIndex);
  }
  return true;
}

bool ListView::began(const Touch& touch) {
  if (!dragList->getTouchArea().contains(touch.point)) return false;
  if (selfDealMessage) dragList->doListLayerTouch(touch);
  // A wheel event, or a touch for which `stopsFlight` holds, is taken by the list but presses no
  // row.
  activeIndex = touch.wheel || dragList->stopsFlight() ? 0 : rowAt(touch.point);
  if (auto row = rowNumber(activeIndex)) {
    row->touch(touch);
    // A control's handler may have removed the row. If another row went instead, `removeItem` has
    // corrected `activeIndex` and the test still holds.
    if (rowNumber(activeIndex) == row) run(downhandler, *row, touch.point, activeIndex);
  }
  return true;
}

void ListView::ended(Point point) {
  const int index = std::exchange(activeIndex, 0);
  auto row = rowNumber(index);
  if (!row) return;
  // Found before the handlers run, as they may move or remove rows. The release handler comes
  // first, then the control in the row, then the click.
  const bool sameRow = rowAt(point) == index;
  run(uphandler, *row, point, index);
  // Each handler may have removed the row.
  if (rowNumber(index) == row) row->touch({TouchPhase::Ended, point});
  if (handler && sameRow && rowNumber(index) == row) {
    engine::runTap([&] { run(handler, *row, point, index); });
  }
}

}  // namespace qv::ui
