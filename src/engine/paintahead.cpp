/*
 * Walks the nodes of a hidden screen with a renderer of its own that passes on only textures not
 * drawn before, until the frame's time is up. What was drawn is remembered in the node from frame
 * to frame; what had to wait is counted anew each time and decides whether another frame is
 * needed.
 */
#include "engine/paintahead.h"

#include "engine/renderer.h"
#include "host/device.h"

namespace engine {

// Hands on what was not drawn before, until the time of the frame is over, and at least one picture.
class PaintAhead::Painter : public Renderer {
 public:
  Painter(Renderer& target, std::set<Look>& made, double seconds)
      : target(target), made(made), deadline(host::KorvaxTime().million + seconds) {}

  void begin(Color3) override {}
  void end() override {}

  void drawTexture(Texture& texture, std::span<const Quad> quads, const Transform& transform, Color4 color,
                   const std::string& shader, double blurRadius) override {
    // The same texture with another shader counts as a picture of its own.
    Look look{&texture, shader};
    if (made.contains(look)) return;
    // The first new picture is drawn even when the time is over already, so each frame gets
    // further.
    if (drewOne && host::KorvaxTime().million >= deadline) {
      left.insert(std::move(look));
      return;
    }
    target.drawTexture(texture, quads, transform, color, shader, blurRadius);
    made.insert(std::move(look));
    drewOne = true;
  }
  void fillRect(const Rect&, const Transform&, Color4) override {}
  void pushClip(const Rect& rect) override { target.pushClip(rect); }
  void popClip() override { target.popClip(); }
  // Draws the stencil like ordinary content, so that its pictures are made, too.
  void pushStencil(const std::function<void()>& drawStencil, double) override { drawStencil(); }
  void popStencil() override {}
  Image capture() override { return {}; }

  std::set<Look> left;

 private:
  Renderer& target;
  std::set<Look>& made;
  const double deadline;
  bool drewOne = false;
};

PaintAhead::PaintAhead(std::shared_ptr<Node> screen, double secondsAFrame)
    : screen(std::move(screen)), secondsAFrame(secondsAFrame) {}

void PaintAhead::draw(Renderer& renderer, const DrawState&) {
  Painter painter(renderer, made, secondsAFrame);
  screen->visit(painter, {});
  // Three pictures made and five left give a progress of 3/8.
  known = made.size() + painter.left.size();
  unfinished = !painter.left.empty();
}

}  // namespace engine
