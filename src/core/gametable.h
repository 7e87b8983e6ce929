#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The styles and fonts of the game's labels, from the tables fontconfigs and fontcfg.
namespace qv {

struct StyleColor {
  int r = 255, g = 255, b = 255;
  bool operator==(const StyleColor&) const = default;
};

// How a label looks. What a style leaves out stays as the label has it.
struct LabelStyle {
  std::string name;
  double size = 0;
  std::optional<StyleColor> color;
  std::string font;  // "" for the client's own font
  std::optional<StyleColor> strokeColor;
  double strokeSize = 0;
  std::optional<StyleColor> shadowColor;
  double shadowX = 0, shadowY = 0;
};

// The styles in the order of their file.
const std::vector<LabelStyle>& fontconfigs();

// The style of that name, or nullptr. It stays where it is until the next change.
const LabelStyle* fontconfig(std::string_view name);

// Takes the place of the style of the same name, or comes last. Labels made from now on follow it.
void setFontconfig(const LabelStyle& style);

// The styles in the form in which they are read.
std::string fontconfigsText();

// Writes them to their file. Answers false, with a line in the log, when that failed; the file is then as it
// was.
bool saveFontconfigs();

// A font that the host knows by name.
struct FontRecord {
  std::string name;
  std::string win32, ios, android;  // its file on each platform
  std::uint32_t color = 0;
  int size = 0;
  int style = 0;
};
std::vector<FontRecord> annfonts();

// Hands every font to the host, with the file of this platform.
void registerFonts();

}  // namespace qv
