#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string_view>
#include <utility>

#include "engine/sound/crowd.h"
#include "engine/sound/effects.h"
#include "engine/sound/soundmaker.h"
#include "host/files.h"
#include "host/log.h"

namespace engine::audio {
namespace {

// Music that was synthesised has two channels by turns, so that one piece fades while the next begins. The
// others are for effects.
constexpr int musicChannels = 2;
constexpr int channels = 32;
constexpr int musicFade = 400;  // thousandths of a second
// An effect that could not be made within this time is left out.
constexpr double tooLate = 0.25;

double secondsNow() {
  return double(SDL_GetTicks64()) / 1000;
}

int mixerVolume(double volume) {
  return int(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME);
}

// What plays. Ids and states are kept also when there is no sound card, so the game behaves the same.
struct Effect {
  std::string path;
  bool loop = false;
  double asked = 0;
  int channel = -1;
  bool waits = true;  // for its sound to be made
};

// The sound card, and the sounds that it has played.
class Device {
 public:
  Device() {
    // Synthesised sounds fit this form alone, so the card's own is none of our business.
    {
      const host::ErrorsToLog errors;
      open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
             Mix_OpenAudioDevice(sound::sampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    }
    if (!open) {
      std::cerr << "No sound card can be used, so the game is silent.\n";
      host::KorvaxLog(std::string("no sound: ") + SDL_GetError());
      return;
    }
    Mix_AllocateChannels(channels);
    Mix_ReserveChannels(musicChannels);
  }
  ~Device() {
    if (!open) return;
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    for (const auto& [path, chunk] : chunks) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
  }
  Device(const Device&) = delete;
  Device& operator=(const Device&) = delete;

  bool isOpen() const { return open; }

  // Null while a sound is being made, and for one that there is not. Effects are kept; there are few and they
  // are short.
  Mix_Chunk* chunkOf(const std::string& path) {
    Mix_Chunk*& chunk = chunks[path];
    if (chunk) return chunk;
    if (const auto file = host::KorvaxGetResourcePath(path)) {
      chunk = Mix_LoadWAV(file->string().c_str());
      if (!chunk) host::KorvaxLog("sound " + path + " cannot be played: " + Mix_GetError());
    } else if (const sound::Clip* clip = maker.find(path)) {
      auto* bytes = reinterpret_cast<const Uint8*>(clip->samples.data());
      // The mixer only reads them.
      chunk = Mix_QuickLoad_RAW(const_cast<Uint8*>(bytes), Uint32(clip->samples.size() * sizeof(int16_t)));
    }
    return chunk;
  }

  // Music is long, so only what plays is kept.
  void forget(const std::string& path) {
    const auto known = chunks.find(path);
    if (known == chunks.end()) return;
    if (known->second) Mix_FreeChunk(known->second);
    chunks.erase(known);
    maker.forget(path);
  }

 private:
  bool open = false;
  std::map<std::string, Mix_Chunk*> chunks;
  sound::SoundMaker maker;
};

struct Music {
  std::string path;
  bool loops = false;
  bool paused = false;
  bool waits = true;          // for its sound to be made
  Mix_Music* file = nullptr;  // when it comes from one
  Mix_Chunk* made = nullptr;  // when it was synthesised
  int channel = 0;            // for that
};

class Player {
 public:
  std::unique_ptr<Device> device;
  std::map<int, Effect> effects;
  int lastEffect = 0;
  double effectsVolume = 1;
  std::optional<Music> music;
  std::optional<Music> leaving;  // fades out
  double musicVolume = 1;
  bool suspended = false;
  sound::Crowd crowd;
  std::map<std::string, int> turns;  // how often each blow has sounded
  // The paths that began in this frame. What two parts of a screen ask for at once sounds once, since twice
  // it is only louder.
  std::set<std::string> begun;

  bool isOpen() const { return device && device->isOpen(); }

  int add(const std::string& path, bool loop, bool audible) {
    tidy();
    effects[++lastEffect] = {path, loop, secondsNow(), -1, audible && isOpen() && !suspended};
    begin(effects[lastEffect]);
    return lastEffect;
  }

  // Blow after blow the same sample would rattle. Where a file takes the place of a made sound, its variants
  // are files, too, or there are none.
  std::string nextVariant(const std::string& path) {
    constexpr std::string_view first = "_1.mp3";
    if (!path.ends_with(first)) return path;
    const int variant = turns[path]++ % sound::variants + 1;
    const std::string next =
        path.substr(0, path.size() - first.size()) + "_" + std::to_string(variant) + ".mp3";
    return host::KorvaxGetResourcePath(path) && !host::KorvaxGetResourcePath(next) ? path : next;
  }

  void begin(Effect& effect) {
    if (!effect.waits || !isOpen()) return;
    if (!effect.loop && secondsNow() - effect.asked > tooLate) {
      effect.waits = false;
      return;
    }
    Mix_Chunk* const chunk = device->chunkOf(effect.path);
    if (!chunk) return;
    effect.waits = false;
    const int channel = Mix_PlayChannel(-1, chunk, effect.loop ? -1 : 0);
    if (channel < 0) return;
    // Whatever had the channel before has ended.
    for (auto& [id, other] : effects) {
      if (other.channel == channel) other.channel = -1;
    }
    effect.channel = channel;
    Mix_Volume(channel, mixerVolume(effectsVolume));
  }

