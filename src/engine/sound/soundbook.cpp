#include "engine/sound/soundbook.h"

#include "engine/sound/effects.h"
#include "engine/sound/music.h"
#include "engine/sound/voices.h"

namespace engine::sound {
namespace {

struct Lists {
  const EffectBook effects;
  const std::map<std::string, Piece> music = readMusic();
};

const Lists& lists() {
  static const Lists both;
  return both;
}

}  // namespace

Maker makerOf(const std::string& path) {
  const auto& [effects, music] = lists();
  std::string name = path.substr(path.rfind('/') + 1);
  name = name.substr(0, name.find('.'));
  if (name.starts_with("voice_")) {
    const size_t mood = name.rfind('_');
    const Voice voice = voiceOf(art::personOf(name.substr(6, mood - 6)));
    return [voice, mood = name.substr(mood + 1), loudness = effects.loudnessOf("call")] {
      return makeCall(voice, mood, loudness);
    };
  }
  if (name.ends_with("_1")) name.resize(name.size() - 2);
  if (const auto piece = music.find(name); piece != music.end()) {
    return
        [piece = &piece->second, loudness = effects.loudnessOf("music")] { return play(*piece, loudness); };
  }
  if (const auto* effect = effects.find(name)) return [effect] { return makeEffect(*effect); };
  return {};
}

std::vector<std::string> soundNames() {
  std::vector<std::string> names = lists().effects.names();
  for (const auto& [name, piece] : lists().music) names.push_back(name);
  return names;
}

}  // namespace engine::sound
