#pragma once

#include <functional>

// The panel that tells that the connection to the game server failed. It holds everything until the player
// taps its one button.
namespace qv::errorNet {

// Shows the panel over the running screen. While it is up, only what the button does changes.
void showError(std::function<void()> retry);

}  // namespace qv::errorNet
