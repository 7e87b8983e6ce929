#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/controllers/button.h"
#include "ui/controllers/superlink.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

class PanelLogic;

// What fills a marked element of a row: a text, a picture path, a markup, or a node that was made for it.
struct ListValue {
  ListValue() = default;
  ListValue(Value data) : data(std::move(data)) {}
  ListValue(const char* text) : data(text) {}
  ListValue(std::string text) : data(std::move(text)) {}
  ListValue(double number) : data(number) {}
  ListValue(int number) : data(number) {}
  ListValue(NodePtr node) : node(std::move(node)) {}
  template <typename Kind>
  ListValue(std::shared_ptr<Kind> node) : node(std::move(node)) {}

  Value data;
  NodePtr node;
};

// One row of a list view: its nodes and controls by name, and whatever the screen wants to remember of it.
class ListRow : public ControlHost {
 public:
  void addControl(const ControlPtr& control, const Element& element) override;

  NodeTable controllers;
  NodePtr itemNode;
  Value extraData;
  Size size;
  int index = 1;

 private:
  friend class ListView;
  bool touch(const Touch& touch);
  void cancelTouch();
  void addText(const ControlPtr& text);
  ControlPtr touchedControl(Point point) const;
  void setIndex(int index);

  const PanelLogic* panelLogic = nullptr;
  std::vector<ControlPtr> buttonList;
  ControlPtr activeController;
};

// A list whose rows are filled from values: the layout describes a row, marks its slots with `listData`, and
// a screen adds rows with the values in that order. Rows stand in one or more columns, the newest last, or
// first in the mode "up".
class ListView : public Control {
 public:
  // The row, where the finger is, and the row's place from 1 (0 for none).
  using RowHandler = std::function<void(ListRow& row, Point point, int index)>;

  ListView(const Element& element, const NodePtr& parent);

  void setPanelLogic(const PanelLogic* logic) { panelLogic = logic; }
  void setHandler(RowHandler click, RowHandler press = {}, RowHandler release = {}, RowHandler move = {});

  // `arrange` places what depends on how large the values have become.
  ListRow& addItem(const std::vector<ListValue>& values, const Value& extraData = {},
                   const std::function<void(ListRow&)>& arrange = {});
  void removeItem(int index);
  void clear();
  // Later rows use the template itemConfig2, itemConfig3...; 0 goes back to the first.
  void changeItemConfig(int number) { itemConfigIndex = number; }
  void setMaxItem(int count) { maxItem = count; }

  // The row at a place from 1, or nullptr.
  ListRow* getListData(int index) const;
  int getListDataNum() const { return static_cast<int>(rows.size()); }
  bool isEmpty() const { return rows.empty(); }

  void setVisible(bool visible);
  bool touch(const Touch& touch) override;
  bool isContainPoint(Point) const override { return false; }
  NodePtr node() const override { return dragList; }
  void cancelTouch() override;

  const std::shared_ptr<DragList> dragList;

 private:
  const NodeList& itemConfig() const;
  void fillRow(ListRow& row, const NodeList& rowTemplate, const std::vector<ListValue>& values);
  void fillElement(ListRow& row, const Element& element, const ListValue& value);
  Size measure(const ListRow& row) const;
  void placeNewRow();
  void moveRows(int from, int to, double up);
  std::shared_ptr<ListRow> rowNumber(int index) const;
  bool began(const Touch& touch);
  void ended(Point point);
  void releaseRow();
  int rowAt(Point point) const;

  Element element;
  std::weak_ptr<Node> panelLayer;
  const PanelLogic* panelLogic = nullptr;
  RowHandler handler, downhandler, uphandler, movehandler;
  // Shared, since a handler may remove the row that it was called for.
  std::vector<std::shared_ptr<ListRow>> rows;
  int colNum = 1;
  double itemWidthInner = 3, itemHeightInner = 5;
  Point anchor{0, 1};
  bool newestFirst = false;
  int maxItem = 0;
  bool selfDealMessage = false;
  bool newClickFunc = false;
  int itemConfigIndex = 0;
  int activeIndex = 0;
  Point lastTouch;
  bool visible = true;
  // Where the next item goes in the row that is still open.
  double currentWidth = 0, currentHeight = 0, currentMaxHeight = 0;
};

}  // namespace qv::ui
