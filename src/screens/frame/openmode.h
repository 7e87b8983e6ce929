#pragma once

#include <functional>

#include "net/request.h"

namespace qv::ui {

// Modes of the game that open once the server has told how things stand there.
enum class ServerMode { arena, crusade, guild };

// Asks, and opens the mode over the current screen, unless the player has gone elsewhere by then. The
// function runs afterwards in any case.
void openServerMode(ServerMode mode, const Owner& owner, std::function<void()> ended = {});

}  // namespace qv::ui
