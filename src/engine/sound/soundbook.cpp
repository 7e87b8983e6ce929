/*
 * Turns a sound's path into a maker that can build its clip later. The path is cut down to a name
 * and a variant, and the name is looked for first as a call, then as music, then as an effect. The
 * lists are read on first use and stay unchanged from then on, so makers may point into them.
 */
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

bool isCall(const std::string& name) {
  return name.starts_with("voice_");
}

// What the lists call the sound of a path, and which of its variants the path means.
struct Entry {
  std::string name;
  int variant = 1;
};

// The name stands between the last slash and the next dot: "a/hit_2.wav" gives "hit" and variant
// 2, if variants reaches that far. A call keeps its ending whole, as that is its mood.
Entry entryOf(const std::string& path) {
  Entry entry{path.substr(path.rfind('/') + 1)};
  std::string& name = entry.name;
  name = name.substr(0, name.find('.'));
  if (isCall(name) || name.size() < 2 || name[name.size() - 2] != '_') return entry;
  const int variant = name.back() - '0';
  if (variant < 1 || variant > variants) return entry;
  entry.variant = variant;
  name.resize(name.size() - 2);
  return entry;
}

}  // namespace

Maker makerOf(const std::string& path) {
  const auto& [effects, music] = lists();
  const auto [name, variant] = entryOf(path);
  if (isCall(name)) {
    // "voice_bob_atk2" splits into the person "bob" and the mood "atk2". The voice is worked out
    // now, so the maker carries only copies to the other thread.
    const size_t mood = name.rfind('_');
    const Voice voice = voiceOf(art::personOf(name.substr(6, mood - 6)));
    return [voice, mood = name.substr(mood + 1), loudness = effects.loudnessOf("call")] {
      return makeCall(voice, mood, loudness);
    };
  }
  if (const auto piece = music.find(name); piece != music.end()) {
    return
        [piece = &piece->second, loudness = effects.loudnessOf("music")] { return play(*piece, loudness); };
  }
  if (const auto* effect = effects.find(name))
    return [effect, variant = variant] { return makeEffect(*effect, variant); };
  return {};
}

// Asks in the same order as makerOf, so that both mean the same sound.
std::string familyOf(const std::string& path) {
  const auto& [effects, music] = lists();
  const std::string name = entryOf(path).name;
  if (isCall(name)) return "call";
  if (music.contains(name)) return "music";
  const EffectBook::Effect* const effect = effects.find(name);
  return effect ? effect->family : "";
}

std::vector<std::string> soundNames() {
  std::vector<std::string> names = lists().effects.names();
  for (const auto& [name, piece] : lists().music) names.push_back(name);
  return names;
}

}  // namespace engine::sound
