#pragma once

#include "core/message.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A board over the mines with a list of records. It gets one row a frame, so that a long list opens at once.
class RowBoard : public PopWindow {
 protected:
  struct Rows {
    Rect area;                   // in which they can be seen
    std::optional<Rect> shades;  // at whose ends it gets dark, if anywhere
    Point first;                 // the lower left corner of the first one
    double height;               // of each
    double margin;               // below the last one
    double barShift;             // of the scroll bar, from the left edge
  };
  // The layout has a button "close_button".
  RowBoard(const std::string& identity, const Rows& rows, std::vector<Message> records);

  // Builds the row of a record, which is counted from 1.
  virtual void createRow(const Message& record, size_t number, const NodePtr& row) = 0;
  // A button in a row, which counts only where it can be seen, and not at the end of a drag.
  void registerRowButton(const std::string& key, const NodeTable& names, const std::string& name,
                         std::function<void()> clickHandler);

  std::shared_ptr<DragList> draglist;

  const std::vector<Message> records;

 private:
  const Rows rows;
  size_t built = 0;
};

}  // namespace qv::ui
