/*
 * Plays written gestures against the director at a fixed 30 frames a second and returns the
 * picture at the end. readGestures turns lines of text into gestures; runOffscreen feeds them in
 * as touches or typed text before each step of the director, and draws once after the last one.
 * Time is counted from the frame number and not from a clock, so a slow machine gets the same
 * times.
 */
#include "engine/offscreen.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "engine/textinput.h"
#include "engine/window.h"

namespace engine {
namespace {

constexpr double framesASecond = 30;

// How far a gesture has come.
struct Finger {
  // Points into the run's list, which must stay unchanged while the fingers move.
  const Gesture* gesture;
  bool down = false;
  bool done = false;
};

// Called once a frame. A gesture at 1.0 lasting 0.5 begins in frame 30, moves from frame 31 on,
// and in frame 45 both moves to its goal and lifts.
void move(Finger& finger, double now, int id) {
  const Gesture& gesture = *finger.gesture;
  if (finger.done || now < gesture.at) return;
  if (!gesture.text.empty()) {
    EditBox::typeText(gesture.text);
    finger.done = true;
    return;
  }
  if (!finger.down) {
    finger.down = true;
    director().touch({TouchPhase::Began, gesture.from, id});
    return;
  }
  // Without a duration the share is 1 at once, so a tap lifts in the frame after it began, with no
  // move between.
  const double share = gesture.duration > 0 ? std::min(1.0, (now - gesture.at) / gesture.duration) : 1;
  const Point place = gesture.from + (gesture.to - gesture.from) * share;
  if (gesture.duration > 0) director().touch({TouchPhase::Moved, place, id});
  if (share >= 1) {
    finger.done = true;
    director().touch({TouchPhase::Ended, place, id});
  }
}

}  // namespace

std::vector<Gesture> readGestures(const std::string& lines) {
  std::vector<Gesture> gestures;
  std::istringstream stream(lines);
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    // Counts skipped lines too, so the number in the error is that of the text.
    ++number;
    if (line.ends_with('\r')) line.pop_back();
    if (line.starts_with('#') || line.find_first_not_of(" \t") == std::string::npos) continue;
    std::istringstream fields(line);
    Gesture gesture;
    std::string word;
    bool sound = bool(fields >> gesture.at >> word);
    if (sound && word == "text") {
      std::getline(fields >> std::ws, gesture.text);
      sound = !gesture.text.empty();
    } else if (sound) {
      std::istringstream first(word);
      sound = bool(first >> gesture.from.x) && bool(fields >> gesture.from.y);
      gesture.to = gesture.from;
      // "1.5 100 200" is a tap; anything after the first place must give a second place and a
      // duration, as in "1.5 100 200 300 200 0.5".
      if (sound && !(fields >> std::ws).eof()) {
        sound = bool(fields >> gesture.to.x >> gesture.to.y >> gesture.duration);
      }
    }
    if (!sound) throw std::runtime_error("taps, line " + std::to_string(number) + ": cannot be understood");
    gestures.push_back(std::move(gesture));
  }
  return gestures;
}

Image runOffscreen(const OffscreenRun& run) {
  director().setFrameSize({double(run.width), double(run.height)});
  PixelRenderer renderer(run.width, run.height);
  std::vector<Finger> fingers;
  for (const Gesture& gesture : run.gestures) fingers.push_back({&gesture});
  // Two seconds give 60 frames, the last at 59 / 30, about 1.97, so a gesture set for 2.0 does not
  // begin.
  const int frames = std::max(1, int(run.seconds * framesASecond + 0.5));
  for (int frame = 0; frame < frames && !windowClosing(); ++frame) {
    const double now = frame / framesASecond;
    if (run.beforeFrame) run.beforeFrame(now);
    // The index serves as the touch's id, so gestures that overlap in time act as separate
    // fingers.
    for (size_t index = 0; index < fingers.size(); ++index) move(fingers[index], now, int(index));
    director().step(1 / framesASecond);
  }
  director().draw(renderer);
  return renderer.capture();
}

}  // namespace engine
