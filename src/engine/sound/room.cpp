#include "engine/sound/room.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace engine::sound {
namespace {

using std::numbers::pi;
constexpr double tailSeconds = 0.45;
constexpr double highestPeak = 0.6;
constexpr double silence = 0.0004;

// A sound that comes back again and again, duller each time.
class Echo {
 public:
  explicit Echo(size_t length) : kept(length) {}
  float pass(float in) {
    const float out = kept[place];
    dulled += (out - dulled) * 0.62f;
    kept[place] = in + dulled * 0.74f;
    if (++place == kept.size()) place = 0;
    return out;
  }

 private:
  Track kept;
  size_t place = 0;
  float dulled = 0;
};

// Blurs echoes into one another.
class Blur {
 public:
  explicit Blur(size_t length) : kept(length) {}
  float pass(float in) {
    const float before = kept[place];
    kept[place] = in + before * 0.5f;
    if (++place == kept.size()) place = 0;
    return before - in;
  }

 private:
  Track kept;
  size_t place = 0;
};

// One wall of the room; the other one stands a little further off.
class Wall {
 public:
  explicit Wall(size_t off)
      : echoes{Echo(1116 + off), Echo(1277 + off), Echo(1422 + off), Echo(1557 + off)},
        blurs{Blur(556 + off), Blur(225 + off)} {}
  float pass(float in) {
    float sum = 0;
    for (Echo& echo : echoes) sum += echo.pass(in);
    for (Blur& blur : blurs) sum = blur.pass(sum);
    return sum * 0.25f;
  }

 private:
  std::array<Echo, 4> echoes;
  std::array<Blur, 2> blurs;
};

// Takes off what is too low to hear, an offset above all.
void removeOffset(Track& track, bool loops) {
  const float slowness = float(1 - 2 * pi * 35 / sampleRate);
  float before = 0;
  float out = 0;
  for (int round = loops ? 0 : 1; round < 2; ++round) {
    for (float& sample : track) {
      const float now = sample;
      out = slowness * (out + now - before);
      before = now;
      if (round == 1) sample = out;
    }
  }
}

// Straight up to a third of the room and ever flatter above, never over the highest peak. So many sounds fit
// into one another.
float soften(float value) {
  constexpr float straight = 0.35f;
  const float height = std::fabs(value);
  if (height <= straight) return value;
  const float rest = float(highestPeak) - straight;
  return std::copysign(straight + rest * std::tanh((height - straight) / rest), value);
}

// One ear: a shelf that raises highs, as a head does, and a cut below hearing. For 44100 samples a second.
class Ear {
 public:
  double hear(double in) {
    const double raised = 1.53084123005 * in + shelf[0];
    shelf[0] = -2.65097999515 * in + 1.66365511326 * raised + shelf[1];
    shelf[1] = 1.16907907992 * in - 0.712595428073 * raised;
    const double out = raised + cut[0];
    cut[0] = -2 * raised + 1.98916967363 * out + cut[1];
    cut[1] = raised - 0.989199035787 * out;
    return out;
  }

 private:
  std::array<double, 2> shelf{};
  std::array<double, 2> cut{};
};

}  // namespace

void addRoom(Stereo& sound, double wetness, bool loops) {
  const size_t length = std::max(sound.left.size(), sound.right.size());
  const size_t whole = loops ? length : length + samplesIn(tailSeconds);
  sound.left.resize(whole);
  sound.right.resize(whole);
  const float wet = float(wetness);
  Wall left(0);
  Wall right(23);
  // What a loop ended with still sounds in the room when it begins anew.
  const size_t before = loops ? std::min(length, samplesIn(1.5)) : 0;
  for (size_t i = whole - before; i < whole; ++i) {
    const float heard = (sound.left[i] + sound.right[i]) * 0.5f;
    left.pass(heard);
    right.pass(heard);
  }
  for (size_t i = 0; i < whole; ++i) {
    const float heard = (sound.left[i] + sound.right[i]) * 0.5f;
    sound.left[i] += wet * left.pass(heard);
    sound.right[i] += wet * right.pass(heard);
  }
}

double loudness(const Stereo& sound, double seconds) {
  constexpr double step = 0.05;
  const size_t part = samplesIn(step);
  // The last parts, so that no stroke falls between two moments.
  std::vector<double> sums(size_t(std::lround(seconds / step)));
  std::array<Ear, 2> ears;
  double loudest = 0;
  for (size_t start = 0, turn = 0; start < sound.left.size(); start += part, ++turn) {
    double sum = 0;
    for (size_t i = start; i < std::min(start + part, sound.left.size()); ++i) {
      const double left = ears[0].hear(sound.left[i]);
      const double right = ears[1].hear(sound.right[i]);
      sum += left * left + right * right;
    }
    sums[turn % sums.size()] = sum;
    loudest = std::max(loudest, std::accumulate(sums.begin(), sums.end(), 0.0));
  }
  return 10 * std::log10(loudest / double(sums.size() * part) + 1e-12) - 0.691;
}

Clip finish(Stereo sound, double wantedLoudness, bool loops) {
  removeOffset(sound.left, loops);
  removeOffset(sound.right, loops);
  const float factor = float(std::pow(10, (wantedLoudness - loudness(sound)) / 20));
  size_t length = sound.left.size();
  const auto quiet = [&](size_t i) {
    return std::max(std::fabs(sound.left[i]), std::fabs(sound.right[i])) * factor < silence;
  };
  while (!loops && length > 1 && quiet(length - 1)) --length;
  const size_t fade = std::min(length, samplesIn(0.02));
  Clip clip;
  clip.samples.reserve(length * 2);
  for (size_t i = 0; i < length; ++i) {
    const float share = loops || length - i > fade ? 1 : float(length - 1 - i) / float(fade);
    for (const float value : {sound.left[i], sound.right[i]}) {
      clip.samples.push_back(int16_t(std::lround(soften(value * factor) * share * 32767)));
    }
  }
  return clip;
}

}  // namespace engine::sound
