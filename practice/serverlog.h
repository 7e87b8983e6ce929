#pragma once

#include <string_view>

namespace practice {

// Writes one line to standard output, for whoever looks after the servers. Players can make them say much,
// and choose some of the words: they neither fill the disk nor write lines of their own.
void writeServerLog(std::string_view text);

}  // namespace practice
