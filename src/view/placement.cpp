/*
 * Works out positions for nodes in their parent's space from position, anchor, content size and
 * own scale, and shrinks or scales nodes to fit a room. The getters turn a node into a point
 * beside it, the functions ending in 2Point set another node against a point, and left2 and its
 * kin chain the two. The arranging functions build on these: a child gets its anchor and size
 * first, then its place against the child before it. Nothing is remembered between calls, except
 * that the callback of keepInWindow holds the place its node was last meant to have.
 */
#include "view/placement.h"

#include <algorithm>

#include "engine/director.h"
#include "engine/font.h"
#include "host/log.h"
#include "view/geometry.h"

namespace qv {

namespace {

// What places a node in its parent's space, by its own scale.
struct Box {
  // Reads the node without a check, so it must exist. The values are a snapshot: after a node is
  // scaled or moved, a new Box is needed.
  explicit Box(const NodePtr& node)
      : position(node->position()),
        anchor(node->anchor()),
        width(node->contentSize().width * node->scaleX()),
        height(node->contentSize().height * node->scaleY()) {}
  Point position, anchor;
  double width, height;
};

// False, with a line in the log, for a node that is gone.
bool valid(const NodePtr& node, const char* operation) {
  if (!node) host::KorvaxLog(std::string(operation) + " : invalid node");
  return node != nullptr;
}

std::shared_ptr<Sprite> container() {
  auto node = make<Sprite>();
  node->setCascadeOpacity(true);
  return node;
}

// Shrinks the labels of a row by the same share until all of it has room. Where they would become too small
// to read, only the longest one gives way further: a name between the words around it.
void shrinkLabels(const std::vector<Placed>& row, double width) {
  // From here on width is the room still left: every length is taken from it, and every gap but
  // that of the first node, which horizontalArrange does not use either. A negative rest is what
  // the row has too much.
  double words = 0, smallestShare = 0;
  std::shared_ptr<Label> longest;
  for (const auto& [node, offset] : row) {
    const double length = Box(node).width;
    if (const auto label = std::dynamic_pointer_cast<Label>(node)) {
      words += length;
      // The label with the smallest font sets the limit for all, since they shrink by one share.
      smallestShare = std::max(smallestShare, engine::readableSize / label->fontSize());
      if (!longest || length > Box(longest).width) longest = label;
    }
    width -= length;
    if (node != row.front().node) width -= offset;
  }
  // Without labels nothing can give way, and the division below would be by zero.
  if (width >= 0 || words == 0) return;
  // With room for 100, labels of 80 and 40 and a gap of 10, width is -30 and words is 120, so the
  // share is 0.75: 60 + 30 + 10 = 100. The limit is capped at 1, so a font already below the
  // readable size is not made larger.
  const double share = std::max(1 + width / words, std::min(smallestShare, 1.0));
  // What the limit keeps the labels from giving up. If it is 0.9 in the example above, they come
  // to 72 and 36, and 18 is still missing.
  const double missing = words * share - (words + width);
  for (const auto& [node, offset] : row) {
    if (!std::dynamic_pointer_cast<Label>(node)) continue;
    const double length = Box(node).width * share;
    // The longest label takes all that is missing, here 72 - 18 = 54, but keeps at least a tenth
    // of its shrunken length, so the row can stay too long in an extreme case.
    shrinkNodeToWidth(node, node == longest ? std::max(length - missing, length / 10) : length);
  }
}

}  // namespace

// The height of the point is that of the anchor, not of the middle. At x 100 with anchor 0.5,
// width 40 and offset 5, the point lies at x 75.
Point getLeftSidePos(const NodePtr& node, double offset) {
  if (!valid(node, "getLeftSidePos")) return {};
  Box box(node);
  return {box.position.x - box.anchor.x * box.width - offset, box.position.y};
}

Point getRightSidePos(const NodePtr& node, double offset) {
  if (!valid(node, "getRightSidePos")) return {};
  Box box(node);
  return {box.position.x + (1 - box.anchor.x) * box.width + offset, box.position.y};
}

Point getBottomPos(const NodePtr& node, double offset) {
  if (!valid(node, "getBottomPos")) return {};
  Box box(node);
  return {box.position.x, box.position.y - box.anchor.y * box.height - offset};
}

Point getTopSidePos(const NodePtr& node, double offset) {
  if (!valid(node, "getTopSidePos")) return {};
  Box box(node);
  return {box.position.x, box.position.y + box.anchor.y * box.height + offset};
}

// Puts the right edge at the point, less the offset: a node 40 wide with anchor 0.25 has 30 to the
// right of its anchor, so it stands 30 further left. Its y becomes that of the point.
void left2Point(const NodePtr& node, Point point, double offset) {
  if (!valid(node, "left2Point")) return;
  Box box(node);
  node->setPosition(point.x - box.width * (1 - box.anchor.x) - offset, point.y);
}

void right2Point(const NodePtr& node, Point point, double offset) {
  if (!valid(node, "right2Point")) return;
  Box box(node);
  node->setPosition(point.x + box.width * box.anchor.x + offset, point.y);
}

// The top edge comes to the point, less the offset. The x is taken over as it is, so two nodes
// line up on their left edges only if both have an anchor x of 0.
void below2Point(const NodePtr& node, Point point, double offset) {
  if (!valid(node, "below2Point")) return;
  Box box(node);
  node->setPosition(point.x, point.y - box.height * (1 - box.anchor.y) - offset);
}

void above2Point(const NodePtr& node, Point point, double offset) {
  if (!valid(node, "above2Point")) return;
  Box box(node);
  node->setPosition(point.x, point.y + box.height * box.anchor.y + offset);
}

// Both nodes are checked first, because the getter answers the origin for a missing one and the
// node would jump there. The log names the getter for a missing refer.
void left2(const NodePtr& node, const NodePtr& refer, double offset) {
  if (valid(node, "left2") && valid(refer, "getLeftSidePos")) left2Point(node, getLeftSidePos(refer), offset);
}

void right2(const NodePtr& node, const NodePtr& refer, double offset) {
  if (valid(node, "right2") && valid(refer, "getRightSidePos")) {
    right2Point(node, getRightSidePos(refer), offset);
  }
}

void below2(const NodePtr& node, const NodePtr& refer, double offset) {
  if (valid(node, "below2") && valid(refer, "getBottomPos")) below2Point(node, getBottomPos(refer), offset);
}

void above2(const NodePtr& node, const NodePtr& refer, double offset) {
  if (valid(node, "above2") && valid(refer, "getTopSidePos")) above2Point(node, getTopSidePos(refer), offset);
}

// In the node's own unscaled space, so it suits a child of the node, not a sibling.
Point getCenterPos(const NodePtr& node) {
  if (!valid(node, "getCenterPos")) return {};
  return {node->contentSize().width / 2, node->contentSize().height / 2};
}

void setNodeAnchor(const NodePtr& node, Point anchor) {
  if (!node) return;
  Size size = node->contentSize();
  Point before = node->anchor();
  // The anchor point moves by the change of anchor times the size: from 0.5 to 0, a node 100 wide
  // gets an x smaller by 50, and its left edge stays.
  node->setPosition(node->position().x - size.width * (before.x - anchor.x),
                    node->position().y - size.height * (before.y - anchor.y));
  node->setAnchor(anchor);
}

void fixNodeSize(const NodePtr& node, Size size) {
  if (!node) return;
  Size present = node->contentSize();
  // Sets the scale outright, whatever it was: a node with a content width of 40 fixed to 20 gets
  // 0.5. A side without content keeps its scale, which avoids a division by zero.
  node->setScale(size.width > 0 && present.width > 0 ? size.width / present.width : node->scaleX(),
                 size.height > 0 && present.height > 0 ? size.height / present.height : node->scaleY());
}

void scaleNodeByWidth(const NodePtr& node, double width) {
  if (node && node->contentSize().width > 0) node->setScale(width / node->contentSize().width);
}

void shrinkNodeToWidth(const NodePtr& node, double width) {
  if (!node) return;
  auto label = std::dynamic_pointer_cast<Label>(node);
  if (label && label->dimensions().width == 0) {
    // The room counts in the label's own units, before its scale: a width of 60 at scale 0.5 is a
    // room of 120. The height of the room is kept.
    label->setRoom({width / label->scaleX(), label->room().height});
  } else if (node->contentSize().width > width) {
    scaleNodeByWidth(node, width);
  }
}

void shrinkAlike(const std::vector<NodePtr>& labels, double width) {
  // Starting at the given width makes the factor below 1 when all labels fit. For a width of 100,
  // labels of 120 and 60 come to 100 and 50.
  double longest = width;
  for (const NodePtr& label : labels) longest = std::max(longest, Box(label).width);
  for (const NodePtr& label : labels) shrinkNodeToWidth(label, Box(label).width * width / longest);
}

void fitCaption(const NodePtr& caption, double buttonWidth) {
  constexpr double widestRims = 30, rimsShare = 0.18;
  // A button 100 wide loses 18 and leaves 82; one 200 wide would lose 36, but the cap makes it 30
  // and leaves 170.
  shrinkNodeToWidth(caption, buttonWidth - std::min(widestRims, buttonWidth * rimsShare));
}

void scaleNodeByHeight(const NodePtr& node, double height) {
  if (node && node->contentSize().height > 0) node->setScale(height / node->contentSize().height);
}

void keepOnScreen(const NodePtr& node) {
  if (!node) return;
  const Box box(node);
  const DisplayVertex edges = getDisplayVertex();
  const auto within = [](double place, double anchor, double length, double low, double high) {
    // The least and greatest place of the anchor that show the whole length. Between 0 and 800, a
    // node 100 wide with anchor 0.5 may stand from 50 to 750. For one longer than the screen the
    // upper limit is raised to the lower, as std::clamp needs them in order, and it then starts at
    // the left or bottom edge.
    const double least = low + anchor * length;
    return std::clamp(place, least, std::max(least, high - (1 - anchor) * length));
  };
  node->setPosition(within(box.position.x, box.anchor.x, box.width, edges.left, edges.right),
                    within(box.position.y, box.anchor.y, box.height, edges.bottom, edges.top));
}

void keepInWindow(const NodePtr& node) {
  if (!node) return;
  // The callback owns two positions: place is where the node is meant to be, kept is where the
  // callback last left it. A difference between kept and the present position shows that other
  // code has moved the node.
  engine::director().followWindow(node, [place = node->position(),
                                         kept = node->position()](Node& held) mutable {
    if (held.position() != kept) place = held.position();  // it has been moved since
    // Each run starts from the meant place, so shifts for earlier window shapes do not add up. If
    // the parent's scale is 0 on an axis, the node stays here.
    held.setPosition(place);
    const engine::Transform above = held.parent() ? held.parent()->toWorld() : engine::Transform();
    const Box box(held.shared_from_this());
    const Point low = above.apply({place.x - box.anchor.x * box.width, place.y - box.anchor.y * box.height});
    const Point high = low + Point{above.a * box.width, above.d * box.height};
    const DisplayVertex edges = getDisplayVertex();
    const Point cropped = engine::director().visibleOrigin();
    // What lies further out than the window has cut off waits there for its time.
    const auto way = [](double low, double high, double first, double last, double cropped) {
      if (low < first && high > last) return 0.0;  // wider than the window
      // With edges at 40 and 760 and 40 cropped, a node from 20 to 120 moves by 20. One from -100
      // to 0 would need 140, more than was cropped, and stays outside.
      const double way = low < first ? first - low : high > last ? last - high : 0;
      return std::abs(way) <= cropped ? way : 0;
    };
    if (above.a != 0 && above.d != 0)
      held.setPosition(place.x + way(low.x, high.x, edges.left, edges.right, cropped.x) / above.a,
                       place.y + way(low.y, high.y, edges.bottom, edges.top, cropped.y) / above.d);
    kept = held.position();
  });
}

Size sumNodeSize(const std::vector<NodePtr>& nodes) {
  Size sum;
  for (const NodePtr& node : nodes) {
    sum.width += Box(node).width;
    sum.height += Box(node).height;
  }
  return sum;
}

std::shared_ptr<Sprite> horizontalArrange(const std::vector<Placed>& nodes, const ArrangeSettings& settings) {
  auto row = container();
  if (nodes.empty()) return row;
  const NodePtr& first = nodes.front().node;
  // Read before labels shrink and sizes are fixed, so neither changes the height of the row.
  double height = settings.height > 0
                      ? settings.height
                      : first->contentSize().height * std::min(first->scaleX(), first->scaleY());
  if (settings.max_width > 0) shrinkLabels(nodes, settings.max_width);
  double width = 0;
  NodePtr before;
  for (const auto& [node, offset] : nodes) {
    row->addChild(node);
    node->setAnchor(0, 0.5);
    // The size must be final before the next node is placed, because that one starts at this one's
    // right edge. Widths of 30 and 50 with an offset of 4 put the second at x 34 and make the row
    // 84 wide. Each takes over the y of the one before, so all are centered on half the height.
    fixNodeSize(node, {settings.fix_width, settings.fix_height});
    if (before) {
      right2(node, before, offset);
      width += offset;
    } else {
      node->setPosition(0, height / 2);
    }
    width += Box(node).width;
    before = node;
  }
  row->setContentSize({width, height});
  return row;
}

// The height and max_width of the settings are not used here.
std::shared_ptr<Sprite> verticalArrange(const std::vector<Placed>& nodes, const ArrangeSettings& settings) {
  auto column = container();
  double width = 0;
  double height = 0;
  NodePtr before;
  for (const auto& [node, offset] : nodes) {
    column->addChild(node);
    node->setAnchor(0, 1);
    fixNodeSize(node, {settings.fix_width, settings.fix_height});
    if (before) {
      below2(node, before, offset);
      height += offset;
    } else {
      node->setPosition(0, 0);
    }
    width = std::max(width, node->contentSize().width);
    height += Box(node).height;
    before = node;
  }
  auto outer = container();
  outer->setContentSize({width, height});
  column->setAnchor(0, 0);
  // The children hang below y 0 of the column, so it is lifted by the whole height. With heights
  // of 20 and 30 and an offset of 5, the second top is at -25 and the bottom at -55; lifted by 55,
  // the bottom comes to 0.
  column->setPosition(0, height);
  outer->addChild(column);
  return outer;
}

std::shared_ptr<Sprite> sentenceRow(const std::vector<SentencePart>& sentence, const SentenceLook& look) {
  std::vector<Placed> parts;
  for (const SentencePart& part : sentence) {
    const Color3 color = part.isValue ? look.values : look.words;
    // Made without a parent, as the row adds it. No offset is given, so gaps between words must
    // come from spaces in the texts.
    parts.push_back({addText(nullptr, part.text, {}, {.size = look.size, .color = color})});
  }
  return horizontalArrange(parts, {.max_width = look.room});
}

}  // namespace qv
