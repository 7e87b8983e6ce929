/*
 * Draws pictures as textured quads: plain ones, nine-slices and backgrounds with layers. Each draw
 * method works out pieces, a source in the picture and a target in the node, and drawPieces turns
 * them into pixels of the texture, mirrors them and hands them to the renderer together. A new
 * frame sets the content size; nine-slices and layered backgrounds then stretch to whatever that
 * size becomes, while a plain sprite is drawn at the size of its frame.
 */
#include "engine/sprite.h"

#include <array>

#include "engine/director.h"
#include "engine/renderer.h"

namespace engine {

Sprite::Sprite(SpriteFramePtr frame) {
  setAnchor(0.5, 0.5);
  Sprite::setFrame(std::move(frame));
}

void Sprite::setFrame(SpriteFramePtr frame) {
  picture = std::move(frame);
  Node::setContentSize(picture ? picture->rect.size() : Size{});
}

void Sprite::setTextureRect(const Rect& rect) {
  // A new frame instead of a change to the old one, which other sprites may share. Without a
  // picture only the size is taken over.
  if (picture) picture = std::make_shared<SpriteFrame>(picture->texture, rect);
  Node::setContentSize(rect.size());
}

void Sprite::setShader(std::string name, double blurRadius) {
  shaderName = std::move(name);
  blur = blurRadius;
}

void Sprite::draw(Renderer& renderer, const DrawState& state) {
  if (!picture) return;
  Size whole = picture->rect.size();
  Rect all{0, 0, whole.width, whole.height};
  drawPieces(renderer, state, std::array{Piece{all, all}});
}

void Sprite::drawPieces(Renderer& renderer, const DrawState& state, std::span<const Piece> pieces) {
  Color4 color = state.color();
  if (!picture || !picture->texture || color.a == 0) return;
  double pixels = director().contentScale();
  Size whole = contentSize();
  std::array<Quad, 9> quads;
  size_t count = 0;
  for (const Piece& piece : pieces) {
    // Pieces without an area are left out, as the middle of a nine-slice that is squeezed down to
    // its borders. There is room for nine, and further ones are dropped.
    if (piece.target.width <= 0 || piece.target.height <= 0 || count == quads.size()) continue;
    Quad& quad = quads[count++];
    quad.source = {(picture->rect.x + piece.source.x) * pixels, (picture->rect.y + piece.source.y) * pixels,
                   piece.source.width * pixels, piece.source.height * pixels};
    quad.target = piece.target;
    // A picture of several pieces is mirrored as a whole: each piece, and its place.
    if (flippedX && pieces.size() > 1) quad.target.x = whole.width - piece.target.x - piece.target.width;
    // In a node 100 high, a piece 20 high at 0 moves to 80. A single piece stays where it is, and
    // the flip of its quad is enough.
    if (flippedY && pieces.size() > 1) quad.target.y = whole.height - piece.target.y - piece.target.height;
    quad.flipX = flippedX;
    quad.flipY = flippedY;
  }
  if (count > 0) {
    renderer.drawTexture(*picture->texture, {quads.data(), count}, state.transform, color, shaderName, blur);
  }
}

// Nine-slices.

NineSlice::NineSlice(SpriteFramePtr frame, std::optional<Rect> insets)
    : Sprite(std::move(frame)), middle(insets) {}

void NineSlice::setFrame(SpriteFramePtr frame) {
  Size before = contentSize();
  Sprite::setFrame(std::move(frame));
  if (before != Size{}) setContentSize(before);
}

namespace {

// Where one direction of a nine-slice is cut: the ends of both borders, in the picture and on the screen.
struct Cuts {
  double source[4];
  double target[4];
};

// A picture 30 long with its middle third stretching has borders of 10. Shown at 100 it is cut at
// 0, 10, 90 and 100; shown at 10 the borders shrink by half, to cuts at 0, 5, 5 and 10, and
// nothing is left between them. Insets that reach beyond the picture are clamped to it.
Cuts cut(double length, double insetStart, double insetLength, double shownLength) {
  double first = std::clamp(insetStart, 0.0, length);
  double last = length - std::clamp(insetStart + insetLength, first, length);
  double borders = first + last;
  double shrink = borders > shownLength ? std::max(0.0, shownLength) / borders : 1;
  return {{0, first, length - last, length}, {0, first * shrink, shownLength - last * shrink, shownLength}};
}

}  // namespace

void NineSlice::draw(Renderer& renderer, const DrawState& state) {
  if (!frame()) return;
  Size whole = frame()->rect.size();
  Rect inset = middle.value_or(Rect{whole.width / 3, whole.height / 3, whole.width / 3, whole.height / 3});
  Size shown = contentSize();
  Cuts across = cut(whole.width, inset.x, inset.width, shown.width);
  Cuts down = cut(whole.height, inset.y, inset.height, shown.height);
  std::array<Piece, 9> pieces;
  for (size_t i = 0; i < 9; i++) {
    size_t column = i % 3;
    size_t row = i / 3;
    pieces[i] = {
        {across.source[column], down.source[row], across.source[column + 1] - across.source[column],
         down.source[row + 1] - down.source[row]},
        // Rows of the picture count from the top, the node's space from the bottom.
        {across.target[column], shown.height - down.target[row + 1],
         across.target[column + 1] - across.target[column], down.target[row + 1] - down.target[row]}};
  }
  drawPieces(renderer, state, pieces);
}

// Pictures of several layers.

void MultiSprite::setBackgroundScale(double scale) {
  // Must follow setFrame, which puts the content size back to that of the frame. Without a frame
  // nothing happens.
  if (frame()) setContentSize(frame()->rect.size() * scale);
}

void MultiSprite::setMultiSprite(std::vector<std::shared_ptr<Sprite>> sprites) {
  layers = std::move(sprites);
}

void MultiSprite::draw(Renderer& renderer, const DrawState& state) {
  Size whole = contentSize();
  if (frame()) {
    Size picture = frame()->rect.size();
    drawPieces(renderer, state,
               std::array{Piece{{0, 0, picture.width, picture.height}, {0, 0, whole.width, whole.height}}});
  }
  for (const auto& layer : layers) {
    layer->setShader(shader(), blurRadius());
    DrawState place;
    place.opacity = state.opacity;
    // From a height below the upper edge to one above the lower.
    double lift = whole.height - 2 * layer->position().y;
    // A layer 30 below the upper edge of a background 100 high is lifted by 40, and so comes to
    // stand at 70 from the bottom.
    place.transform = state.transform * Transform{1, 0, 0, 1, 0, lift};
    layer->visit(renderer, place);
  }
}

}  // namespace engine
