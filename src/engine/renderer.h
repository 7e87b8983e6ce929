#pragma once

#include <functional>
#include <span>
#include <string>

#include "engine/geometry.h"
#include "engine/texture.h"

namespace engine {

// How a picture is put on the screen.
struct Quad {
  Rect source;  // in pixels of the texture, from its upper left
  Rect target;  // in points of the node's space
  bool flipX = false;
  bool flipY = false;
};

// Draws one frame. Nodes hand over quads with the transform to the screen. Headless runs have none.
class Renderer {
 public:
  virtual ~Renderer() = default;

  virtual void begin(Color3 background) = 0;
  virtual void end() = 0;

  // Pieces of one texture in one colour, opacity included, through a named shader look.
  virtual void drawTexture(Texture& texture, std::span<const Quad> quads, const Transform& transform,
                           Color4 color, const std::string& shader = "", double blurRadius = 0) = 0;
  virtual void fillRect(const Rect& rect, const Transform& transform, Color4 color) = 0;

  // Clip rectangles in points of the screen; they intersect.
  virtual void pushClip(const Rect& rect) = 0;
  virtual void popClip() = 0;

  // Between begin and end of a stencil, everything is drawn only where the stencil is more opaque than the
  // threshold. The stencil itself is drawn by the given function.
  virtual void pushStencil(const std::function<void()>& drawStencil, double alphaThreshold) = 0;
  virtual void popStencil() = 0;

  // What is drawn between the two is one picture that fades as a whole: parts behind others do not shine
  // through.
  virtual void beginGroup() {}
  virtual void endGroup(double /*opacity*/) {}

  // The last frame as pixels.
  virtual Image capture() = 0;
};

}  // namespace engine
