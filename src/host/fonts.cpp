/*
 * Notes each font registration through recordCall, its numbers turned into decimal text, and loads
 * nothing.
 */
#include "host/fonts.h"

#include "host/record.h"

namespace host {

void create_font(const std::string& name, const std::string& file, std::uint32_t color, int size, int style) {
  recordCall("create_font", {name, file, std::to_string(color), std::to_string(size), std::to_string(style)});
}

}  // namespace host
