/*
 * Cuts, counts, cleans and measures UTF-8 text. Nearly everything rests on characterSize, which
 * tells how far to step from one character to the next, so a cut never falls inside a valid
 * character. The functions keep no state and hand back copies.
 */
#include "core/stringutil.h"

#include <algorithm>

namespace qv::stringutil {

namespace {

// How many bytes the first character of the text has.
size_t characterSize(std::string_view text) {
  auto first = static_cast<unsigned char>(text.front());
  // Bytes that cannot start a character, such as a stray continuation byte, count as one. The text
  // must not be empty, since its front is read.
  size_t size = first < 0xC2 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 1;
  if (size > text.size()) return 1;
  for (size_t i = 1; i < size; ++i) {
    if ((text[i] & 0xC0) != 0x80) return 1;
  }
  return size;
}

// How many bytes the first `amount` characters have.
size_t bytesOf(std::string_view text, int amount) {
  size_t bytes = 0;
  // A negative amount gives 0 bytes, one beyond the end gives the whole text.
  for (; amount > 0 && bytes < text.size(); --amount) bytes += characterSize(text.substr(bytes));
  return bytes;
}

}  // namespace

std::vector<std::string> toCharArray(std::string_view text) {
  std::vector<std::string> characters;
  while (!text.empty()) {
    size_t size = characterSize(text);
    characters.emplace_back(text.substr(0, size));
    text.remove_prefix(size);
  }
  return characters;
}

int len(std::string_view text) {
  int count = 0;
  for (; !text.empty(); ++count) text.remove_prefix(characterSize(text));
  return count;
}

std::string sub(std::string_view text, int first, int last) {
  int count = len(text);
  if (count == 0) return "";
  // Both ends are clamped, so sub("abc", 5, 9) gives "c" and not an empty text.
  first = std::clamp(first, 1, count);
  last = std::clamp(last, 1, count);
  if (first > last) return "";
  size_t from = bytesOf(text, first - 1);
  return std::string(text.substr(from, bytesOf(text, last) - from));
}

std::pair<std::string, std::string> splitString(std::string_view text, int amount) {
  size_t bytes = bytesOf(text, amount);
  return {std::string(text.substr(0, bytes)), std::string(text.substr(bytes))};
}

std::string cutBytes(std::string_view text, size_t bytes) {
  size_t end = 0;
  while (end < text.size()) {
    size_t next = end + characterSize(text.substr(end));
    if (next > bytes) break;
    end = next;
  }
  return std::string(text.substr(0, end));
}

std::string oneLine(std::string_view text, int most) {
  return severalLines(text, most, 1);
}

// Each character read yields exactly one written, so `most` bounds both. Once the lines are used
// up, further breaks become blanks: "a\nb\nc" with two lines gives "a\nb c".
std::string severalLines(std::string_view text, int most, int mostLines) {
  std::string line;
  for (; most > 0 && !text.empty(); --most) {
    const std::string_view character = text.substr(0, characterSize(text));
    const auto first = static_cast<unsigned char>(character.front());
    const bool breaks = first < 0x20 || first == 0x7F || character == "\u2028" || character == "\u2029" ||
                        (first == 0xC2 && character.size() == 2 && character[1] < '\xA0');
    if (first == '\n' && mostLines > 1) {
      line += '\n';
      --mostLines;
    } else if (breaks) {
      line += ' ';
    } else if (character.size() == 1 && first >= 0x80) {
      line += '?';
    } else {
      line += character;
    }
    text.remove_prefix(character.size());
  }
  return line;
}

std::string foreignName(std::string_view name) {
  constexpr int longest = 24;
  // One character more than allowed is read, only to learn whether the name is too long. A name of
  // 30 characters then becomes 23 and the ellipsis, 24 in all.
  const std::string whole = oneLine(name, longest + 1);
  return len(whole) > longest ? sub(whole, 1, longest - 1) + "\u2026" : whole;
}

bool checkChinese(std::string_view text) {
  return std::any_of(text.begin(), text.end(),
                     [](char byte) { return static_cast<unsigned char>(byte) > 127; });
}

double getTextureLen(std::string_view text, double fontSize) {
  double width = 0;
  while (!text.empty()) {
    size_t size = characterSize(text);
    width += checkChinese(text.substr(0, size)) ? fontSize : 0.507 * fontSize;
    text.remove_prefix(size);
  }
  return width;
}

int getSplitPoint(std::string_view text, double fontSize, double widthLimit) {
  double width = 0;
  int count = 0;
  for (const std::string& character : toCharArray(text)) {
    double next = width + getTextureLen(character, fontSize);
    // With a font size of 20 and three wide characters, the third would end at 60. A limit of 55
    // keeps it, as 5 too many is less than 15 too few; a limit of 50 is a tie and keeps two. The
    // result is 0 when even the first character is too wide, so a caller that splits in a loop
    // must allow for that.
    if (next > widthLimit) return count > 0 && next - widthLimit < widthLimit - width ? count + 1 : count;
    width = next;
    ++count;
  }
  return count;
}

}  // namespace qv::stringutil
