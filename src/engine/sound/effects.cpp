/*
 * Reads the list of effects into a book and builds a clip from an entry of it. A line is either a
 * family with its loudness, a sound that belongs to a family, or a tone or noise that adds a layer
 * to the sound last begun, so the order of lines matters. Mistakes are reported through the list
 * and reading goes on with the next line. `makeEffect` relies on what the constructor has checked.
 */
#include "engine/sound/effects.h"

#include <sstream>

#include "engine/canvas.h"
#include "host/listfile.h"
#include "host/spelling.h"

namespace engine::sound {
namespace {

// The `name=number` at the end of a line. What the sound asks for is what may stand there.
class Options {
 public:
  // Takes all words left on the line, so the fixed words must be read before. An option given
  // twice keeps its last number.
  explicit Options(host::ListFile& list) {
    for (std::string field; !(field = list.word()).empty();) {
      const size_t equals = std::min(field.find('='), field.size());
      const auto number = host::numberIn(std::string_view(field).substr(std::min(equals + 1, field.size())));
      if (number) {
        given[field.substr(0, equals)] = *number;
      } else {
        list.complain("\"" + field + "\" is no option with its number, such as length=60");
      }
    }
  }

  // The number of an option, or another one.
  double get(const std::string& name, double otherwise, double highest = 30000) const {
    // Asking is also what makes an option known, with its highest value. `check` must therefore
    // come after the last `get`, or it would complain of options that are in order.
    asked[name] = highest;
    const auto found = given.find(name);
    return found == given.end() ? otherwise : found->second;
  }

  // Tells of options that the sound has not asked for, and of numbers that are out of range.
  void check(const host::ListFile& list) const {
    for (const auto& [name, number] : given) {
      if (const std::string mistake = host::notKnown(name, "option here", host::keysOf(asked));
          !mistake.empty()) {
        list.complain(mistake);
      } else if (number < 0 || number > asked.at(name)) {
        list.complain(name + ": " + std::to_string(int(number)) + " is out of range, 0 to " +
                      std::to_string(int(asked.at(name))));
      }
    }
  }

