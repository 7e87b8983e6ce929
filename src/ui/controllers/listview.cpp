#include "ui/controllers/listview.h"

#include <algorithm>

#include "host/protect.h"
#include "ui/layout/panel.h"
#include "ui/widget/richtext.h"

namespace qv::ui {

namespace {

constexpr double topMargin = 10;
constexpr int listPriority = -5;

DragListInfo dragListInfo(const Value& base) {
  DragListInfo info{.cliprect = rectOf(base["cliprect"])};
  info.priority = base["priority"].integer(listPriority);
  info.noshade = base["noShade"].flag(true);
  info.message = !base["selfDealMessage"].flag();
  info.upShade = base["upShade"].text(info.upShade);
  info.downShade = base["downShade"].text(info.downShade);
  if (const Value& bar = base["bar"]; bar.isTable()) {
    info.bar = ScrollBarInfo();
    info.bar->bglen = bar["bglen"].number();
    if (bar.has("bgpos")) info.bar->bgpos = pointOf(bar["bgpos"]);
  }
  return info;
}

void run(const ListView::RowHandler& handler, ListRow& row, Point point, int index) {
  if (handler) host::protect([&] { handler(row, point, index); });
}

}  // namespace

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

void ListRow::addSuperLink(const std::shared_ptr<SuperLink>& link) {
  // Links come before the buttons under them.
  if (link) buttonList.insert(buttonList.begin(), link);
}

bool ListRow::touch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    for (const ControlPtr& control : buttonList) {
      if (!control->touch(touch)) continue;
      activeController = control;
      return true;
    }
    return false;
  }
  if (touch.phase != TouchPhase::Ended || !activeController) return false;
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

const NodeList& ListView::itemConfig() const {
  static const NodeList none;
  auto found = element.itemConfigs.find(itemConfigIndex ? "itemConfig" + std::to_string(itemConfigIndex)
                                                        : "itemConfig");
  return found == element.itemConfigs.end() ? none : found->second;
}

ListRow* ListView::getListData(int index) const {
  return index >= 1 && index <= getListDataNum() ? rows[index - 1].get() : nullptr;
}

ListRow& ListView::addItem(const std::vector<ListValue>& values, const Value& extraData) {
  if (maxItem > 0 && getListDataNum() >= maxItem) removeItem(1);
  auto row = std::make_unique<ListRow>();
  row->index = getListDataNum() + 1;
  row->panelLogic = panelLogic;
  row->extraData = extraData;
  row->itemNode = make<Sprite>();
  dragList->addItem(row->itemNode);
  NodeReader(row->itemNode, &row->controllers, row.get()).addNode(itemConfig());
  fillRow(*row, itemConfig(), values);
  rows.push_back(std::move(row));
  placeNewRow();
  return *rows.back();
}

void ListView::fillRow(ListRow& row, const NodeList& rowTemplate, const std::vector<ListValue>& values) {
  auto value = values.begin();
  for (const Element& slot : rowTemplate) {
    if (value == values.end()) return;
    if (slot.listData) fillElement(row, slot, *value++);
  }
}

void ListView::fillElement(ListRow& row, const Element& slot, const ListValue& value) {
  const std::string& name = slot.base["name"].text();
  NodePtr target = row.controllers[name];
  if (!target || (value.data.isNil() && !value.node)) return;
  if (value.node) {
    target->addChild(value.node);
  } else if (slot.t == "Label") {
    setString(std::dynamic_pointer_cast<Label>(target), textOf(value.data));
  } else if (slot.t == "RichText") {
    auto text = row.controllers.control<RichText>(name);
    text->setString(textOf(value.data), row.extraData);
    row.addSuperLink(text->getLink());
  } else if (auto sprite = std::dynamic_pointer_cast<Sprite>(target)) {
    Size size = sprite->contentSize();
    initSpriteWithFrame(sprite, value.data.text());
    if (slot.t == "Scale9Sprite") sprite->setContentSize(size);
  }
}

// The rectangle around everything that has a name in the row.
Size ListView::measure(const ListRow& row) const {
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

void ListView::placeNewRow() {
  ListRow& row = *rows.back();
  row.size = measure(row);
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
  if (newestFirst) {
    moveRows(1, index - 1, height);
  } else {
    moveRows(index + 1, getListDataNum(), height);
  }
  row->itemNode->removeFromParent();
  rows.erase(rows.begin() + (index - 1));
  for (int i = index; i <= getListDataNum(); ++i) rows[i - 1]->setIndex(i);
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
}

void ListView::setVisible(bool show) {
  visible = show;
  dragList->listLayer->setVisible(show);
}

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
  if (ListRow* row = getListData(std::exchange(activeIndex, 0))) row->cancelTouch();
}

bool ListView::touch(const Touch& touch) {
  if (!visible || rows.empty() || !checkVisible(panelLayer.lock())) return false;
  if (touch.phase == TouchPhase::Began && !dragList->getTouchArea().contains(touch.point)) return false;
  if (selfDealMessage) dragList->doListLayerTouch(touch);
  if (dragList->dragMode()) {
    cancelTouch();
    return true;
  }
  ListRow* active = getListData(activeIndex);
  switch (touch.phase) {
    case TouchPhase::Began:
      activeIndex = rowAt(touch.point);
      if (ListRow* row = getListData(activeIndex)) {
        row->touch(touch);
        run(downhandler, *row, touch.point, activeIndex);
      }
      break;
    case TouchPhase::Ended: {
      int index = std::exchange(activeIndex, 0);
      if (!active) break;
      bool sameRow = rowAt(touch.point) == index;
      run(uphandler, *active, touch.point, index);
      // A handler may have removed the row.
      if (getListData(index) != active) break;
      active->touch(touch);
      if (sameRow && getListData(index) == active) run(handler, *active, touch.point, index);
      break;
    }
    case TouchPhase::Moved:
      if (active) run(movehandler, *active, touch.point, activeIndex);
      break;
    case TouchPhase::Cancelled:
      cancelTouch();
      break;
  }
  return true;
}

}  // namespace qv::ui
