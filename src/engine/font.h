#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"

// Fonts of the machine: measuring, breaking into lines, and the shapes of the letters. Every name gives a
// font: Dosis or its bolder form, and for characters that it lacks the fallback fonts, Play for Russian ones.
// Sizes are exact at any size, since lengths come from the font's own measures and not from its pixels.
namespace engine {

// A text in lines, in the unit of the given size.
struct TextLayout {
  struct Line {
    std::string text;
    size_t start;  // in the whole text, in bytes
    double width;
  };
  std::vector<Line> lines;
  double lineHeight;
  Size size;
  bool splitsWord = false;  // one that is longer than a line
};

// Breaks at "\n", and with a width above 0 at blanks and between wide characters.
TextLayout layOutText(std::string_view text, const std::string& font, double size, double width = 0);

// The size below which letters cannot be read.
inline constexpr double readableSize = 7;

// How far below the top of a line its letters stand, as a share of the size.
inline constexpr double baselineShare = 0.945;
inline constexpr double lineHeightShare = 1.2;

// How opaque each pixel of a shape is. The shape's own origin stands at (-left, -top).
struct Coverage {
  int left = 0;
  int top = 0;
  int width = 0;
  int height = 0;
  std::vector<uint8_t> alpha;
};

// One line of text; its origin is the start of the base line.
Coverage drawLine(std::string_view line, const std::string& font, double pixels);
// How far its letters reach with that size. Pairs such as "AV" stand closer than `layOutText` reckons, which
// a caret beside them would show.
double drawnWidth(std::string_view line, const std::string& font, double size);
// The same shape grown on all sides, for outlines.
Coverage grow(const Coverage& shape, double radius);

// The characters of a UTF-8 text; a broken byte counts as "?".
std::u32string codePoints(std::string_view text);

}  // namespace engine
