#include "engine/sound/effects.h"

#include <sstream>

#include "engine/canvas.h"
#include "host/files.h"
#include "host/log.h"

namespace engine::sound {
namespace {

using Options = std::map<std::string, double>;

std::vector<std::string> split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

double optionOr(const Options& options, const char* name, double otherwise) {
  const auto found = options.find(name);
  return found == options.end() ? otherwise : found->second;
}

// The strokes of a line: one for each pitch, and all of them as often as the line says, each time a little
// different.
std::vector<Stroke> strokesOf(const std::vector<std::string>& pitches, const Options& options, Dice dice) {
  constexpr double milli = 0.001;
  std::vector<Stroke> strokes;
  const double step = optionOr(options, "step", 0) * milli;
  const double every = optionOr(options, "every", 0) * milli;
  const double spread = optionOr(options, "spread", 0);
  for (int time = 0; time < int(optionOr(options, "times", 1)); ++time) {
    for (size_t i = 0; i < pitches.size(); ++i) {
      const std::vector<std::string> ends = split(pitches[i], '>');
      const double change = 1 + spread * dice.between(-1, 1);
      Stroke stroke;
      stroke.at = optionOr(options, "at", 0) * milli + double(i) * step + time * every * change;
      stroke.length = optionOr(options, "length", 200) * milli;
      stroke.attack = optionOr(options, "attack", 2) * milli;
      stroke.volume = optionOr(options, "volume", 1) * (1 - spread * dice.roll());
      stroke.pitch = pitchOf(ends.front()) * change;
      stroke.pitchEnd = pitchOf(ends.back()) * change;
      stroke.held = optionOr(options, "held", 0) != 0;
      if (stroke.pitch <= 0 || stroke.pitchEnd <= 0 || stroke.length <= 0) return {};
      strokes.push_back(stroke);
    }
  }
  return strokes;
}

}  // namespace

EffectBook::EffectBook() {
  std::istringstream lines(host::KorvaxGetFileData("sound/effects.txt").value_or(""));
  Effect* effect = nullptr;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    std::istringstream fields(line);
    std::string kind;
    if (!(fields >> kind) || kind[0] == '#') continue;
    std::string first;
    std::string second;
    fields >> first >> second;
    Options options;
    for (std::string field; fields >> field;) {
      const size_t equals = std::min(field.find('='), field.size() - 1);
      options[field.substr(0, equals)] = std::atof(field.c_str() + equals + 1);
    }
    bool understood = !second.empty();
    if (kind == "family") {
      families[first] = std::atof(second.c_str());
    } else if (kind == "sound") {
      understood = understood && families.contains(second);
      effect = &effects[first];
      order.push_back(first);
      effect->family = second;
      effect->loudness = loudnessOf(second);
      effect->wetness = optionOr(options, "room", effect->wetness);
    } else if (effect && (kind == "tone" || kind == "noise")) {
      Layer layer;
      layer.noise = kind == "noise";
      layer.timbre = first;
      if (layer.noise) layer.width = std::atof(first.c_str());
      layer.strokes = strokesOf(split(second, ','), options, Dice(line));
      understood = !layer.strokes.empty() && (layer.noise ? layer.width > 0 : timbreOf(first) != nullptr);
      if (understood) effect->layers.push_back(layer);
    } else {
      understood = false;
    }
    if (!understood)
      host::KorvaxLog("sound/effects.txt:" + std::to_string(number) + " is not understood: " + line);
  }
}

const EffectBook::Effect* EffectBook::find(const std::string& name) const {
  const auto found = effects.find(name);
  return found == effects.end() ? nullptr : &found->second;
}

double EffectBook::loudnessOf(const std::string& family) const {
  const auto found = families.find(family);
  return found == families.end() ? -24 : found->second;
}

Clip makeEffect(const EffectBook::Effect& effect, int variant) {
  static constexpr double tunes[variants] = {1, 1.07, 0.94};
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
        addTone(track, *timbreOf(layer.timbre), stroke);
      }
    }
  }
  Stereo sound{track, std::move(track)};
  addRoom(sound, effect.wetness, false);
  return finish(std::move(sound), effect.loudness, false);
}

}  // namespace engine::sound
