#pragma once

#include "engine/clip.h"

namespace engine {

// A window upon a larger content that a finger can move. It claims the touches that begin inside without
// hiding them from others; one that scrolls a single way lets go of a finger that goes the other way.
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
  bool began(Point point);
  void moved(Point point);
  void ended();
  // The nearest offset at which the content may rest.
  Point settled(Point offset) const;
  void glide(Point offset, double seconds, bool steady);

  NodePtr inner;
  Size view;
  Direction way;
  ActionPtr gliding;
  std::optional<int> finger;
  bool dragging = false;  // the finger has moved far enough to mean it
  Point last;
  Point speed;  // of the finger, in points a frame
  long lastMove = 0;
  bool bounces = true;
};

}  // namespace engine
