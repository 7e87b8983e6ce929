#pragma once

#include <charconv>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>

namespace host {

constexpr int leastNumber = std::numeric_limits<int>::min();
constexpr int mostNumber = std::numeric_limits<int>::max();

// A number that somebody typed for an option or a setting. Throws std::runtime_error that says what `name`
// needs when it is none, or beyond its bounds.
template <typename Number>
Number typedNumber(const std::string& name, std::string_view text, int least = leastNumber,
                   int most = mostNumber) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, number);
  if (result.ec == std::errc() && result.ptr == end && number >= least && number <= most) return number;
  const bool isBound = least != leastNumber || most != mostNumber;
  throw std::runtime_error(name + " needs a number" +
                           (isBound ? " from " + std::to_string(least) + " to " + std::to_string(most) : ""));
}

}  // namespace host
