#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/controllers/superlink.h"
#include "view/resources.h"

namespace qv::ui {

// A line of mixed content from a markup text. Only segments count, and "<>" ends a line:
//
//     <text|style|string|width>  <sprite|picture|scale>  <artnum|digits|number>  <item|id|scale|amount>
//     <link|type|content>
//
// Text that other people wrote goes through `escapeMarkup` first.
class RichText : public Control {
 public:
  RichText();

  void setString(const std::string& markup, const Value& extraData = {});
  // Centres the line on the position at the next layout.
  void setMiddle(bool middle) { this->middle = middle; }
  void setAnchor(Point anchor) { this->anchor = anchor; }
  void setPosition(Point position);
  Size getSize() const { return size; }
  // Shrinks what stands there now to that width, if it is wider.
  void fitWidth(double width);

  NodePtr node() const override { return rootNode; }
  // Its link is all that can be touched.
  bool touch(const Touch& touch) override { return link && link->touch(touch); }
  bool isContainPoint(Point point) const override { return link && link->isContainPoint(point); }
  void cancelTouch() override {
    if (link) link->cancelTouch();
  }
  std::optional<Rect> getControllerSize() const override;

  // Makes the icon of an item, with its amount when that is above 0; filled in by the item widgets.
  static std::function<NodePtr(int itemId, int amount)>& itemIcon();

 private:
  struct Piece {
    NodePtr node;
    Size size;
  };
  Piece makePiece(const std::vector<std::string>& fields, const std::string& segment, const Value& extraData);

  NodePtr rootNode;
  std::shared_ptr<SuperLink> link;
  std::optional<Point> position;
  Point anchor{0, 0.5};
  Size size;
  bool middle = false;
};

// The text with "<", ">" and "|" in their full-width forms, so that it cannot become markup.
std::string escapeMarkup(std::string_view text);

// A markup that came from another player, confined to its text, link and break segments: few of them, with
// not too many words in lines that are neither very narrow nor very wide.
std::string confineMarkup(std::string_view markup);

}  // namespace qv::ui
