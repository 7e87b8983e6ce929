/*
 * Adds synthesised tones and noise to a track. addTone sums sines from a table, one for each
 * partial, and addNoise filters random numbers around a pitch. Both first lengthen the track, then
 * work in blocks of stepLength samples: envelope and pitchAt are asked once a block, and the level
 * runs in a straight line in between, so that no step in loudness clicks. pitchOf and pitchOfKey
 * turn notes into vibrations a second.
 */
#include "engine/sound/track.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <map>
#include <numbers>
#include <string>

#include "host/spelling.h"

namespace engine::sound {
namespace {

using std::numbers::pi;
// Loudness and pitch are reckoned anew after so many samples.
constexpr size_t stepLength = 32;

// A sine by a phase that runs through all 32 bits in a turn.
class SineTable {
 public:
  SineTable() {
    for (size_t i = 0; i < values.size(); ++i)
      values[i] = float(std::sin(2 * pi * (i + 0.5) / values.size()));
  }
  float at(uint32_t phase) const { return values[phase >> (32 - bits)]; }

 private:
  static constexpr int bits = 13;
  std::array<float, size_t(1) << bits> values;
};
const SineTable sine;

// Rounds start and length apart, just as the callers do: 1.5 samples each make 2 + 2 = 4, where
// rounding their sum would give 3 and the last sample would land past the end. Call it before
// taking a pointer into the track, because resizing can move the samples.
void makeRoom(Track& track, const Stroke& stroke) {
  const size_t end = samplesIn(stroke.at) + samplesIn(stroke.length);
  if (track.size() < end) track.resize(end);
}

double pitchAt(const Stroke& stroke, double seconds) {
  if (stroke.pitch == stroke.pitchEnd) return stroke.pitch;
  // Most of the way is done early, as on a drum or in a shout.
  const double share = 1 - std::exp(-4 * seconds / stroke.length);
  // Gliding from 400 to 100, it is at about 121 after half the length. At the end 98 percent of
  // the way is done.
  return stroke.pitch * std::pow(stroke.pitchEnd / stroke.pitch, share);
}

const std::map<std::string_view, std::vector<Partial>>& timbres() {
  static const std::map<std::string_view, std::vector<Partial>> all{
      {"sine", {{1, 1, 1}}},
      {"soft", {{1, 1, 1}, {2, 0.16, 0.7}, {3, 0.09, 0.5}}},
      {"wood", {{1, 1, 1}, {2.76, 0.3, 0.35}, {5.4, 0.12, 0.2}}},
      {"string",
       {{1, 1, 1}, {2, 0.5, 0.75}, {3, 0.28, 0.55}, {4, 0.14, 0.4}, {5, 0.08, 0.3}, {6, 0.05, 0.2}}},
      {"bell", {{1, 1, 1}, {2, 0.4, 0.8}, {3.01, 0.25, 0.5}, {4.2, 0.16, 0.35}, {5.4, 0.08, 0.25}}},
      {"metal", {{1, 1, 1}, {1.52, 0.8, 0.9}, {2.33, 0.6, 0.7}, {3.18, 0.45, 0.5}, {4.07, 0.3, 0.35}}},
      {"horn", {{1, 1, 1}, {2, 0.75, 1}, {3, 0.5, 0.95}, {4, 0.3, 0.9}, {5, 0.17, 0.8}, {6, 0.09, 0.7}}},
      {"flute", {{1, 1, 1}, {2, 0.22, 1}, {3, 0.08, 0.9}}},
      {"pad", {{1, 1, 1}, {1.004, 0.8, 1}, {2, 0.3, 1}, {2.006, 0.22, 1}, {3, 0.1, 1}}}};
  return all;
}

}  // namespace

double envelope(const Stroke& stroke, double seconds) {
  const double share = seconds / stroke.length;
  if (share < 0 || share >= 1) return 0;
  const double rise = seconds < stroke.attack ? 0.5 - 0.5 * std::cos(pi * seconds / stroke.attack) : 1;
  // The last tenth runs down to 0, as exp(-5) alone would leave a small step at the end.
  if (!stroke.held) return rise * std::exp(-5 * share) * std::min(1.0, (1 - share) * 10);
  // The release takes 0.08 seconds but at most 35 percent of the length: a stroke of 0.4 seconds
  // fades over its last fifth, one of 0.1 over its last 0.035 seconds.
  const double release = std::min(0.35, 0.08 / stroke.length);
  return rise * std::min(1.0, (1 - share) / release) * (1 - 0.25 * share);
}

const std::vector<Partial>* timbreOf(std::string_view name) {
  const auto found = timbres().find(name);
  return found == timbres().end() ? nullptr : &found->second;
}

std::vector<std::string> timbreNames() {
  return host::keysOf(timbres());
}

void addTone(Track& track, const std::vector<Partial>& timbre, const Stroke& stroke) {
  makeRoom(track, stroke);
  // Levels are divided by their sum, so that all partials together stay within the stroke's
  // volume.
  double sum = 0;
  for (const Partial& partial : timbre) sum += partial.level;
  float* const start = track.data() + samplesIn(stroke.at);
  const size_t length = samplesIn(stroke.length);
  constexpr double phasesASample = 4294967296.0 / sampleRate;
  for (size_t number = 0; number < timbre.size(); ++number) {
    const Partial& partial = timbre[number];
    // Nothing above what ears find pleasant.
    if (std::min(stroke.pitch, stroke.pitchEnd) * partial.ratio > 9000) continue;
    Stroke own = stroke;
    own.volume *= partial.level / sum;
    // A held tone keeps its partials.
    const double lives = stroke.held ? 1 : partial.life;
    uint32_t phase = uint32_t(number) * 0x31415926u;
    double level = 0;
    for (size_t done = 0; done < length; done += stepLength) {
      const size_t count = std::min(stepLength, length - done);
      const double seconds = double(done + count) / sampleRate;
      // The envelope of a struck tone already falls by exp(-5 * share). The added factor makes
      // that exp(-5 * share / life), so a partial of life 0.5 fades twice as fast.
      const double next =
          own.volume * envelope(stroke, seconds) * std::exp(-5 * seconds / stroke.length * (1 / lives - 1));
      // A turn is 2^32, so the phase wraps by overflow. The cap keeps a partial that glides
      // upwards below half the sample rate, above which it would come out at a wrong pitch.
      const auto advance =
          uint32_t(std::min(pitchAt(stroke, seconds) * partial.ratio, 20000.0) * phasesASample);
      const float rise = float((next - level) / double(count));
      float now = float(level);
      float* const out = start + done;
      for (size_t i = 0; i < count; ++i) {
        out[i] += sine.at(phase) * now;
        phase += advance;
        now += rise;
      }
      level = next;
    }
  }
}

void addNoise(Track& track, const Stroke& stroke, double width, uint32_t seed) {
  makeRoom(track, stroke);
  float* const start = track.data() + samplesIn(stroke.at);
  const size_t length = samplesIn(stroke.length);
  uint32_t dice = seed * 2654435761u + 1;
  // A filter that lets through what lies around the pitch.
  float low = 0;
  float band = 0;
  const float damping = float(std::clamp(width, 0.02, 1.6));
  // Narrow noise holds less of the whole, so it is raised.
  const double raise = 1.6 / std::sqrt(damping);
  double level = 0;
  for (size_t done = 0; done < length; done += stepLength) {
    const size_t count = std::min(stepLength, length - done);
    const double seconds = double(done + count) / sampleRate;
    const double next = stroke.volume * raise * envelope(stroke, seconds);
    // This cap and the one on damping belong together: at 7000 tuned is about 0.957, and the
    // filter stays steady only while damping is below 2 / tuned - tuned / 2, about 1.61.
    const float tuned = float(2 * std::sin(pi * std::min(pitchAt(stroke, seconds), 7000.0) / sampleRate));
    const float rise = float((next - level) / double(count));
    float now = float(level);
    float* const out = start + done;
    for (size_t i = 0; i < count; ++i) {
      dice = dice * 1664525u + 1013904223u;
      const float rough = float(int32_t(dice)) * (1.0f / 2147483648.0f);
      low += tuned * band;
      band += tuned * (rough - low - damping * band);
      // The filter raises the pitch it is tuned to by 1 / damping, which the factor takes back.
      out[i] += band * damping * now;
      now += rise;
    }
    level = next;
  }
}

double pitchOfKey(double key) {
  return 440 * std::pow(2, (key - 69) / 12);
}

double pitchOf(std::string_view name) {
  static constexpr std::string_view letters = "C D EF G A B";
  if (name.empty()) return 0;
  // The place in letters is the number of half tones above C. A space stands for a black key and
  // is no name itself. "F#3" becomes key 12 * 4 + 5 + 1 = 54.
  const size_t letter = letters.find(name[0]);
  if (letter == std::string_view::npos || name[0] == ' ') {
    double number = 0;
    const auto end = std::from_chars(name.data(), name.data() + name.size(), number);
    return end.ptr == name.data() + name.size() ? number : 0;
  }
  const bool sharp = name.size() > 1 && name[1] == '#';
  if (name.size() != (sharp ? 3u : 2u) || name.back() < '0' || name.back() > '8') return 0;
  return pitchOfKey(12.0 * (name.back() - '0' + 1) + double(letter) + (sharp ? 1 : 0));
}

}  // namespace engine::sound
