/*
 * Looks a setting up in three places, and the first that has it wins: the provided values, the
 * environment, then the file. Even an empty value ends the search, so an empty environment
 * variable hides the file's line.
 */
#include "host/settings.h"

#include <cctype>
#include <cstdlib>
#include <map>

#include "host/files.h"

namespace host {

namespace {

std::map<std::string, std::string, std::less<>>& provided() {
  static std::map<std::string, std::string, std::less<>> values;
  return values;
}

std::string_view trim(std::string_view text) {
  size_t first = text.find_first_not_of(" \t\r");
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

// The first line with this name wins. Only the first '=' splits a line, so "a = b=c" gives "b=c";
// lines without one are skipped.
std::string fromFile(std::string_view name) {
  auto content = readFile(writableFolder() / "settings");
  if (!content) return {};
  std::string_view rest = *content;
  while (!rest.empty()) {
    size_t end = rest.find('\n');
    std::string_view line = rest.substr(0, end);
    // The last line may lack its line end. Then `end` is npos, and npos + 1 would wrap to 0 and
    // the loop would never finish.
    rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 1);
    size_t sign = line.find('=');
    if (sign == std::string_view::npos || trim(line.substr(0, sign)) != name) continue;
    return std::string(trim(line.substr(sign + 1)));
  }
  return {};
}

}  // namespace

std::optional<std::string> setting(std::string_view name) {
  std::string value;
  auto found = provided().find(name);
  if (found != provided().end()) {
    value = found->second;
  } else {
    std::string variable = "QV_";
    for (char letter : name) {
      variable += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    }
    const char* set = std::getenv(variable.c_str());
    value = set ? set : fromFile(name);
  }
  return value.empty() ? std::nullopt : std::optional(value);
}

void provideSetting(std::string_view name, std::optional<std::string> value) {
  if (value) {
    provided()[std::string(name)] = std::move(*value);
  } else {
    provided().erase(std::string(name));
  }
}

}  // namespace host
