/*
 * Turns the text boxes of a font editor into a label style and back. styleOf demands a colour and
 * a size but drops an incomplete shadow or stroke, and boxesOf writes empty boxes for the parts a
 * style lacks, which styleOf reads as absent again.
 */
#include "screens/tools/fontboxes.h"

#include <charconv>
#include <cmath>

#include "core/text.h"
#include "host/log.h"

namespace qv::ui {

namespace {

constexpr double largestSize = 200, brightest = 255;

// Reads the boxes and tells the developer which of them hold no number that they may hold.
class BoxReader {
 public:
  explicit BoxReader(const FontBoxes& boxes) : boxes(boxes) {}

  // A missing or empty box gives nothing without a word; a box with unfit text gives nothing too,
  // but is logged.
  std::optional<double> number(const std::string& name, double least, double most) const {
    const auto found = boxes.find(name);
    if (found == boxes.end() || found->second.empty()) return std::nullopt;
    const std::string& text = found->second;
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must use up the whole text, so "12px" is refused although it starts well. Both
    // limits themselves are allowed.
    if (error == std::errc() && end == text.data() + text.size() && value >= least && value <= most)
      return value;
    host::KorvaxLog(name + "input wrong format");
    return std::nullopt;
  }
  // The range is tested before rounding down: 12.7 becomes 12, while 255.5 is refused for a colour
  // instead of becoming 255.
  std::optional<double> whole(const std::string& name, double least, double most) const {
    const auto value = number(name, least, most);
    return value ? std::optional(std::floor(*value)) : std::nullopt;
  }
  std::optional<StyleColor> color(const std::string& name) const {
    // All three parts are read before any is judged, so each wrong one gets its own line in the
    // log.
    const auto red = whole(name + "R", 0, brightest), green = whole(name + "G", 0, brightest),
               blue = whole(name + "B", 0, brightest);
    if (!red || !green || !blue) return std::nullopt;
    return StyleColor{int(*red), int(*green), int(*blue)};
  }

 private:
  // Only a reference is kept, so the boxes must outlive the reader.
  const FontBoxes& boxes;
};

void fillColor(FontBoxes& boxes, const std::string& name, const std::optional<StyleColor>& color) {
  boxes[name + "R"] = color ? std::to_string(color->r) : "";
  boxes[name + "G"] = color ? std::to_string(color->g) : "";
  boxes[name + "B"] = color ? std::to_string(color->b) : "";
}

}  // namespace

std::optional<LabelStyle> styleOf(const FontBoxes& boxes) {
  const BoxReader reader(boxes);
  LabelStyle style;
  style.color = reader.color("color");
  const auto size = reader.whole("size", 1, largestSize);
  if (!style.color || !size) return std::nullopt;
  style.size = *size;

  const auto shadowColor = reader.color("shadowcolor");
  const auto shadowX = reader.number("shadowoffsetX", -largestSize, largestSize);
  const auto shadowY = reader.number("shadowoffsetY", -largestSize, largestSize);
  // A shadow needs its colour and both offsets; if one is missing, the style keeps its defaults
  // for all three.
  if (shadowColor && shadowX && shadowY) {
    style.shadowColor = shadowColor;
    style.shadowX = *shadowX;
    style.shadowY = *shadowY;
  }
  const auto strokeColor = reader.color("strokecolor");
  const auto strokeSize = reader.whole("strokesize", 0, largestSize);
  if (strokeColor && strokeSize) {
    style.strokeColor = strokeColor;
    style.strokeSize = *strokeSize;
  }
  return style;
}

FontBoxes boxesOf(const LabelStyle& style) {
  FontBoxes boxes;
  boxes["name"] = style.name;
  boxes["size"] = textOf(style.size);
  // A label without a colour of its own is white.
  fillColor(boxes, "color", style.color.value_or(StyleColor()));
  fillColor(boxes, "shadowcolor", style.shadowColor);
  // The offsets stay empty without a shadow colour, so the boxes do not show numbers that have no
  // effect.
  boxes["shadowoffsetX"] = style.shadowColor ? textOf(style.shadowX) : "";
  boxes["shadowoffsetY"] = style.shadowColor ? textOf(style.shadowY) : "";
  fillColor(boxes, "strokecolor", style.strokeColor);
  boxes["strokesize"] = style.strokeColor ? textOf(style.strokeSize) : "";
  return boxes;
}

}  // namespace qv::ui
