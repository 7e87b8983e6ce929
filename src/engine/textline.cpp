/*
 * Edits a line through two byte places, the caret and the anchor, which are equal when nothing is
 * marked. Removing is inserting nothing over a marked range, and after() finds where a step leads
 * without changing anything.
 */
#include "engine/textline.h"

#include <utility>

namespace engine {

namespace {

bool continuesCharacter(char byte) {
  // In UTF-8 the later bytes of a character have the form 10xxxxxx: "é" is C3 A9, and only A9
  // continues.
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

}  // namespace

int characterCount(std::string_view text) {
  return static_cast<int>(
      std::count_if(text.begin(), text.end(), [](char c) { return !continuesCharacter(c); }));
}

size_t nextCharacter(std::string_view text, size_t place) {
  if (place < text.size()) ++place;
  while (place < text.size() && continuesCharacter(text[place])) ++place;
  return place;
}

size_t previousCharacter(std::string_view text, size_t place) {
  if (place > 0) --place;
  while (place > 0 && continuesCharacter(text[place])) --place;
  return place;
}

void TextLine::setText(std::string text) {
  line = std::move(text);
  at = anchor = line.size();
}

void TextLine::insert(std::string_view text) {
  const size_t from = markedFrom();
  line.replace(from, markedTo() - from, text);
  // Replacing "bc" in "abcd" by "x" gives "axd" with the caret at 2 and nothing marked.
  at = anchor = from + text.size();
}

void TextLine::erase(CaretStep step) {
  // At an end of the line the range stays empty, and nothing is removed.
  if (at == anchor) anchor = after(step);
  insert("");
}

void TextLine::move(CaretStep step, bool marks) {
  const bool leavesMarked = !marks && at != anchor;
  if (leavesMarked && step == CaretStep::letterBack) return place(markedFrom(), false);
  if (leavesMarked && step == CaretStep::letterOn) return place(markedTo(), false);
  place(after(step), marks);
}

void TextLine::place(size_t place, bool marks) {
  // Too large a place becomes the end, but one inside a character is not corrected.
  at = std::min(place, line.size());
  if (!marks) anchor = at;
}

void TextLine::markAll() {
  anchor = 0;
  at = line.size();
}

void TextLine::markWord() {
  // Starts before the caret, so a blank right after it ends the word: in "one two", place 3 marks
  // "one" and place 5 marks "two".
  const size_t before = line.rfind(' ', at == 0 ? 0 : at - 1);
  anchor = at == 0 || before == std::string::npos ? 0 : before + 1;
  at = std::min(line.find(' ', at), line.size());
}

size_t TextLine::after(CaretStep step) const {
  size_t place = at;
  switch (step) {
    case CaretStep::letterBack:
      return previousCharacter(line, at);
    case CaretStep::letterOn:
      return nextCharacter(line, at);
    // Blanks first, then the word: from the end of "one two " it goes to 4.
    case CaretStep::wordBack:
      while (place > 0 && line[place - 1] == ' ') --place;
      while (place > 0 && line[place - 1] != ' ') --place;
      return place;
    case CaretStep::wordOn:
      while (place < line.size() && line[place] == ' ') ++place;
      while (place < line.size() && line[place] != ' ') ++place;
      return place;
    case CaretStep::start:
      return 0;
    case CaretStep::end:
      break;
  }
  return line.size();
}

}  // namespace engine
