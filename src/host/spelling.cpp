/*
 * Counts the slips between two words and makes a hint of them. `notKnown` looks for the exact word
 * first and then for the nearest by `slipsBetween`, which ignores capitals: "Armor" is unknown
 * beside "armor", but 0 slips away, so it is suggested.
 */
#include "host/spelling.h"

#include <algorithm>
#include <cctype>

namespace host {
namespace {

bool same(char a, char b) {
  return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b));
}

}  // namespace

size_t slipsBetween(std::string_view a, std::string_view b) {
  // `slips[i][j]` is the count for the first i letters of `a` and the first j of `b`. Beside an
  // empty word, every letter is a slip.
  std::vector<std::vector<size_t>> slips(a.size() + 1, std::vector<size_t>(b.size() + 1));
  for (size_t i = 0; i <= a.size(); ++i) {
    for (size_t j = 0; j <= b.size(); ++j) {
      size_t& least = slips[i][j];
      least = std::max(i, j);
      if (i == 0 || j == 0) continue;
      least = std::min(
          {slips[i - 1][j] + 1, slips[i][j - 1] + 1, slips[i - 1][j - 1] + !same(a[i - 1], b[j - 1])});
      // "ab" and "ba" are thus 1 slip apart, not 2.
      const bool exchanged = i > 1 && j > 1 && same(a[i - 1], b[j - 2]) && same(a[i - 2], b[j - 1]);
      if (exchanged) least = std::min(least, slips[i - 2][j - 2] + 1);
    }
  }
  return slips[a.size()][b.size()];
}

std::string notKnown(std::string_view word, std::string_view kind, const std::vector<std::string>& known) {
  if (std::find(known.begin(), known.end(), word) != known.end()) return "";
  constexpr size_t few = 12;
  std::string sentence = "\"" + std::string(word) + "\" is no " + std::string(kind);
  const std::string* nearest = nullptr;
  // One more than is allowed, which is a third of the letters but at least 1: "armour" has 6, so 2
  // slips pass and 3 do not. Each hit lowers it, so the first of equally near words wins.
  size_t least = std::max<size_t>(word.size() / 3, 1) + 1;
  for (const std::string& other : known) {
    // Words of such different lengths are never near.
    if (other.size() + least <= word.size() || word.size() + least <= other.size()) continue;
    const size_t slips = slipsBetween(word, other);
    if (slips >= least) continue;
    least = slips;
    nearest = &other;
  }
  if (nearest) return sentence + "; did you mean \"" + *nearest + "\"?";
  if (known.empty() || known.size() > few) return sentence;
  sentence += "; it can be ";
  for (size_t i = 0; i < known.size(); ++i)
    sentence += (i == 0 ? "" : i + 1 < known.size() ? ", " : " or ") + known[i];
  return sentence;
}

}  // namespace host
