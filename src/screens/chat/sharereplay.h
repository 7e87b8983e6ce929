#pragma once

#include <cstdint>
#include <string>

namespace qv::ui::chat {

// Lets the player show a stored battle against somebody to the world or the guild, with a few words on it.
void openShareReplay(std::int64_t recordId, const std::string& opponent);

}  // namespace qv::ui::chat