  void beginMusic() {
    if (!music || !music->waits || !isOpen()) return;
    const auto file = host::KorvaxGetResourcePath(music->path);
    if (file) {
      music->waits = false;
      music->file = Mix_LoadMUS(file->string().c_str());
      if (!music->file) {
        host::KorvaxLog("music " + music->path + " cannot be played: " + Mix_GetError());
        return;
      }
      Mix_PlayMusic(music->file, music->loops ? -1 : 0);
    } else {
      music->made = device->chunkOf(music->path);
      if (!music->made) return;
      music->waits = false;
      Mix_FadeInChannel(music->channel, music->made, music->loops ? -1 : 0, musicFade);
    }
    showMusicState();
  }

  void endMusic() {
    const Music last = *std::exchange(music, std::nullopt);
    if (!isOpen()) return;
    forgetLeaving();
    Mix_HaltMusic();
    if (last.file) Mix_FreeMusic(last.file);
    // On a channel that is paused, it would never come to its end.
    if (!last.made || last.paused || suspended || !Mix_FadeOutChannel(last.channel, musicFade))
      Mix_HaltChannel(last.channel);
    leaving = last;
  }

  void forgetLeaving() {
    if (!leaving) return;
    Mix_HaltChannel(leaving->channel);
    // It may have been called back meanwhile.
    if (!music || music->path != leaving->path) device->forget(leaving->path);
    leaving.reset();
  }

  // Brings the mixer in line with volume and pause.
  void showMusicState() {
    if (!isOpen() || !music || music->waits) return;
    Mix_VolumeMusic(mixerVolume(musicVolume));
    // The channel's own volume belongs to the fade at the beginning.
    if (music->made) Mix_VolumeChunk(music->made, mixerVolume(musicVolume));
    if (music->paused || suspended) {
      Mix_PauseMusic();
      Mix_Pause(music->channel);
    } else {
      Mix_ResumeMusic();
      Mix_Resume(music->channel);
    }
  }

  // Forgets effects that came to their end.
  void tidy() {
    std::erase_if(effects, [](const auto& entry) {
      const Effect& effect = entry.second;
      if (effect.waits) return false;
      return effect.channel < 0 ? !effect.loop : !Mix_Playing(effect.channel);
    });
  }
};

Player& player() {
  static Player one;
  return one;
}

}  // namespace

void open() {
  player().device = std::make_unique<Device>();
}

void close() {
  stopAllEffects();
  stopMusic();
  player().leaving.reset();
  player().device.reset();
}

void update() {
  player().begun.clear();
  for (auto& [id, effect] : player().effects) player().begin(effect);
  player().beginMusic();
  if (player().leaving && !Mix_Playing(player().leaving->channel)) player().forgetLeaving();
}

void playMusic(const std::string& path, bool loop) {
  stopMusic();
  Player& sound = player();
  sound.music = Music{path, loop};
  if (sound.leaving) sound.music->channel = (sound.leaving->channel + 1) % musicChannels;
  sound.beginMusic();
}

void pauseMusic() {
  if (!player().music) return;
  player().music->paused = true;
  player().showMusicState();
}

void resumeMusic() {
  if (!player().music) return;
  player().music->paused = false;
  player().showMusicState();
}

void stopMusic() {
  if (player().music) player().endMusic();
}

bool isMusicPlaying() {
  const Player& sound = player();
  if (!sound.music || sound.music->paused) return false;
  if (!sound.isOpen() || sound.music->waits || sound.music->loops) return true;
  return sound.music->file ? Mix_PlayingMusic() : Mix_Playing(sound.music->channel);
}

void setMusicVolume(double volume) {
  player().musicVolume = volume;
  player().showMusicState();
}

int playEffect(const std::string& path, bool loop) {
  return player().add(path, loop, player().begun.insert(path).second);
}

void prepareEffect(const std::string& path) {
  if (player().isOpen()) player().device->chunkOf(path);
}

int playInCrowd(const std::string& path) {
  Player& sound = player();
  const bool audible = sound.crowd.admit(path, secondsNow());
  return sound.add(audible ? sound.nextVariant(path) : path, false, audible);
}

void stopEffect(int id) {
  Player& sound = player();
  sound.tidy();
  const auto effect = sound.effects.find(id);
  if (effect == sound.effects.end()) return;
  // Cut off, it would click.
  constexpr int fade = 40;
  if (effect->second.channel >= 0) Mix_FadeOutChannel(effect->second.channel, fade);
  sound.effects.erase(effect);
}

void stopAllEffects() {
  if (player().isOpen()) {
    for (int channel = musicChannels; channel < channels; ++channel) Mix_HaltChannel(channel);
  }
  player().effects.clear();
}

void setEffectsVolume(double volume) {
  player().effectsVolume = volume;
  if (!player().isOpen()) return;
  for (int channel = musicChannels; channel < channels; ++channel) Mix_Volume(channel, mixerVolume(volume));
}

void suspend() {
  player().suspended = true;
  if (player().isOpen()) Mix_Pause(-1);
  player().showMusicState();
}

void resume() {
  player().suspended = false;
  if (player().isOpen()) Mix_Resume(-1);
  player().showMusicState();
}

}  // namespace engine::audio
