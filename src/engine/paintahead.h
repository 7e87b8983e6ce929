#pragma once

#include <memory>
#include <set>
#include <string>
#include <utility>

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// Makes the pictures of a screen that is not shown yet, a few in each frame, so that it opens without a halt.
// It draws them where it stands, so it belongs behind something that covers the whole screen.
class PaintAhead : public Node {
 public:
  PaintAhead(std::shared_ptr<Node> screen, double secondsAFrame);

  // True when the last frame left pictures for another one. False again until the next frame is drawn, so
  // nobody waits for a window that draws nothing.
  bool takeUnfinished() { return std::exchange(unfinished, false); }
  // From 0 to 1.
  double progress() const { return known == 0 ? 0 : double(made.size()) / double(known); }

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

 private:
  class Painter;
  using Look = std::pair<const Texture*, std::string>;

  const std::shared_ptr<Node> screen;
  const double secondsAFrame;
  std::set<Look> made;
  size_t known = 0;
  bool unfinished = false;
};

}  // namespace engine
