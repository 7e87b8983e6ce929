#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace host {

// How many slips lead from one word to the other: a letter too many, too few or wrong, or two exchanged.
size_t slipsBetween(std::string_view a, std::string_view b);

// "" for a word that is known. Of any other it says so, and what could stand there: the word that is nearly the
// same, or all when they are few.
//
//     notKnown("armour", "word for a figure", words)
//     "armour" is no word for a figure; did you mean "armor"?
std::string notKnown(std::string_view word, std::string_view kind, const std::vector<std::string>& known);

// The names in a map, for the above.
template <typename Map>
std::vector<std::string> keysOf(const Map& map) {
  std::vector<std::string> keys;
  for (const auto& entry : map) keys.emplace_back(entry.first);
  return keys;
}

}  // namespace host
