#include "host/listfile.h"

#include <charconv>

#include "host/files.h"
#include "host/log.h"

namespace host {

// The constructor reads the member since its parameter has been moved from, and path is declared
// before lines so that it is ready. A missing file becomes an empty list.
ListFile::ListFile(std::string path)
    : path(std::move(path)), lines(KorvaxGetFileData(this->path).value_or("")) {}

bool ListFile::next() {
  const std::string before = text;
  while (std::getline(lines, text)) {
    ++number;
    const size_t first = text.find_first_not_of(" \t\r");
    if (first == std::string::npos || text[first] == '#') continue;
    words = std::istringstream(text);
    // Blank lines and remarks in between do not hide a repetition, since before holds the last
    // line that was returned.
    if (text == before) complain("the line above says the same");
    return true;
  }
  return false;
}

std::string ListFile::word() {
  std::string next;
  words >> next;
  return next;
}

void ListFile::complain(const std::string& what) const {
  KorvaxLog(path + ":" + std::to_string(number) + ": " + what);
}

// Reading must stop exactly at the end of the text, so "25 " and "" give nothing.
std::optional<double> numberIn(std::string_view text) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace host
