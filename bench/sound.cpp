/*
 * Makes each sound once and reports the slowest effect, and the slowest music by the minute.
 */
#include <algorithm>

#include "bench.h"
#include "engine/sound/soundbook.h"

namespace bench {

void sound() {
  double slowest = 0;
  double music = 0;
  for (const std::string& name : ::engine::sound::soundNames()) {
    const ::engine::sound::Maker maker = ::engine::sound::makerOf("sound/" + name + "_1.mp3");
    double length = 0;
    const double spent = secondsOf([&] { length = maker().seconds(); });
    if (name.starts_with("music") || length > 10) {  // the end of a battle goes on like music
      // Scaled to a minute so that pieces of different length compare: 2 seconds spent on a piece
      // of 30 count as 4.
      music = std::max(music, spent / length * 60);
    } else {
      slowest = std::max(slowest, spent);
    }
  }
  expectReached(slowest > 0 && music > 0, "any sound");
  report("sound.slowest_effect", slowest * 1e3, "ms");
  report("sound.minute_of_music", music * 1e3, "ms");
}

}  // namespace bench
