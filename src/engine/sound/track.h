#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What synthesised sounds are made of: strokes of tones and noise on a track.
namespace engine::sound {

inline constexpr int sampleRate = 44100;

// One channel, a number a sample, of any loudness.
using Track = std::vector<float>;

inline size_t samplesIn(double seconds) {
  return size_t(seconds * sampleRate + 0.5);
}

// One tone or one burst of noise, in seconds and in vibrations a second.
struct Stroke {
  double at = 0;
  double length = 0.2;
  double attack = 0.002;
  double volume = 1;
  double pitch = 440;     // it glides from here
  double pitchEnd = 440;  // to here
  bool held = false;      // stays loud until shortly before its end, as a blown or bowed tone
};

// A partial of a tone: its pitch and level in shares of the lowest one's, and how soon it dies away in shares
// of the length.
struct Partial {
  double ratio;
  double level;
  double life;
};
// By name: sine, soft, wood, string, bell, metal, horn, flute, pad. Null for others.
const std::vector<Partial>* timbreOf(std::string_view name);
std::vector<std::string> timbreNames();

// Both add to what the track holds, and make it longer where it is too short.
void addTone(Track& track, const std::vector<Partial>& timbre, const Stroke& stroke);
// Noise around the pitch; the narrower, the more it whistles. A width of 1 is wind.
void addNoise(Track& track, const Stroke& stroke, double width, uint32_t seed);

// How loud a stroke is at a moment of its life.
double envelope(const Stroke& stroke, double seconds);

// A tone by its name, such as "C5" or "F#3"; a number is taken as it is. 0 when it is neither.
double pitchOf(std::string_view name);
// Of a key on a piano, where 69 is the A of 440.
double pitchOfKey(double key);

}  // namespace engine::sound
