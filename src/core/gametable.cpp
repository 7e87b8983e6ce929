#include "core/gametable.h"

#include <cstdio>
#include <stdexcept>

#include "core/datatable.h"
#include "core/text.h"
#include "host/device.h"
#include "host/files.h"
#include "host/fonts.h"

namespace qv {

namespace {

constexpr const char* styleHeader =
    "KS,N,S,S,S,N,S,S\nstyle,size,color,font,strokeColor,strokeSize,shadowColor,shadowOffset\n";

std::shared_ptr<const DataTable> readGametable(const std::string& name) {
  std::string path = "gametable/" + name + ".csv";
  auto content = host::KorvaxGetFileData(path);
  if (!content) throw std::runtime_error("no file " + path);
  return DataTable::parse(name, path, *content);
}

// "255 204 17", or nothing.
std::optional<StyleColor> colorOf(const std::string& text) {
  StyleColor color;
  if (std::sscanf(text.c_str(), "%d %d %d", &color.r, &color.g, &color.b) != 3) return std::nullopt;
  return color;
}

std::string textOfColor(const std::optional<StyleColor>& color) {
  return color ? T("%d %d %d", color->r, color->g, color->b) : "";
}

std::map<std::string, LabelStyle, std::less<>> readStyles() {
  std::map<std::string, LabelStyle, std::less<>> styles;
  auto table = readGametable("fontconfigs");
  for (const DataRow* row : table->rows()) {
    LabelStyle style;
    style.size = row->number("size");
    style.color = colorOf(row->text("color"));
    style.font = row->text("font");
    style.strokeColor = colorOf(row->text("strokeColor"));
    style.strokeSize = row->number("strokeSize");
    style.shadowColor = colorOf(row->text("shadowColor"));
    std::sscanf(row->text("shadowOffset").c_str(), "%lf %lf", &style.shadowX, &style.shadowY);
    styles[row->text("style")] = style;
  }
  return styles;
}

}  // namespace

std::map<std::string, LabelStyle, std::less<>>& fontconfigs() {
  static auto styles = readStyles();
  return styles;
}

void clearFontconfigs() {
  fontconfigs() = readStyles();
}

const LabelStyle* fontconfig(std::string_view name) {
  auto found = fontconfigs().find(name);
  return found == fontconfigs().end() ? nullptr : &found->second;
}

std::string fontconfigsText() {
  std::string text = styleHeader;
  for (const auto& [name, style] : fontconfigs()) {
    text += name + "," + textOf(style.size) + "," + textOfColor(style.color) + "," + style.font + "," +
            textOfColor(style.strokeColor) + "," + (style.strokeColor ? textOf(style.strokeSize) : "") + "," +
            textOfColor(style.shadowColor) + "," +
            (style.shadowColor ? textOf(style.shadowX) + " " + textOf(style.shadowY) : "") + "\n";
  }
  return text;
}

std::vector<FontRecord> annfonts() {
  std::vector<FontRecord> fonts;
  auto table = readGametable("fontcfg");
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
    std::string file = platform == PlatformCode::PLATFORM_WIN32     ? font.win32
                       : platform == PlatformCode::PLATFORM_ANDROID ? font.android
                       : platform == PlatformCode::PLATFORM_IOS     ? font.ios
                                                                    : "";
    host::create_font(font.name, file, font.color, font.size, font.style);
  }
}

}  // namespace qv
