#pragma once

#include <functional>

namespace engine {

// Runs what a tap does. Whatever tells taps from drags comes through here, so that the game can answer each
// tap in the same way, such as by a sound.
void runTap(const std::function<void()>& act);

// What runs it in place of a plain call.
void setTapRunner(std::function<void(const std::function<void()>& act)> runner);

}  // namespace engine
