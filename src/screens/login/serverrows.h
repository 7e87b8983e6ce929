#pragma once

#include <vector>

#include "ui/draglist.h"

namespace qv::ui {

// The scrolling list of the game servers: a row for each, with a light behind the one under the finger.
class ServerRows {
 public:
  static constexpr double rowHeight = 42;

  // A text of a row: where it stands, how wide it may get, and its colour.
  struct Text {
    std::string text;
    double x = 0;
    double anchor = 0;  // 0 at its left end, 1 at its right one
    double maxWidth = 0;
  };

  // A row is known by its place from 1.
  ServerRows(const NodePtr& container, const DragListInfo& info);

  void addRow(const std::vector<Text>& texts, Color3 color);
  void clear();
  // Lights one row alone; 0 puts all lights out.
  void light(int row);
  // The row at a point of the screen, or 0.
  int rowAt(Point point) const;

  const std::shared_ptr<DragList> list;

 private:
  struct Row {
    NodePtr node;
    NodePtr highlight;
  };
  std::vector<Row> rows;
};

}  // namespace qv::ui
