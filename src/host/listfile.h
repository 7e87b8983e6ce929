#pragma once

#include <optional>
#include <sstream>
#include <string>
#include <string_view>

namespace host {

// A packaged list that people write: a line for each thing, its words parted by blanks; "#" begins a remark.
//
//     for (ListFile list("art/effects.txt"); list.next();) {
//       const std::string name = list.word();
//       if (!knows(name)) list.complain("nobody is called " + name);
//     }
class ListFile {
 public:
  explicit ListFile(std::string path);

  // Goes on to the next line that says something; false at the end.
  bool next();
  // The next word of the line, or "" after the last one.
  std::string word();
  const std::string& line() const { return text; }
  // Tells the log what is wrong with the line. The game goes on without it; `tablecheck` tells whoever wrote it.
  void complain(const std::string& what) const;

 private:
  const std::string path;
  std::istringstream lines;
  std::istringstream words;
  std::string text;
  int number = 0;
};

// The number that a text is as a whole: 25 of "25", and nothing of "2S".
std::optional<double> numberIn(std::string_view text);

}  // namespace host
