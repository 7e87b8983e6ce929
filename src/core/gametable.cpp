/*
 * Reads label styles and font records from two tables, and writes the styles back as a table of
 * the same form. The styles sit in one list behind styleTable, which lookups, changes and the
 * writer share. A change through setFontconfig reaches the file only when saveFontconfigs is
 * called. Font records are read anew on each call and handed on to the host.
 */
#include "core/gametable.h"

#include <algorithm>
#include <cstdio>

#include "core/datatable.h"
#include "core/text.h"
#include "host/device.h"
#include "host/files.h"
#include "host/fonts.h"
#include "host/fromfiles.h"
#include "host/log.h"

namespace qv {

namespace {

constexpr const char* stylesFile = "tables/fontconfigs.csv";
// The second row names the columns in the order in which fontconfigsText writes its cells. A new
// column needs a place here, in readStyles and in the writer.
constexpr const char* styleHeader =
    "KS,N,S,S,S,N,S,S\nstyle,size,color,font,strokeColor,strokeSize,shadowColor,shadowOffset\n";

// "255 204 17", or nothing.
std::optional<StyleColor> colorOf(const std::string& text) {
  StyleColor color;
  // All three numbers must be there: "255 204" converts two and gives no colour.
  if (std::sscanf(text.c_str(), "%d %d %d", &color.r, &color.g, &color.b) != 3) return std::nullopt;
  return color;
}

std::string textOfColor(const std::optional<StyleColor>& color) {
  return color ? fillPatterns("%d %d %d", {color->r, color->g, color->b}) : "";
}

// A text as a cell of a table.
std::string cellOf(const std::string& text) {
  // Only a comma or a quote makes the cell need quotes around it; inside them each quote is
  // doubled, so a"b becomes "a""b".
  if (text.find_first_of(",\"") == std::string::npos) return text;
  std::string cell = "\"";
  for (char letter : text) cell += letter == '"' ? "\"\"" : std::string(1, letter);
  return cell + "\"";
}

std::vector<LabelStyle> readStyles() {
  std::vector<LabelStyle> styles;
  auto table = getDataTable("fontconfigs");
  for (const DataRow* row : table->rows()) {
    LabelStyle style;
    style.name = row->text("style");
    style.size = row->number("size");
    style.color = colorOf(row->text("color"));
    style.font = row->text("font");
    style.strokeColor = colorOf(row->text("strokeColor"));
    style.strokeSize = row->number("strokeSize");
    style.shadowColor = colorOf(row->text("shadowColor"));
    // The result needs no check, since a number that is not found leaves its offset at the default
    // 0.
    std::sscanf(row->text("shadowOffset").c_str(), "%lf %lf", &style.shadowX, &style.shadowY);
    styles.push_back(style);
  }
  return styles;
}

std::vector<LabelStyle>& styleTable() {
  static host::FromFiles styles(readStyles);
  return styles.get();
}

}  // namespace

const std::vector<LabelStyle>& fontconfigs() {
  return styleTable();
}

// Where two styles share a name, the first one is found, the same one that setFontconfig replaces.
// The pointer leads into the shared list, so an appended style can make it invalid.
const LabelStyle* fontconfig(std::string_view name) {
  const auto found = std::find_if(styleTable().begin(), styleTable().end(),
                                  [&](const LabelStyle& style) { return style.name == name; });
  return found == styleTable().end() ? nullptr : &*found;
}

void setFontconfig(const LabelStyle& style) {
  for (LabelStyle& present : styleTable()) {
    if (present.name != style.name) continue;
    present = style;
    return;
  }
  styleTable().push_back(style);
}

std::string fontconfigsText() {
  std::string text = styleHeader;
  for (const LabelStyle& style : fontconfigs()) {
    // The stroke size and the shadow offset are written only beside their colour. With a stroke
    // size of 2 but no stroke colour, both cells stay blank.
    text += cellOf(style.name) + "," + textOf(style.size) + "," + textOfColor(style.color) + "," +
            cellOf(style.font) + "," + textOfColor(style.strokeColor) + "," +
            (style.strokeColor ? textOf(style.strokeSize) : "") + "," + textOfColor(style.shadowColor) + "," +
            (style.shadowColor ? textOf(style.shadowX) + " " + textOf(style.shadowY) : "") + "\n";
  }
  return text;
}

bool saveFontconfigs() {
  const auto path = host::KorvaxGetResourcePath(stylesFile);
  if (!path) host::KorvaxLog(std::string("no file ") + stylesFile);
  // Without a path nothing is written and the answer is false.
  return path && host::writeFile(*path, fontconfigsText());
}

std::vector<FontRecord> annfonts() {
  std::vector<FontRecord> fonts;
  auto table = getDataTable("fontcfg");
  for (const DataRow* row : table->rows()) {
    fonts.push_back({row->text("name"), row->text("win32"), row->text("ios"), row->text("android"),
                     static_cast<std::uint32_t>(row->number("color")), row->integer("size"),
                     row->integer("style")});
  }
  return fonts;
}

void registerFonts() {
  int platform = host::GetPlatformOS();
  for (const FontRecord& font : annfonts()) {
    // On any other platform the font is still registered, with an empty file name.
    std::string file = platform == PlatformCode::PLATFORM_WIN32     ? font.win32
                       : platform == PlatformCode::PLATFORM_ANDROID ? font.android
                       : platform == PlatformCode::PLATFORM_IOS     ? font.ios
                                                                    : "";
    host::create_font(font.name, file, font.color, font.size, font.style);
  }
}

}  // namespace qv
