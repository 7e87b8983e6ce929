#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace engine {

// Ways of the caret through a line.
enum class CaretStep { letterBack, letterOn, wordBack, wordOn, start, end };

// A line of text under a caret, with the part between caret and anchor marked. Places are bytes of the UTF-8
// text, always between two characters.
class TextLine {
 public:
  const std::string& text() const { return line; }
  // The caret goes to the end.
  void setText(std::string text);
  size_t caret() const { return at; }
  size_t markedFrom() const { return std::min(at, anchor); }
  size_t markedTo() const { return std::max(at, anchor); }
  std::string marked() const { return line.substr(markedFrom(), markedTo() - markedFrom()); }

  // Takes the place of what is marked.
  void insert(std::string_view text);
  // Removes what is marked, or else what the caret would pass.
  void erase(CaretStep step);
  // Marks on the way, or leaves what was marked by the side to which it goes.
  void move(CaretStep step, bool marks);
  void place(size_t place, bool marks);
  void markAll();
  // The one under the caret.
  void markWord();

 private:
  size_t after(CaretStep step) const;

  std::string line;
  size_t at = 0;
  size_t anchor = 0;
};

int characterCount(std::string_view text);
// Where the characters next to a place begin; the ends of the text lead no further.
size_t nextCharacter(std::string_view text, size_t place);
size_t previousCharacter(std::string_view text, size_t place);

}  // namespace engine
