/*
 * Judges addresses by their spelling alone, without asking any server. `canGetMail` takes what
 * `isRightEmail` accepts and adds a rule for the last word of the domain.
 */
#include "net/accountrules.h"

#include <algorithm>

namespace qv {

bool isRightEmail(std::string_view text) {
  const size_t at = text.find('@');
  if (text.size() < 6 || at == 0 || at == std::string_view::npos) return false;
  const std::string_view local = text.substr(0, at), domain = text.substr(at + 1);
  const auto isPlain = [](char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
           (letter >= '0' && letter <= '9') ||
           std::string_view("_.-+").find(letter) != std::string_view::npos;
  };
  if (!std::all_of(local.begin(), local.end(), isPlain)) return false;
  if (domain.starts_with('.') || domain.ends_with('.') || domain.find("..") != std::string_view::npos ||
      domain.find('@') != std::string_view::npos) {
    return false;
  }
  // Empty parts are ruled out above, so one to three points mean two to four parts.
  const auto points = std::count(domain.begin(), domain.end(), '.');
  return points >= 1 && points <= 3;
}

bool canGetMail(std::string_view address) {
  if (!isRightEmail(address)) return false;
  // No domain ends in a word with digits, save for those that stand for letters of other scripts.
  const std::string_view end = address.substr(address.rfind('.') + 1);
  return end.starts_with("xn--") || end.find_first_of("0123456789") == std::string_view::npos;
}

}  // namespace qv
