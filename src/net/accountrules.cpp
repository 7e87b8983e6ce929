#include "net/accountrules.h"

#include <algorithm>

namespace qv {

namespace {

// Parts with points between them.
bool isDotted(std::string_view text) {
  return !text.starts_with('.') && !text.ends_with('.') && text.find("..") == std::string_view::npos;
}

}  // namespace

bool isRightEmail(std::string_view text) {
  const size_t at = text.find('@');
  if (text.size() < 6 || at == 0 || at == std::string_view::npos) return false;
  const std::string_view local = text.substr(0, at), domain = text.substr(at + 1);
  const auto isPlain = [](char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
           (letter >= '0' && letter <= '9') || letter == '_' || letter == '.';
  };
  if (!std::all_of(local.begin(), local.end(), isPlain)) return false;
  if (!isDotted(local) || !isDotted(domain) || domain.find('@') != std::string_view::npos) return false;
  const auto points = std::count(domain.begin(), domain.end(), '.');
  return points >= 1 && points <= 3;
}

}  // namespace qv
