#pragma once

#include <cstdint>
#include <vector>

#include "engine/sound/track.h"

// The one room in which everything sounds, and the way from a track to what the device plays.
namespace engine::sound {

// Left and right samples in turn, 16 bits each.
struct Clip {
  std::vector<int16_t> samples;
  double seconds() const { return double(samples.size()) / 2 / sampleRate; }
};

// Both sides of a sound.
struct Stereo {
  Track left;
  Track right;
};

// Lays the room around a sound: a short echo from all sides. A sound that loops is heard as if it had played
// before; any other gets time to fade away.
void addRoom(Stereo& sound, double wetness, bool loops);

// How loud people find the loudest so many seconds of it, in LUFS by ITU-R BS.1770. Ears need about a fifth
// of a second.
double loudness(const Stereo& sound, double seconds = 0.2);

// Brings a sound to that loudness, takes off offset, and silence at its end, and softens peaks instead of
// cutting them.
Clip finish(Stereo sound, double wantedLoudness, bool loops);

}  // namespace engine::sound
