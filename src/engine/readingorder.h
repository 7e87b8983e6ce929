#pragma once

#include <string>

namespace engine {

// A line as it stands on the screen from left to right: words of scripts that run to the left turn around,
// and letters that join have the shapes for it.
std::u32string fromLeftToRight(const std::u32string& line);

}  // namespace engine
