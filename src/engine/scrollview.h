#pragma once

#include "engine/clip.h"

namespace engine {

// A window upon a larger content that a finger can move.
class ScrollView : public ClipLayer {
 public:
  enum class Direction { Horizontal, Vertical, Both };

  ScrollView(Size view, NodePtr content = nullptr, Direction direction = Direction::Both);

  const NodePtr& content() const { return inner; }
  void setContent(NodePtr content);
  void setContentExtent(Size size);
  Size contentExtent() const;
  Size viewSize() const { return view; }
  void setDirection(Direction direction) { way = direction; }
  void setBounce(bool bounce) { bounces = bounce; }

  // Where the content's lower left corner stands in the view. Set by code it may lie outside.
  Point offset() const;
  void setOffset(Point offset);
  // At a steady speed.
  void setOffset(Point offset, double seconds);

 private:
  bool onTouch(const Touch& touch);
  Point settled(Point offset) const;

  NodePtr inner;
  Size view;
  Direction way;
  Point last;
  Point speed;
  bool dragging = false;
  bool bounces = true;
};

}  // namespace engine
