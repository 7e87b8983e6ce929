/*
 * Lays out a text, shrinks or cuts it until it has room, and draws it from a texture made of
 * letter shapes. Changes of text, font or space lay it out at once, so the content size needs no
 * renderer; changes of alignment, outline or shadow only drop the texture. The next visible draw
 * makes it again. The colour is part of the picture, but the opacity is applied while drawing, so
 * fading needs no new picture.
 */
#include "engine/label.h"

#include <algorithm>
#include <cmath>

#include "engine/director.h"
#include "engine/font.h"
#include "engine/pixels.h"
#include "engine/renderer.h"

namespace engine {
namespace {

// Points by which letters shrink at a time until their lines have room.
constexpr double smallestStep = 0.5;

// As much of a line as has room, and dots for the rest.
std::string cutLine(const std::string& line, const std::string& font, double size, double width) {
  const std::string dots = "\u2026";
  // Narrows down the number of bytes that fit. If 6 of 10 fit, it tries 5, 7 and 6 and stops at 6.
  // That 0 fits is taken for granted, so the dots stay even where they are too wide themselves.
  size_t fits = 0, tooLong = line.size();
  while (tooLong - fits > 1) {
    const size_t middle = (fits + tooLong) / 2;
    const bool hasRoom = layOutText(line.substr(0, middle) + dots, font, size).size.width <= width;
    (hasRoom ? fits : tooLong) = middle;
  }
  // Bytes of the form 10xxxxxx continue a UTF-8 letter. Going back to the start of one keeps the
  // cut from splitting it.
  const auto isInsideLetter = [&] { return (static_cast<unsigned char>(line[fits]) & 0xC0) == 0x80; };
  while (fits > 0 && isInsideLetter()) --fits;
  return line.substr(0, fits) + dots;
}

// Lays a shape in one colour over a picture; its origin stands at the given pixel.
void stamp(Image& image, const Coverage& shape, int x, int y, Color3 color) {
  for (int row = 0; row < shape.height; ++row) {
    const int targetY = y + shape.top + row;
    if (targetY < 0 || targetY >= image.height) continue;
    uint32_t* target = image.row(targetY);
    for (int column = 0; column < shape.width; ++column) {
      const int targetX = x + shape.left + column;
      const uint8_t opacity = shape.alpha[size_t(row) * size_t(shape.width) + size_t(column)];
      if (opacity == 0 || targetX < 0 || targetX >= image.width) continue;
      // The ink goes over what is there, so a later stamp covers an earlier one.
      target[targetX] =
          premultiplied({color.r, color.g, color.b, opacity}) + scaled(target[targetX], 256u - opacity);
    }
  }
}

}  // namespace

// The lines of the text and their picture. The picture is made when the label is first seen, and anew when
// its look changes.
struct Label::Drawn {
  TextLayout layout;
  TexturePtr texture;
  // The colour the texture was made in; another one calls for a new texture.
  Color3 color;
};

Label::Label(std::string text, std::string font, double size)
    : drawn(std::make_unique<Drawn>()), content(std::move(text)), fontName(std::move(font)), points(size) {
  setAnchor(0.5, 0.5);
  layOut();
}

// Stands here because the unique_ptr can delete Drawn only where the type is complete.
Label::~Label() = default;

void Label::setText(std::string text) {
  if (text == content) return;
  content = std::move(text);
  layOut();
}

void Label::setFont(std::string font, double size) {
  fontName = std::move(font);
  points = size;
  layOut();
}

void Label::setRoom(Size room) {
  if (room == roomForText) return;
  roomForText = room;
  layOut();
}

void Label::setDimensions(Size newBox) {
  box = newBox;
  layOut();
}

void Label::setAlignment(HorizontalAlignment newHorizontal, VerticalAlignment newVertical) {
  horizontal = newHorizontal;
  vertical = newVertical;
  // The lines stay as they are; only their places within the picture change.
  drawn->texture.reset();
}

void Label::setOutline(Color3 color, double width) {
  outlineColor = color;
  outlineWidth = width;
  drawn->texture.reset();
}

void Label::setShadow(Color3 color, Point offset) {
  shadowColor = color;
  shadowOffset = offset;
  shadowed = true;
  drawn->texture.reset();
}

void Label::layOut() {
  // Starts from the full size each time, so a text that became shorter gets its larger letters
  // back.
  drawnSize = points;
  cut = false;
  TextLayout& layout = drawn->layout;
  // A reference into the layout, so it shows the new size after each assignment below.
  const Size& text = layout.size;
  layout = layOutText(content, fontName, drawnSize, box.width);
  if (roomForText.width > 0 && text.width > roomForText.width) {
    // A text of 18 points that is 300 wide gets 12 points in a room of 200.
    const double fitting = points * roomForText.width / text.width;
    // A label set smaller than the readable size has its own size as the limit, so its single
    // unwrapped line is cut and not shrunk.
    const double readable = std::min(points, readableSize);
    // The end of a single line goes before the letters become too small to read.
    cut = fitting < readable && box.width == 0 && layout.lines.size() == 1;
    drawnSize = cut ? readable : fitting;
    // Only the layout gets the dots; the content stays whole, and later changes start from it.
    layout = layOutText(cut ? cutLine(content, fontName, drawnSize, roomForText.width) : content, fontName,
                        drawnSize, box.width);
  }
  // Smaller letters break into other lines, so this goes step by step. A word stays whole unless it would
  // become too small to read.
  const auto hasRoom = [&] {
    // At 18 points a split word counts as lack of room down to 9; from there on only the height
    // matters.
    return text.height <= roomForText.height && !(layout.splitsWord && drawnSize > points / 2);
  };
  while (roomForText.height > 0 && !hasRoom() && drawnSize > smallestStep) {
    drawnSize -= smallestStep;
    layout = layOutText(content, fontName, drawnSize, box.width);
  }
  drawn->texture.reset();
  // A fixed side wins over the size of the text, which may then reach beyond the node.
  setContentSize({box.width > 0 ? box.width : text.width, box.height > 0 ? box.height : text.height});
}

Rect Label::textRect() const {
  const Size& size = contentSize();
  const Size& text = drawn->layout.size;
  // In a box of 200, a centred text of 120 starts at 40 and one of 240 at -20.
  const double left = horizontal == HorizontalAlignment::Left     ? 0
                      : horizontal == HorizontalAlignment::Center ? (size.width - text.width) / 2
                                                                  : size.width - text.width;
  // y goes up, so text at the top starts at the height of the node less its own.
  const double bottom = vertical == VerticalAlignment::Top      ? size.height - text.height
                        : vertical == VerticalAlignment::Center ? (size.height - text.height) / 2
                                                                : 0;
  return {left, bottom, text.width, text.height};
}

void Label::draw(Renderer& renderer, const DrawState& state) {
  if (content.empty()) return;
  const Color4 shown = state.color();
  if (shown.a == 0) return;
  const Color3 color{shown.r, shown.g, shown.b};
  // Room for tall letters, outline and shadow.
  const double margin =
      std::ceil(drawnSize * 0.3 + outlineWidth +
                (shadowed ? std::max(std::fabs(shadowOffset.x), std::fabs(shadowOffset.y)) : 0));
  const Size& text = drawn->layout.size;
  // The margin lies on all four sides: 100 by 20 with a margin of 8 becomes 116 by 36.
  const Size picture{text.width + 2 * margin, text.height + 2 * margin};
  if (!drawn->texture || !(drawn->color == color)) {
    drawn->color = color;
    // The picture is made within this frame, so the label is still there.
    drawn->texture = std::make_shared<Texture>("", picture, [this, margin, picture, color](double density) {
      Image image(int(std::ceil(picture.width * density)), int(std::ceil(picture.height * density)));
      // Stamps all lines once, with letters thickened by `widened` and moved by `offset`, both in
      // points. In the picture y goes down, which is why a positive shadow offset falls below the
      // text.
      const auto stampLines = [&](double widened, Point offset, Color3 ink) {
        double y = margin + drawnSize * baselineShare;
        for (const auto& line : drawn->layout.lines) {
          // Aligns each line within the block of lines; textRect() aligns the block within the
          // node.
          const double room = drawn->layout.size.width - line.width;
          const double x = margin + (horizontal == HorizontalAlignment::Left     ? 0
                                     : horizontal == HorizontalAlignment::Center ? room / 2
                                                                                 : room);
          if (!line.text.empty()) {
            const Coverage shape = drawLine(line.text, fontName, drawnSize * density);
            stamp(image, widened > 0 ? grow(shape, widened * density) : shape,
                  int(std::lround((x + offset.x) * density)), int(std::lround((y + offset.y) * density)),
                  ink);
          }
          y += drawn->layout.lineHeight;
        }
      };
      // From back to front: shadow, outline, letters. The shadow is as wide as the outlined
      // letters.
      if (shadowed) stampLines(outlineWidth, shadowOffset, shadowColor);
      if (outlineWidth > 0) stampLines(outlineWidth, {}, outlineColor);
      stampLines(0, {}, color);
      return image;
    });
  }

  const Rect lines = textRect();
  const double scale = director().contentScale();
  // The source is the whole picture, scaled by the content scale; the target is in points and
  // starts a margin outside the lines, so that the letters land on textRect().
  const Quad quad{{0, 0, picture.width * scale, picture.height * scale},
                  {lines.x - margin, lines.y - margin, picture.width, picture.height}};
  // White, because the colour is already in the picture; only the opacity is left to apply.
  renderer.drawTexture(*drawn->texture, {&quad, 1}, state.transform, {255, 255, 255, shown.a});
}

Size measureText(std::string_view text, const std::string& font, double size, double width) {
  return layOutText(text, font, size, width).size;
}

}  // namespace engine
