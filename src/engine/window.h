#pragma once

#include <functional>
#include <string>

#include "engine/geometry.h"

namespace engine {

// What the device tells the game while it runs.
struct WindowHooks {
  std::function<void()> didEnterBackground;
  std::function<void()> willEnterForeground;
  std::function<void()> inBackground;  // a few times a second, while there are no frames
};

// Opens a window of so many pixels and shows the director's scenes in it until it is closed. The left mouse
// button is a finger, the wheel moves what lies under the pointer, Escape is the back key, and the open text
// field knows the keys of any other. A minimised window is in the background. Answers false when there is no
// display.
bool runWindow(const std::string& title, int width, int height, const WindowHooks& hooks);

// Ends `runWindow` or `runOffscreen` after this frame.
void closeWindow();
bool windowClosing();

}  // namespace engine
