#pragma once

#include <cstdint>

// Players whom one does not want to hear any more, and how they are forgiven.
namespace qv::ui::chat {

void blockPlayer(std::int64_t uid);
// Asks the server who is blocked, and lists them.
void getBlacklist();

}  // namespace qv::ui::chat
