/*
 * Notes drawing calls as steps in pixels and passes the list on at the end of a frame if it
 * differs from the last one. begin() sets up the frame, the calls after it add steps in drawing
 * order, and end() compares. Clips are kept twice: as boxes here, to leave out pictures nobody
 * would see, and as steps for the one who draws. Clips, stencils and groups must be closed in
 * pairs within the frame, since the counters and the clip stack rely on it.
 */
#include "engine/listrenderer.h"

#include <cmath>

#include "engine/director.h"
#include "engine/pixels.h"
#include "engine/shader.h"
#include "engine/surfaces.h"

namespace engine {
namespace {

std::shared_ptr<const Image> whitePicture() {
  // Made once and shared, so each turned rectangle in every frame refers to the same picture.
  static const auto white = [] {
    auto image = std::make_shared<Image>(8, 8);
    std::fill(image->pixels.begin(), image->pixels.end(), uint8_t(255));
    return image;
  }();
  return white;
}

}  // namespace

void ListRenderer::begin(Color3 color) {
  // Read once here, so one mapping holds for the whole frame.
  toPixels = director().toPixels();
  density = toPixels.a;
  // The last list becomes the one to compare with, and the older one is emptied and filled again.
  std::swap(list, before);
  list.steps.clear();
  list.background = premultiplied({color.r, color.g, color.b, 255});
  groups = stencils = 0;
  groupOpen = false;
  list.shown = pixelsOf({0, 0, screenSize.width, screenSize.height}).intersection({0, 0, width, height});
  // The lowest clip is the visible part of the screen; clip() needs it there even when no node
  // clips.
  clips = {list.shown};
}

void ListRenderer::end() {
  const PixelBox changed = list.changedSince(before).intersection({0, 0, width, height});
  different = !changed.empty();
  if (different) draw(list, changed);
  // Runs in each frame, also when nothing had to be drawn.
  PixelSurface::endFrame();
}

PixelBox ListRenderer::pixelsOf(const Rect& rect) const {
  const Placed placed = place(rect, {});
  // Each edge is rounded by itself, so rectangles that touch still touch in pixels. Edges at 10.4
  // and 20.6 become 10 and 21.
  return {int(std::lround(placed.corner.x)), int(std::lround(placed.corner.y)),
          int(std::lround(placed.corner.x + placed.across.x)),
          int(std::lround(placed.corner.y + placed.down.y))};
}

Placed ListRenderer::place(const Rect& rect, const Transform& transform) const {
  const Transform toScreen = toPixels * transform;
  const auto onScreen = [&](Point point) { return toScreen.apply(point); };
  // The upper left corner, as y goes up here; `across` runs along the upper edge and `down` along
  // the left one. If y is turned over on 480 rows at scale 1, a rectangle at y 20 with height 40
  // has its corner in row 420.
  const Point corner = onScreen({rect.x, rect.y + rect.height});
  return {corner, onScreen({rect.x + rect.width, rect.y + rect.height}) - corner,
          onScreen({rect.x, rect.y}) - corner};
}

void ListRenderer::drawTexture(Texture& texture, std::span<const Quad> quads, const Transform& transform,
                               Color4 color, const std::string& shader, double blurRadius) {
  // A group fades as a whole.
  if (!groupOpen || stencils > 0) color.a = uint8_t(color.a * shaderOpacity(shader));
  if (color.a == 0 || clip().empty() || quads.empty()) return;
  // Fetched for the first quad that is in sight, then used for the rest.
  const PixelSurface* surface = nullptr;
  // Sources are given in this measure, whatever the size of the picture in pixels.
  const Size whole = texture.contentSize() * director().contentScale();
  for (const Quad& quad : quads) {
    const Placed placed = place(quad.target, transform);
    const double wide = std::hypot(placed.across.x, placed.across.y);
    const double high = std::hypot(placed.down.x, placed.down.y);
    if (wide < 0.01 || high < 0.01) continue;
    // Pictures off the screen are not even made.
    if (placed.box().intersection(clip()).empty()) continue;
    if (!surface) {
      surface = &PixelSurface::of(texture, shaderLoaded(shader) ? shader : "", blurRadius, density);
    }

    // The level for 1 serves as the measure of how many pixels the source has.
    const Image& full = *surface->levelFor(1);
    const double sourceWidth = quad.source.width * full.width / whole.width;
    const double sourceHeight = quad.source.height * full.height / whole.height;
    if (sourceWidth <= 0 || sourceHeight <= 0) continue;
    // The side that shrinks less decides: 200 by 100 pixels shown as 100 by 80 give 0.5 and 0.8,
    // so the level for 0.8 is taken.
    const auto& image = surface->levelFor(std::max(wide / sourceWidth, high / sourceHeight));
    // Carries the source over to the chosen level. If that is 100 wide for a whole of 200, a
    // source x of 40 becomes 20.
    const double scaleX = image->width / whole.width;
    const double scaleY = image->height / whole.height;
    const Rect source{quad.source.x * scaleX, quad.source.y * scaleY, quad.source.width * scaleX,
                      quad.source.height * scaleY};
    if (placed.upright()) {
      // Its edges may be moved to the next whole pixel.
      PixelBox box = placed.box();
      box = {box.left - 1, box.top - 1, box.right + 2, box.bottom + 2};
      list.steps.push_back({.kind = DrawStep::Kind::Upright,
                            .box = box,
                            .image = image,
                            .source = source,
                            .placed = placed,
                            .color = color,
                            .flipX = quad.flipX,
                            .flipY = quad.flipY,
                            .opaque = surface->opaque});
      continue;
    }
    // Clear borders cost as much as what is seen, so they are left out.
    const Rect filled{surface->filled.x * image->width, surface->filled.y * image->height,
                      surface->filled.width * image->width, surface->filled.height * image->height};
    const Rect part = source.intersection(filled);
    if (part.width <= 0 || part.height <= 0) continue;
    // How much is cut off at the start of `across`. Of a source 100 wide with 10 to 70 filled that
    // is 10, or 30 when flipped, because the right border then comes first.
    const double before = quad.flipX ? source.x + source.width - part.x - part.width : part.x - source.x;
    const double above = quad.flipY ? source.y + source.height - part.y - part.height : part.y - source.y;
    // Moves along the picture's own edges, so the part that is left stays in its place at any
    // angle.
    const Placed smaller{
        placed.corner + placed.across * (before / source.width) + placed.down * (above / source.height),
        placed.across * (part.width / source.width), placed.down * (part.height / source.height)};
    PixelBox box = smaller.box();
    box = {box.left - 2, box.top - 2, box.right + 2, box.bottom + 2};
    list.steps.push_back({.kind = DrawStep::Kind::Turned,
                          .box = box,
                          .image = image,
                          .source = part,
                          .placed = smaller,
                          .color = color,
                          .flipX = quad.flipX,
                          .flipY = quad.flipY});
  }
}

void ListRenderer::fillRect(const Rect& rect, const Transform& transform, Color4 color) {
  if (color.a == 0) return;
  const Placed placed = place(rect, transform);
  if (!placed.upright()) {
    // A picture of one colour; its border is softened like that of any other.
    PixelBox box = placed.box();
    box = {box.left - 2, box.top - 2, box.right + 2, box.bottom + 2};
    list.steps.push_back({.kind = DrawStep::Kind::Turned,
                          .box = box,
                          .image = whitePicture(),
                          .source = {0, 0, 8, 8},
                          .placed = placed,
                          .color = color});
    return;
  }
  // In a mirrored rectangle `across` points left: a corner at 50 with -20 gives the edges 30 and
  // 50.
  const double left = placed.corner.x + std::min(0.0, placed.across.x);
  const double top = placed.corner.y + std::min(0.0, placed.down.y);
  const PixelBox box{int(std::lround(left)), int(std::lround(top)),
                     int(std::lround(left + std::fabs(placed.across.x))),
                     int(std::lround(top + std::fabs(placed.down.y)))};
  if (box.intersection(clip()).empty()) return;
  list.steps.push_back({.kind = DrawStep::Kind::Fill, .box = box, .color = color});
}

void ListRenderer::pushClip(const Rect& rect) {
  const PixelBox box = pixelsOf(rect);
  // The stack holds what is left of all clips together, the step only the new box.
  clips.push_back(box.intersection(clip()));
  list.steps.push_back({.kind = DrawStep::Kind::PushClip, .box = box});
}

void ListRenderer::popClip() {
  clips.pop_back();
  list.steps.push_back({.kind = DrawStep::Kind::PopClip});
}

void ListRenderer::pushStencil(const std::function<void()>& drawStencil, double alphaThreshold) {
  list.steps.push_back({.kind = DrawStep::Kind::BeginStencil});
  // The stencil's nodes draw through this same renderer, so their steps land between the two
  // stencil steps. The count must be back down before the clipped content follows, so that groups
  // there are noted again.
  ++stencils;
  drawStencil();
  --stencils;
  list.steps.push_back({.kind = DrawStep::Kind::UseStencil, .threshold = alphaThreshold});
}

void ListRenderer::popStencil() {
  list.steps.push_back({.kind = DrawStep::Kind::PopStencil});
}

void ListRenderer::beginGroup() {
  // Counts even when nothing is noted, so that each endGroup() finds its partner. Of two nested
  // groups only the outer one writes steps.
  if (groups++ > 0 || stencils > 0) return;
  groupOpen = true;
  list.steps.push_back({.kind = DrawStep::Kind::BeginGroup});
}

void ListRenderer::endGroup(double opacity) {
  // A group begun within a stencil was never opened and must not write an end.
  if (--groups > 0 || stencils > 0 || !groupOpen) return;
  groupOpen = false;
  // Only the alpha carries the opacity, and it is clamped before it becomes a byte: 300 gives 255.
  list.steps.push_back(
      {.kind = DrawStep::Kind::EndGroup, .color = {255, 255, 255, uint8_t(std::clamp(opacity, 0.0, 255.0))}});
}

}  // namespace engine
