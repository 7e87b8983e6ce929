#pragma once

#include <functional>
#include <string>

#include "screens/chat/messages.h"

namespace qv::ui::chat {

// Lets the player show a stored battle against somebody to the world or the guild, with a few words on it.
// The function hears when that is done.
void openShareReplay(const SharedBattle& battle, const std::string& opponent,
                     std::function<void()> shared = {});

}  // namespace qv::ui::chat
