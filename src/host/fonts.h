#pragma once

#include <cstdint>
#include <string>

namespace host {

// Registers a font under a name. Labels find their fonts by themselves, so the desktop only notes it.
void create_font(const std::string& name, const std::string& file, std::uint32_t color, int size, int style);

}  // namespace host
