#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/geometry.h"
#include "engine/texture.h"

// Running the game without a display, at an even pace, so that the same run gives the same picture.
namespace engine {

// Something that a player does at a time of the run.
struct Gesture {
  double at = 0;  // seconds
  Point from;
  Point to;
  double duration = 0;  // of a drag
  std::string text;     // typed instead of a touch
};

// Reads lines of `seconds x y`, `seconds x y x2 y2 duration` and `seconds text WORDS`, places in points. "#"
// opens a remark. Throws with the line's number when a line is none of these.
std::vector<Gesture> readGestures(const std::string& lines);

struct OffscreenRun {
  double seconds = 1;
  int width = 800;
  int height = 480;
  std::vector<Gesture> gestures;
  // Hears the time of the run before each frame.
  std::function<void(double seconds)> beforeFrame;
};
// The last frame.
Image runOffscreen(const OffscreenRun& run);

}  // namespace engine
