/*
 * Opens a window with a draggable list whose full length is set from the count of records, then
 * lets an update handler add the rows through the derived class's createRow until each record has
 * one.
 */
#include "screens/mines/rowboard.h"

#include "ui/layout/readnode.h"

namespace qv::ui {

RowBoard::RowBoard(const std::string& identity, const Rows& rows, std::vector<Message> records)
    : PopWindow(identity, {.zooms = false}), records(std::move(records)), rows(rows) {
  constexpr double barEnds = 10;
  editorui(nodeList("mines", identity), ui, container);
  leaveBy({"close_button", -1}, [this] { destroy({}, true); });
  DragListInfo info{.cliprect = rows.area, .rect = rows.shades, .noshade = !rows.shades};
  info.bar = ScrollBarInfo{.bglen = rows.area.height - barEnds,
                           .bgpos = {rows.area.x + rows.barShift, rows.area.y + rows.area.height / 2}};
  draglist = DragList::create(info, container, 5);
  // Read through this->, since the parameter of the same name has been moved from.
  draglist->initListHeight(rows.height * static_cast<double>(this->records.size()) + rows.margin);
  updateUntil("createRows", [this](double) {
    // True ends the handler; an empty list is done at the first call.
    if (built == this->records.size()) return true;
    const Message& record = this->records[built];
    auto row = make<Node>();
    draglist->addItem(
        row, Point{this->rows.first.x, this->rows.first.y - this->rows.height * static_cast<double>(built)});
    // The row was placed with built still counting from 0; the increment here makes the number
    // start at 1.
    createRow(record, ++built, row);
    return false;
  });
}

void RowBoard::registerRowButton(const std::string& key, const NodeTable& names, const std::string& name,
                                 std::function<void()> clickHandler) {
  names[name]->setName(key);
  onTap(key, std::move(clickHandler),
        {.button = names[name],
         .press = names[name + "_press"],
         .cliprect = draglist->getTouchArea(),
         .mcpMode = true});
}

}  // namespace qv::ui
