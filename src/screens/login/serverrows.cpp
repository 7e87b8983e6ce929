/*
 * Builds each server's row as a sprite inside a drag list and keeps it beside its highlight, so
 * that lighting and hit tests go by place. A new row goes below the last one, and the list's
 * height is set again after each. Callers count rows from 1, which leaves 0 free to mean no row.
 */
#include "screens/login/serverrows.h"

#include "view/placement.h"

namespace qv::ui {

namespace {
constexpr double fontSize = 18;
constexpr double spaceBelow = 20;
}  // namespace

ServerRows::ServerRows(const NodePtr& container, const DragListInfo& info)
    : list(DragList::create(info, container, 1)) {}

void ServerRows::addRow(const std::vector<Text>& texts, Color3 color) {
  const Rect& area = list->cliprect;
  const Size size{area.width, rowHeight};
  auto row = make<Sprite>();
  row->setContentSize(size);
  // The number of rows before this one gives its place: the centre of the first lies 21 below the
  // top of the clip area, that of the second 63. The row must therefore join `rows` only after
  // this line.
  row->setPosition(area.x + size.width / 2, area.y + area.height - rowHeight * (rows.size() + 0.5));

  auto highlight = createSprite("installer/serverselect_highlight_bg.png");
  fixNodeSize(highlight, size);
  highlight->setPosition(size.width / 2, size.height / 2);
  highlight->setVisible(false);
  row->addChild(highlight);
  auto delimiter = createSprite("installer/serverselect_delimiter.png");
  scaleNodeByWidth(delimiter, size.width);
  delimiter->setPosition(size.width / 2, 0);
  row->addChild(delimiter);

  for (const Text& text : texts) {
    auto label = createttf(text.text, fontSize);
    setLabelColor(label, color);
    label->setAnchor(text.anchor, 0.5);
    label->setPosition(text.x, size.height / 2);
    if (text.maxWidth > 0) shrinkNodeToWidth(label, text.maxWidth);
    row->addChild(label, 1);
  }
  list->addItem(row);
  rows.push_back({row, highlight});
  list->initListHeight(rowHeight * rows.size() + spaceBelow);
}

void ServerRows::clear() {
  rows.clear();
  list->clearList();
  list->initListHeight(0);
}

void ServerRows::light(int row) {
  for (size_t place = 0; place < rows.size(); ++place)
    rows[place].highlight->setVisible(int(place) + 1 == row);
}

int ServerRows::rowAt(Point point) const {
  for (size_t place = 0; place < rows.size(); ++place) {
    if (containsPoint(rows[place].node, point)) return int(place) + 1;
  }
  return 0;
}

}  // namespace qv::ui
