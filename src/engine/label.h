#pragma once

#include <string>

#include "engine/node.h"

namespace engine {

// A text on the screen. Its content size is right at once after every change, headless too; outline and
// shadow do not count. Text is UTF-8; characters that a font lacks come from the fallback fonts.
class Label : public Node {
 public:
  explicit Label(std::string text = "", std::string font = "", double size = 18);
  ~Label() override;

  const std::string& text() const { return content; }
  void setText(std::string text);
  const std::string& font() const { return fontName; }
  double fontSize() const { return points; }
  void setFont(std::string font, double size);

  // The letters become smaller until the text has room here, now and after every change; 0 leaves a side
  // free. With a height, words stay whole, too.
  void setRoom(Size room);
  Size room() const { return roomForText; }
  // The size of the letters as they are drawn.
  double shownSize() const { return drawnSize; }
  // Whether the end of its text is missing.
  bool isCut() const { return cut; }

  // A width above 0 wraps there; a height of 0 grows with the lines; 0 by 0 does not wrap.
  void setDimensions(Size box);
  Size dimensions() const { return box; }
  void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical = VerticalAlignment::Top);
  // Where the lines stand within the node; they may be wider than the dimensions.
  Rect textRect() const;

  void setOutline(Color3 color, double width);
  // A positive y falls below the text.
  void setShadow(Color3 color, Point offset);

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

 private:
  void layOut();

  struct Drawn;
  std::unique_ptr<Drawn> drawn;
  std::string content;
  std::string fontName;
  double points;
  double drawnSize = 0;
  bool cut = false;
  Size roomForText;
  Size box;
  HorizontalAlignment horizontal = HorizontalAlignment::Center;
  VerticalAlignment vertical = VerticalAlignment::Top;
  Color3 outlineColor;
  double outlineWidth = 0;
  Color3 shadowColor;
  Point shadowOffset;
  bool shadowed = false;
};

// The size that a text would have, wrapped at a width when one is given.
Size measureText(std::string_view text, const std::string& font, double size, double width = 0);

}  // namespace engine
