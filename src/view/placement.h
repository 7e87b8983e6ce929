#pragma once

#include <vector>

#include "core/text.h"
#include "view/resources.h"

// Places nodes by their edges. Both nodes share a parent; offsets go away from the other node. A node that is
// gone gives a log line and nothing moves.
namespace qv {

Point getLeftSidePos(const NodePtr& node, double offset = 0);
Point getRightSidePos(const NodePtr& node, double offset = 0);
Point getBottomPos(const NodePtr& node, double offset = 0);
Point getTopSidePos(const NodePtr& node, double offset = 0);
void left2Point(const NodePtr& node, Point point, double offset = 0);
void right2Point(const NodePtr& node, Point point, double offset = 0);
void below2Point(const NodePtr& node, Point point, double offset = 0);
void above2Point(const NodePtr& node, Point point, double offset = 0);
void left2(const NodePtr& node, const NodePtr& refer, double offset = 0);
void right2(const NodePtr& node, const NodePtr& refer, double offset = 0);
void below2(const NodePtr& node, const NodePtr& refer, double offset = 0);
void above2(const NodePtr& node, const NodePtr& refer, double offset = 0);

Point getCenterPos(const NodePtr& node);
// Changes the anchor and keeps an unscaled node where it stands.
void setNodeAnchor(const NodePtr& node, Point anchor);
// Scales the node to a size; a side of 0 is left alone.
void fixNodeSize(const NodePtr& node, Size size);
void scaleNodeByWidth(const NodePtr& node, double width);
// Only when it is wider. A label keeps this room for every later text.
void shrinkNodeToWidth(const NodePtr& node, double width);
// Labels of one size, for words side by side: as large as the longest may be.
void shrinkAlike(const std::vector<NodePtr>& labels, double width);
// Words on a button keep clear of its rim.
void fitCaption(const NodePtr& caption, double buttonWidth);
void scaleNodeByHeight(const NodePtr& node, double height);
// Moves a node that stands on the screen itself by as little as it takes to see all of it.
void keepOnScreen(const NodePtr& node);
// Keeps what the shape of the window would cut off whole, wherever it belongs, also when that changes.
void keepInWindow(const NodePtr& node);
// The widths of all nodes together, and the heights.
Size sumNodeSize(const std::vector<NodePtr>& nodes);

// A node with the gap before it.
struct Placed {
  NodePtr node;
  double offset = 0;
};
struct ArrangeSettings {
  double fix_width = 0;
  double fix_height = 0;
  double height = 0;  // of the row; 0 takes that of the first node
  // Of the whole row; 0 takes any. The labels in a longer one shrink, the pictures between them stay.
  double max_width = 0;
};
// A row, and a column that hangs from its top edge.
std::shared_ptr<Sprite> horizontalArrange(const std::vector<Placed>& nodes,
                                          const ArrangeSettings& settings = {});
std::shared_ptr<Sprite> verticalArrange(const std::vector<Placed>& nodes,
                                        const ArrangeSettings& settings = {});

// A sentence as a row of words, with its values in a color of their own.
struct SentenceLook {
  double size = 16;
  Color3 words, values;
  double room = 0;  // a longer row shrinks; 0 takes any
};
std::shared_ptr<Sprite> sentenceRow(const std::vector<SentencePart>& sentence, const SentenceLook& look);

}  // namespace qv
