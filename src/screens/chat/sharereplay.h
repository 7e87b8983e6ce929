#pragma once

#include <string>

#include "screens/chat/messages.h"

namespace qv::ui::chat {

// Lets the player show a stored battle against somebody to the world or the guild, with a few words on it.
void openShareReplay(const SharedBattle& battle, const std::string& opponent);

}  // namespace qv::ui::chat
