#pragma once

#include <string>
#include <string_view>

namespace qv {

// What the player reads for an error code of the server, such as "not_enough_money", or the code itself when
// nobody gave it a text.
std::string errorText(std::string_view code);

}  // namespace qv
