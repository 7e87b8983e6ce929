#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qv {

// The first forbidden word in a text that other players will see, or nothing. The words are the keys of the
// table "dirtywords"; they count wherever they stand, exactly as they are written.
std::optional<std::string> dirtyword_check(std::string_view text);

}  // namespace qv
