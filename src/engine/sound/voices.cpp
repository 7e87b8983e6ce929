/*
 * Works out a voice from a person's looks and speaks short calls with it. voiceOf sets the voice;
 * makeCall takes the syllables of a mood, lays each on one track as a tone plus breath, then adds
 * the room and brings the clip to its loudness. Voice and mood are all that shape a call, so the
 * same two sound the same again.
 */
#include "engine/sound/voices.h"

#include <array>
#include <cmath>
#include <vector>

namespace engine::sound {
namespace {

// Where a mouth strengthens the voice, from "ah" over "eh", "ee" and "oh" to "oo".
struct Resonance {
  double pitch;
  double level;
  double width;
};
using Vowel = std::array<Resonance, 3>;
constexpr std::array<Vowel, 5> vowels{{{{{730, 1, 130}, {1090, 0.55, 150}, {2440, 0.16, 250}}},
                                       {{{530, 1, 110}, {1780, 0.5, 170}, {2480, 0.2, 250}}},
                                       {{{320, 0.6, 90}, {2150, 0.5, 190}, {2900, 0.16, 260}}},
                                       {{{560, 1, 110}, {860, 0.6, 130}, {2410, 0.08, 250}}},
                                       {{{340, 0.6, 90}, {880, 0.7, 130}, {2240, 0.05, 250}}}}};

double strengthened(const Vowel& vowel, double pitch, double throat) {
  double level = 0.015;
  for (const Resonance& resonance : vowel) {
    // Half as strong one width off the middle. A smaller mouth moves the resonances up: with a
    // throat of 1.16 the one at 730 lies at about 847.
    const double off = (pitch / throat - resonance.pitch) / resonance.width;
    level += resonance.level / (1 + off * off);
  }
  return level;
}

// A part of a call. Pitches are shares of the calm one.
struct Syllable {
  double at;
  double length;
  double pitch;
  double pitchEnd;
  int vowel;  // counted from the voice's own
  double volume = 1;
};

std::vector<Syllable> syllablesOf(std::string_view mood) {
  if (mood == "atk") return {{0, 0.24, 1.45, 0.95, 0}};
  if (mood == "atk2") return {{0, 0.12, 1.2, 1.3, 1, 0.8}, {0.12, 0.26, 1.6, 1.05, 0}};
  if (mood == "atk3") return {{0, 0.34, 1.25, 0.8, 3}};
  if (mood == "ult") return {{0, 0.2, 1.1, 1.35, 3, 0.8}, {0.19, 0.72, 1.5, 1.75, 0}};
  if (mood == "Walk") return {{0, 0.2, 1.05, 1, 1, 0.8}, {0.24, 0.34, 1, 0.85, 3}};
  if (mood == "Ready") return {{0, 0.16, 1, 1.1, 3, 0.85}, {0.19, 0.38, 1.3, 1.2, 0}};
  // Any mood not named above ends here, Cheer among them.
  return {{0, 0.15, 1.1, 1.2, 1}, {0.18, 0.15, 1.3, 1.4, 1}, {0.36, 0.46, 1.55, 1.7, 0}};
}

void addSyllable(Track& track, const Voice& voice, const Syllable& syllable) {
  const Vowel& vowel = vowels[size_t(voice.vowel + syllable.vowel) % vowels.size()];
  Stroke stroke;
  stroke.at = syllable.at;
  stroke.length = syllable.length;
  stroke.attack = 0.025;
  stroke.held = true;
  stroke.pitch = voice.pitch * syllable.pitch;
  stroke.pitchEnd = voice.pitch * syllable.pitchEnd;
  // The partials are weighed once, at the middle of the glide, and keep these levels while the
  // pitch moves.
  const double middle = std::sqrt(stroke.pitch * stroke.pitchEnd);
  std::vector<Partial> partials;
  // Half steps between the partials make a voice rough.
  for (int half = 2; half * middle / 2 < 4200 * voice.throat; ++half) {
    // Even halves are whole multiples of the pitch; odd ones lie between and take their strength
    // from growl, so a clear voice has none. With a middle of 120 and a throat of 1, half runs
    // from 2 to 69.
    const double share = half % 2 == 0 ? 1 : voice.growl;
    const double ratio = half / 2.0;
    if (share > 0) {
      partials.push_back(
          {ratio, share * strengthened(vowel, middle * ratio, voice.throat) / std::sqrt(ratio), 1});
    }
  }
  stroke.volume = syllable.volume * (1 - voice.breath);
  addTone(track, partials, stroke);
  // Breath takes from the tone what it gives to the air, which hisses at the vowel's second
  // resonance and does not glide.
  Stroke air = stroke;
  air.pitch = air.pitchEnd = vowel[1].pitch * voice.throat;
  air.volume = syllable.volume * voice.breath;
  addNoise(track, air, 0.5, uint32_t(syllable.at * 1000) + 7);
}

}  // namespace

Voice voiceOf(const art::Person& person) {
  using Body = art::Person::Body;
  Dice dice("voice" + person.name);
  Voice voice;
  // A height of 1.2 at a width of 1 brings 122 down to about 104 before the dice, and the throat
  // to about 0.94.
  const double size = person.height * std::sqrt(person.width);
  voice.pitch = (person.woman ? 215 : 122) * std::pow(size, -0.9) * dice.between(0.88, 1.14);
  voice.throat = (person.woman ? 1.16 : 1) * std::pow(size, -0.35);
  voice.vowel = dice.below(int(vowels.size()));
  voice.breath = dice.between(0.05, 0.14);
  // The body is looked at later and can override growl and breath: a bearded beast growls with
  // 0.55, not 0.18.
  if (!person.beard.empty() || person.stone) voice.growl = 0.18;
  if (person.has("skull")) voice.breath = 0.4;
  switch (person.body) {
    case Body::Human:
      break;
    case Body::Beast:
    case Body::Dragon:
      voice.growl = 0.55;
      voice.breath = 0.25;
      voice.pitch *= person.body == Body::Dragon ? 0.6 : 0.75;
      break;
    case Body::Spider:
      voice.breath = 0.6;
      voice.pitch *= 2.2;
      break;
    case Body::Turtle:
    case Body::Head:
      voice.pitch *= 0.65;
      break;
    case Body::Machine:
      voice.growl = 0.35;
      voice.breath = 0;
      break;
    case Body::Spirit:
      voice.breath = 0.5;
      voice.pitch *= 1.3;
      break;
  }
  return voice;
}

Clip makeCall(const Voice& voice, std::string_view mood, double loudness) {
  Track track;
  for (const Syllable& syllable : syllablesOf(mood)) addSyllable(track, voice, syllable);
  // Braces work from left to right, so the left side has its copy before the right one takes the
  // track away.
  Stereo sound{track, std::move(track)};
  addRoom(sound, 0.22, false);
  return finish(std::move(sound), loudness, false);
}

}  // namespace engine::sound
