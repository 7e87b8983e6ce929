#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/sound/room.h"

namespace engine::sound {

// The sounds of the list sound/effects.txt.
class EffectBook {
 public:
  EffectBook();

  // What a sound is put together from, in the words of the list.
  struct Layer {
    bool noise = false;
    std::string timbre;
    double width = 0.6;
    std::vector<Stroke> strokes;
  };
  struct Effect {
    std::string family;
    double loudness = -24;
    double wetness = 0.2;
    std::vector<Layer> layers;
  };
  // Null for a name that the list lacks.
  const Effect* find(const std::string& name) const;
  // How loud the sounds of a family are.
  double loudnessOf(const std::string& family) const;
  // In the order of the list.
  const std::vector<std::string>& names() const { return order; }

 private:
  std::map<std::string, double> families;
  std::map<std::string, Effect> effects;
  std::vector<std::string> order;
};

// An effect differs a little from one variant to the next, as blows do.
inline constexpr int variants = 3;
Clip makeEffect(const EffectBook::Effect& effect, int variant = 1);

}  // namespace engine::sound
