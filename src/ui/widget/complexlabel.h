#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "view/resources.h"

namespace qv::ui {

// True for a text that holds icon tags such as "<icon:diamond>".
bool isComplexText(std::string_view text);

// A row of words and small icons from such a text, or the plain words of any other. A new text stands where
// the old one stood and looks the same; colours are those of the words, not of the icons.
class ComplexLabel : public Sprite {
 public:
  explicit ComplexLabel(std::string text, double size = 20, std::string font = "");

  void setString(const std::string& text);
  const std::string& getString() const { return text; }
  void setColor(Color3 color) override;
  void setShadow(Color3 color, Point offset);
  void setStroke(Color3 color, double width);

 private:
  struct Edge {
    Color3 color;
    Point offset;
    double width = 0;
  };
  void build();
  void applyLooks();

  std::string text;
  const double size;
  const std::string font;
  std::vector<std::shared_ptr<Label>> words;
  std::optional<Color3> wordColor;
  std::optional<Edge> shadow, stroke;
};

}  // namespace qv::ui