 private:
  std::map<std::string, double> given;
  mutable std::map<std::string, double> asked;
};

std::vector<std::string> split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

// The strokes of a line: one for each pitch, and all of them as often as the line says, each time a little
// different.
std::vector<Stroke> strokesOf(const std::vector<std::string>& pitches, const Options& options, Dice dice) {
  // An empty result stands for a mistake: one bad pitch or length rejects the whole line. The
  // volume is only ever lowered by the spread, while pitch and timing may go either way.
  constexpr double milli = 0.001;
  std::vector<Stroke> strokes;
  const double step = options.get("step", 0) * milli;
  const double every = options.get("every", 0) * milli;
  const double spread = options.get("spread", 0, 1);
  for (int time = 0; time < int(options.get("times", 1, 20)); ++time) {
    for (size_t i = 0; i < pitches.size(); ++i) {
      const std::vector<std::string> ends = split(pitches[i], '>');
      // With a spread of 0.1 the factor lies between 0.9 and 1.1. Both ends of the pitch share it,
      // so a glide keeps its interval.
      const double change = 1 + spread * dice.between(-1, 1);
      Stroke stroke;
      // Without spread, two pitches with step=50 and every=200 start at 0 and 50 ms, then at 200
      // and 250 ms.
      stroke.at = options.get("at", 0) * milli + double(i) * step + time * every * change;
      stroke.length = options.get("length", 200, 3000) * milli;
      stroke.attack = options.get("attack", 2, 1000) * milli;
      stroke.volume = options.get("volume", 1, 2) * (1 - spread * dice.roll());
      // "400>200" glides from 400 to 200; a pitch without ">" is both first and last part and
      // stays level.
      stroke.pitch = pitchOf(ends.front()) * change;
      stroke.pitchEnd = pitchOf(ends.back()) * change;
      stroke.held = options.get("held", 0, 1) != 0;
      if (stroke.pitch <= 0 || stroke.pitchEnd <= 0 || stroke.length <= 0) return {};
      strokes.push_back(stroke);
    }
  }
  return strokes;
}

}  // namespace

EffectBook::EffectBook() {
  // Points into `effects`; a map leaves its elements in place when others are added, so it stays
  // valid while the list is read.
  Effect* effect = nullptr;
  for (host::ListFile list("sound/effects.txt"); list.next();) {
    const std::string kind = list.word(), first = list.word(), second = list.word();
    const Options options(list);
    std::string mistake = host::notKnown(kind, "beginning of a line", {"family", "sound", "tone", "noise"});
    if (kind == "family") {
      // What is no number becomes 0, which the range below refuses.
      const double loudness = host::numberIn(second).value_or(0);
      if (loudness < -60 || loudness >= 0) mistake = "\"" + second + "\" is no loudness from -60 to -1";
      families[first] = loudness;
    } else if (kind == "sound") {
      if (effects.contains(first)) mistake = "there is another sound \"" + first + "\" above";
      if (!families.contains(second)) mistake = host::notKnown(second, "family", host::keysOf(families));
      effect = &effects[first];
      order.push_back(first);
      effect->family = second;
      effect->loudness = loudnessOf(second);
      effect->wetness = options.get("room", effect->wetness, 1);
    } else if (mistake.empty()) {
      Layer layer;
      layer.noise = kind == "noise";
      layer.timbre = first;
      if (layer.noise) layer.width = host::numberIn(first).value_or(0);
      // The dice start from the number of the line, so a line inserted above gives those below
      // another start.
      layer.strokes = strokesOf(split(second, ','), options, Dice(list.line()));
      if (layer.strokes.empty()) mistake = "\"" + second + "\" is no pitch; it can be C5, 440 or 400>200";
      if (layer.noise && (layer.width <= 0 || layer.width > 2))
        mistake = "\"" + first + "\" is no width from 0.1 to 2";
      if (!layer.noise && !timbreOf(first)) mistake = host::notKnown(first, "timbre", timbreNames());
      if (!effect) mistake = "a sound must begin above this line";
      if (mistake.empty()) effect->layers.push_back(layer);
    }
    if (mistake.empty()) {
      // Checked only when the line is otherwise right, because only then have all its options been
      // asked for. Of several mistakes in a line, the one found last is reported.
      options.check(list);
    } else {
      list.complain(mistake);
    }
  }
}

const EffectBook::Effect* EffectBook::find(const std::string& name) const {
  const auto found = effects.find(name);
  return found == effects.end() ? nullptr : &found->second;
}

double EffectBook::loudnessOf(const std::string& family) const {
  const auto found = families.find(family);
  // An unknown family gets the same loudness as a fresh `Effect`.
  return found == families.end() ? -24 : found->second;
}

Clip makeEffect(const EffectBook::Effect& effect, int variant) {
  static constexpr double tunes[variants] = {1, 1.07, 0.94};
  // `variant` has to be from 1 to 3. The second one turns a pitch of 400 into 428, and its first
  // noise stroke gets the seed 201.
  const double tune = tunes[variant - 1];
  Track track;
  uint32_t seed = uint32_t(variant) * 100;
  for (const EffectBook::Layer& layer : effect.layers) {
    for (Stroke stroke : layer.strokes) {
      stroke.pitch *= tune;
      stroke.pitchEnd *= tune;
      if (layer.noise) {
        addNoise(track, stroke, layer.width, ++seed);
      } else {
        // The pointer is not tested here, as the constructor keeps no tone whose timbre is
        // unknown.
        addTone(track, *timbreOf(layer.timbre), stroke);
      }
    }
  }
  // Values in braces are evaluated from left to right, so the copy is made before the track is
  // moved away.
  Stereo sound{track, std::move(track)};
  addRoom(sound, effect.wetness, false);
  return finish(std::move(sound), effect.loudness, false);
}

}  // namespace engine::sound
