/*
 * Draws a list of steps through an SDL renderer, with colours multiplied by their opacity. draw()
 * sets up the screen and hands the steps to take(), which turns pictures and fills into quads that
 * addQuad() gathers while the texture stays the same. Stencils and groups are first drawn on
 * sheets, textures that use the same pixel coordinates as the screen, and then laid on what lies
 * below. Clips, open sheets and stencils are stacks, so steps that open and close them must be
 * balanced. Gathered quads belong to the current target and clip, so flush() must come before
 * either changes.
 */
#include "engine/cardrenderer.h"

#include <SDL.h>

#include <array>
#include <cmath>

namespace engine {
namespace {

// Clear pixels around each picture on the card.
constexpr int border = 1;
// A picture that was not drawn for so many frames leaves the card.
constexpr long idleFrames = 300;
// SDL keeps something for each size of a sheet as long as it runs, so there are few sizes.
constexpr int sheetStep = 512;

// The values are places in the array in modeOf(), so both must keep the same order.
enum Blending {
  Over,      // lays colours over others
  Add,       // brightens, up to full
  TakeAway,  // darkens, down to nothing
  Mask,      // leaves of what is there only the share of what comes
  Replace
};

SDL_BlendMode modeOf(int blending) {
  // Colour and opacity get the same factors, which is right only for colours already multiplied by
  // their opacity.
  const auto alike = [](SDL_BlendFactor source, SDL_BlendFactor target, SDL_BlendOperation operation) {
    return SDL_ComposeCustomBlendMode(source, target, operation, source, target, operation);
  };
  static const std::array<SDL_BlendMode, 5> modes{
      alike(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD),
      alike(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD),
      alike(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_REV_SUBTRACT),
      alike(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD), SDL_BLENDMODE_NONE};
  return modes[size_t(blending)];
}

// A colour multiplied by its opacity.
SDL_Color inkOf(Color4 color) {
  // Adding 127 rounds to the nearest value: 200 at opacity 128 gives 25727 / 255, so 100.
  const auto part = [&](int channel) { return Uint8((channel * color.a + 127) / 255); };
  return {part(color.r), part(color.g), part(color.b), color.a};
}

// Right and bottom lie just outside the box: from 10 to 30 is a width of 20.
SDL_Rect rectOf(const PixelBox& box) {
  return {box.left, box.top, box.right - box.left, box.bottom - box.top};
}

// What is drawn on the sheet that the step opens, before the other kind of step closes it.
PixelBox extentOf(const DrawList& list, size_t number, DrawStep::Kind closes) {
  const DrawStep::Kind opens = list.steps[number].kind;
  PixelBox box;
  int depth = 0;
  // Depth counts sheets of the same kind opened in between, so that their closing steps do not end
  // the search. What is drawn on those inner sheets counts too, and clips are ignored, so the box
  // may be larger than what will show.
  for (size_t i = number + 1; i < list.steps.size(); ++i) {
    const DrawStep& next = list.steps[i];
    if (next.kind == closes && depth-- == 0) break;
    if (next.kind == opens) ++depth;
    // Relies on the kinds that draw standing before the others in the enum, with Fill as the last
    // of them.
    if (next.kind <= DrawStep::Kind::Fill) box = box.united(next.box);
  }
  return box;
}

}  // namespace

CardRenderer::CardRenderer(SDL_Renderer* card, int width, int height)
    : ListRenderer(width, height), card(card) {
  // The cards that cannot blend like this say so at once.
  SDL_Texture* const sheet = borrowSheet();
  for (const int blending : {Over, Add, TakeAway, Mask})
    check(SDL_SetTextureBlendMode(sheet, modeOf(blending)));
  spare.push_back(sheet);
}

// The textures belong to the renderer, which is not destroyed here and has to outlive this object.
CardRenderer::~CardRenderer() {
  for (const auto& [image, kept] : textures) SDL_DestroyTexture(kept.texture);
  for (SDL_Texture* const sheet : spare) SDL_DestroyTexture(sheet);
}

void CardRenderer::draw(const DrawList& list, const PixelBox&) {
  ++frame;
  clips = {list.shown};
  SDL_SetRenderTarget(card, nullptr);
  check(SDL_SetRenderDrawColor(card, 0, 0, 0, 255));
  // Clearing ignores the clip, so everything outside the shown part turns black, while the
  // background fills the shown part alone.
  check(SDL_RenderClear(card));
  target();
  // The lowest byte is red: 0x332211 gives red 0x11, green 0x22 and blue 0x33.
  const auto channel = [&](int shift) { return Uint8(list.background >> shift); };
  SDL_SetRenderDrawBlendMode(card, SDL_BLENDMODE_NONE);
  SDL_SetRenderDrawColor(card, channel(0), channel(8), channel(16), 255);
  const SDL_Rect shown = rectOf(list.shown);
  check(SDL_RenderFillRect(card, &shown));
  for (size_t number = 0; number < list.steps.size(); ++number) take(list, number);
  flush();
  // SDL hands over only now, and a card that is lost says so.
  check(SDL_RenderFlush(card));
  // Comes after the flush, so that no gathered quad still needs a texture that is destroyed here.
  collect();
}

void CardRenderer::take(const DrawList& list, size_t number) {
  using Kind = DrawStep::Kind;
  const DrawStep& step = list.steps[number];
  // Only steps that draw may be skipped. The others change the stacks and have to run even when
  // nothing of them shows.
  if (step.kind <= Kind::Fill && step.box.intersection(clips.back()).empty()) return;
  switch (step.kind) {
    case Kind::Upright:
      return drawUpright(step);
    case Kind::Turned:
      return drawTurned(step);
    case Kind::Fill:
      return drawFill(step);
    case Kind::PushClip:
      flush();
      clips.push_back(step.box.intersection(clips.back()));
      target();
      return;
    case Kind::PopClip:
      flush();
      clips.pop_back();
      target();
      return;
    case Kind::BeginStencil:
      // The sheet is no larger than the current clip, because openSheet() clears it through that
      // clip.
      openSheet(extentOf(list, number, Kind::UseStencil).intersection(clips.back()));
      return;
    case Kind::UseStencil: {
      Sheet shape = closeSheet();
      sharpen(shape, step.threshold);
      // From here until PopStencil the content goes on a second sheet, clipped to the box of the
      // shape. The clip is pushed first because openSheet() applies the last one.
      clips.push_back(shape.box);
      openSheet(shape.box);
      stencils.push_back(shape);
      return;
    }
    case Kind::PopStencil: {
      const Sheet shape = stencils.back();
      stencils.pop_back();
      // The last quads of the content must be on its sheet before the shape is laid over it, or
      // they would escape the mask. The content is then multiplied by the shape's opacity, and
      // goes to the target below only after the outer clip is back.
      flush();
      lay(shape, Mask);
      const Sheet content = closeSheet();
      clips.pop_back();
      target();
      lay(content, Over);
      returnSheet(content);
      returnSheet(shape);
      return;
    }
    case Kind::BeginGroup:
      openSheet(extentOf(list, number, Kind::EndGroup).intersection(clips.back()));
      return;
    case Kind::EndGroup: {
      // Opacity is applied to the finished group, so pieces that overlap in it do not show through
      // each other as they would if each were faded alone.
      const Sheet group = closeSheet();
      lay(group, Over, step.color.a / 255.0);
      returnSheet(group);
      return;
    }
  }
}

void CardRenderer::drawFill(const DrawStep& step) {
  const auto [left, top, right, bottom] = step.box;
  const Point box[4] = {{double(left), double(top)},
                        {double(right), double(top)},
                        {double(right), double(bottom)},
                        {double(left), double(bottom)}};
  addQuad(nullptr, box, box, step.color);
}

void CardRenderer::drawUpright(const DrawStep& step) {
  const UprightPlace place = uprightPlace(step);
  const PixelBox& box = place.box;
  if (box.empty()) return;
  SDL_Texture* const texture = textureOf(step.image);
  // Where a picture is stretched, half a pixel at each edge shows the outermost pixel alone, so that nothing
  // beside the piece shines in.
  struct Cut {
    double screen;
    double picture;
  };
  // Gives four cuts along one axis, which bound three strips. A piece 10 pixels long from 0,
  // stretched over 100 to 140, has the scale 4 and is cut on screen at 100, 102, 138 and 140,
  // which show 0.5, 0.5, 9.5 and 9.5 of the picture. Flipping exchanges the places in the picture
  // and leaves those on screen.
  const auto cutsOf = [&](double from, double to, double start, double length, bool flipped) {
    const double rim = place.sameSize() ? 0 : 0.5;
    const double scale = (to - from) / length;
    std::array<Cut, 4> cuts{Cut{from, start + rim}, Cut{from + rim * scale, start + rim},
                            Cut{to - rim * scale, start + length - rim}, Cut{to, start + length - rim}};
    if (flipped) {
      for (size_t i = 0; i < 2; ++i) std::swap(cuts[i].picture, cuts[3 - i].picture);
    }
    return cuts;
  };
  const auto [left, top, width, height] = place.source;
  const auto columns = cutsOf(box.left, box.right, left, width, place.flipX);
  const auto rows = cutsOf(box.top, box.bottom, top, height, place.flipY);
  // At the same size the rim is 0 and the outer strips have no width, so the middle one alone
  // covers the whole piece.
  const size_t first = place.sameSize() ? 1 : 0;
  for (size_t row = first; row < 3 - first; ++row) {
    for (size_t column = first; column < 3 - first; ++column) {
      const Cut x[2] = {columns[column], columns[column + 1]};
      const Cut y[2] = {rows[row], rows[row + 1]};
      const Point corners[4] = {{x[0].screen, y[0].screen},
                                {x[1].screen, y[0].screen},
                                {x[1].screen, y[1].screen},
                                {x[0].screen, y[1].screen}};
      const Point places[4] = {{x[0].picture, y[0].picture},
                               {x[1].picture, y[0].picture},
                               {x[1].picture, y[1].picture},
                               {x[0].picture, y[1].picture}};
      addQuad(texture, corners, places, step.color);
    }
  }
}

void CardRenderer::drawTurned(const DrawStep& step) {
  const Placed& placed = step.placed;
  // One pixel more on each side, which is clear at the edge of the picture.
  const double moreX = 1 / step.source.width;
  // Across and down span the whole piece, so one pixel has to be given as a share of its width or
  // height.
  const double moreY = 1 / step.source.height;
  const auto onScreen = [&](double x, double y) {
    return placed.corner + placed.across * x + placed.down * y;
  };
  const Point corners[4] = {onScreen(-moreX, -moreY), onScreen(1 + moreX, -moreY),
                            onScreen(1 + moreX, 1 + moreY), onScreen(-moreX, 1 + moreY)};
  double left = step.source.x - 1;
  double right = step.source.x + step.source.width + 1;
  double top = step.source.y - 1;
  double bottom = step.source.y + step.source.height + 1;
  if (step.flipX) std::swap(left, right);
  if (step.flipY) std::swap(top, bottom);
  const Point places[4] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  addQuad(textureOf(step.image), corners, places, step.color);
}

// --- pictures on the card ---

SDL_Texture* CardRenderer::textureOf(const std::shared_ptr<const Image>& image) {
  // The address is the key, but the picture is held weakly, so the card's copy does not keep it
  // alive.
  Kept& kept = textures[image.get()];
  // Other pixels may have come to lie where those of a forgotten picture were.
  if (kept.texture && kept.image.lock() != image) {
    // Quads gathered so far may still use the old texture, so they are drawn before it goes.
    flush();
    SDL_DestroyTexture(kept.texture);
    kept.texture = nullptr;
  }
  if (!kept.texture) {
    const int wide = image->width + 2 * border;
    const int high = image->height + 2 * border;
    Image bordered(wide, high);
    for (int y = 0; y < image->height; ++y) {
      std::copy(image->row(y), image->row(y) + image->width, bordered.row(y + border) + border);
    }
    kept.image = image;
    kept.texture = SDL_CreateTexture(card, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, wide, high);
    if (!kept.texture) {
      broken = true;
      return nullptr;
    }
    SDL_SetTextureScaleMode(kept.texture, SDL_ScaleModeLinear);
    check(SDL_SetTextureBlendMode(kept.texture, modeOf(Over)));
    check(SDL_UpdateTexture(kept.texture, nullptr, bordered.pixels.data(), wide * 4));
  }
  kept.frame = frame;
  return kept.texture;
}

void CardRenderer::collect() {
  std::erase_if(textures, [&](const auto& entry) {
    const Kept& kept = entry.second;
    // With a limit of 300, a picture last drawn in frame 100 stays through frame 400 and goes in
    // frame 401.
    const bool idle = kept.image.expired() || frame - kept.frame > idleFrames;
    if (idle) SDL_DestroyTexture(kept.texture);
    return idle;
  });
}

void CardRenderer::addQuad(SDL_Texture* texture, const Point at[4], const Point places[4], Color4 color) {
  if (texture != batch) flush();
  batch = texture;
  int wide = 1;
  int high = 1;
  if (texture) SDL_QueryTexture(texture, nullptr, nullptr, &wide, &high);
  const SDL_Color ink = inkOf(color);
  const int first = int(corners.size());
  for (int i = 0; i < 4; ++i) {
    // Places count from the picture's own corner, so the border is added: in a picture 62 pixels
    // wide the texture has 64, and place 0 becomes 1/64. Without a texture these values have no
    // effect.
    corners.push_back({{float(at[i].x), float(at[i].y)},
                       ink,
                       {float((places[i].x + border) / wide), float((places[i].y + border) / high)}});
  }
  // Two triangles that share the diagonal from corner 0 to corner 2.
  for (const int corner : {0, 1, 2, 0, 2, 3}) order.push_back(first + corner);
}

void CardRenderer::flush() {
  if (!order.empty()) {
    // Quads without a texture follow the renderer's own blending, which fillSheet() may have
    // changed; the others follow that of their texture.
    if (!batch) SDL_SetRenderDrawBlendMode(card, modeOf(Over));
    check(SDL_RenderGeometry(card, batch, corners.data(), int(corners.size()), order.data(),
                             int(order.size())));
  }
  corners.clear();
  order.clear();
}

// --- sheets ---

void CardRenderer::target() {
  const PixelBox& clip = clips.back();
  // An empty clip would mean none at all.
  const SDL_Rect shown = clip.empty() ? SDL_Rect{-2, -2, 1, 1} : rectOf(clip);
  // SDL does not carry the clip over to another target, so this is called again after each change
  // of target.
  check(SDL_RenderSetClipRect(card, &shown));
}

SDL_Texture* CardRenderer::borrowSheet() {
  // A spare sheet is taken without a look at its size or content. This relies on width and height
  // staying the same, and whoever borrows it must clear the part to be used.
  if (!spare.empty()) {
    SDL_Texture* const sheet = spare.back();
    spare.pop_back();
    return sheet;
  }
  // Rounds up to whole steps: 1280 becomes 1536, while 1024 stays as it is.
  const auto roundUp = [](int length) { return (length + sheetStep - 1) / sheetStep * sheetStep; };
  SDL_Texture* const sheet = SDL_CreateTexture(card, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET,
                                               roundUp(width), roundUp(height));
  broken = broken || !sheet;
  return sheet;
}

void CardRenderer::openSheet(PixelBox box) {
  // What was gathered belongs on the target before this one.
  flush();
  open.push_back({borrowSheet(), box});
  check(SDL_SetRenderTarget(card, open.back().texture));
  target();
  fillSheet(box, Replace, 0);
}

CardRenderer::Sheet CardRenderer::closeSheet() {
  flush();
  const Sheet closed = open.back();
  open.pop_back();
  // Goes back to the sheet opened before, or to the screen when there is none.
  check(SDL_SetRenderTarget(card, open.empty() ? nullptr : open.back().texture));
  target();
  return closed;
}

void CardRenderer::lay(const Sheet& sheet, int blending, double opacity) {
  if (sheet.box.empty()) return;
  const auto share = Uint8(std::lround(opacity * 255));
  // Colours are already multiplied by opacity, so fading has to lower them together with the
  // opacity. The texture keeps both values, so they are set anew each time.
  SDL_SetTextureColorMod(sheet.texture, share, share, share);
  SDL_SetTextureAlphaMod(sheet.texture, share);
  check(SDL_SetTextureBlendMode(sheet.texture, modeOf(blending)));
  const SDL_Rect box = rectOf(sheet.box);
  // Drawn at once and not gathered, so callers have to flush before. Source and target are the
  // same box because sheets share the screen's coordinates.
  check(SDL_RenderCopy(card, sheet.texture, &box, &box));
}

void CardRenderer::fillSheet(const PixelBox& box, int blending, double opacity) {
  if (box.empty()) return;
  SDL_SetRenderDrawBlendMode(card, modeOf(blending));
  // The colour is black, so adding or taking away changes the opacity alone; Replace with 0 clears
  // the box.
  SDL_SetRenderDrawColor(card, 0, 0, 0, Uint8(std::lround(opacity * 255)));
  const SDL_Rect rect = rectOf(box);
  check(SDL_RenderFillRect(card, &rect));
}

// Nothing at the threshold, then rising quickly: the soft edge of the stencil's picture stays soft.
void CardRenderer::sharpen(Sheet& stencil, double threshold) {
  // Opacity reaches full at or before the middle between threshold and 1, for thresholds up to
  // 0.99. At 0.5 the slope is 4: of a full 255, 127 remain after taking away 128, and two
  // doublings bring them back to 255, where adding stops.
  double slope = std::max(4.0, 2 / std::max(0.01, 1 - threshold));
  SDL_Texture* const before = open.empty() ? nullptr : open.back().texture;
  check(SDL_SetRenderTarget(card, stencil.texture));
  target();
  fillSheet(stencil.box, TakeAway, threshold);
  // A sheet cannot be laid on itself, so two take turns; each time the rest grows to its double at most.
  while (slope > 1) {
    const Sheet next{borrowSheet(), stencil.box};
    check(SDL_SetRenderTarget(card, next.texture));
    target();
    fillSheet(next.box, Replace, 0);
    lay(stencil, Add);
    // The second layer adds what is missing from the factor. A slope of 10 doubles three times,
    // leaving 1.25, so the last round adds a quarter: 2 * 2 * 2 * 1.25 = 10.
    lay(stencil, Add, std::min(1.0, slope - 1));
    returnSheet(stencil);
    // The caller's sheet is replaced as well, since the one it passed in has gone back to the
    // spares.
    stencil = next;
    slope /= 2;
  }
  check(SDL_SetRenderTarget(card, before));
  target();
}

Image CardRenderer::capture() {
  Image picture(width, height);
  // Reads the screen and not a sheet. This has to happen before the frame is presented, as SDL
  // does not promise the content afterwards.
  SDL_SetRenderTarget(card, nullptr);
  check(SDL_RenderReadPixels(card, nullptr, SDL_PIXELFORMAT_RGBA32, picture.pixels.data(), width * 4));
  return picture;
}

}  // namespace engine
