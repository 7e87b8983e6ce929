#pragma once

#include <string>
#include <string_view>

namespace practice {

// How a name looks: two that nobody can tell apart look the same, such as one with a Latin and one with a
// Cyrillic "a". "" for a name that nobody can read or write, as it has nothing but blanks, or letters that
// are invisible or on no keyboard.
std::string looksOf(std::string_view name);

}  // namespace practice
