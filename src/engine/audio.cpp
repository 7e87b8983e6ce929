#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <map>

#include "host/files.h"
#include "host/log.h"

namespace engine::audio {
namespace {

// What plays. Ids and states are kept also when there is no sound card, so the game behaves the same.
struct Effect {
  Mix_Chunk* chunk = nullptr;
  int channel = -1;
  bool loop = false;
};

class Player {
 public:
  // Tried once, at the first sound that has a file.
  bool openDevice() {
    if (!tried) {
      tried = true;
      open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 2048) == 0;
      if (open) {
        Mix_AllocateChannels(32);
      } else {
        host::KorvaxLog(std::string("no sound: ") + SDL_GetError());
      }
    }
    return open;
  }
  bool isOpen() const { return open; }

  // Sounds are loaded once and kept; there are few and they are short.
  Mix_Chunk* chunkOf(const std::string& path) {
    const auto known = chunks.find(path);
    if (known != chunks.end()) return known->second;
    const auto file = host::KorvaxGetResourcePath(path);
    const bool playable = file && openDevice();
    Mix_Chunk* chunk = playable ? Mix_LoadWAV(file->string().c_str()) : nullptr;
    if (playable && !chunk) host::KorvaxLog("sound " + path + " cannot be played: " + Mix_GetError());
    return chunks[path] = chunk;
  }

  // Forgets effects that came to their end.
  void tidy() {
    std::erase_if(effects, [](const auto& entry) {
      const Effect& effect = entry.second;
      if (effect.channel < 0) return !effect.loop;
      return !Mix_Playing(effect.channel) || Mix_GetChunk(effect.channel) != effect.chunk;
    });
  }

  std::map<int, Effect> effects;
  int lastEffect = 0;
  double effectsVolume = 1;

  Mix_Music* music = nullptr;
  bool musicStarted = false;
  bool musicPaused = false;
  bool musicLoops = false;
  double musicVolume = 1;
  bool suspended = false;

 private:
  std::map<std::string, Mix_Chunk*> chunks;
  bool tried = false;
  bool open = false;
};

Player& player() {
  static Player one;
  return one;
}

int mixerVolume(double volume) {
  return int(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME);
}

}  // namespace

void playMusic(const std::string& path, bool loop) {
  stopMusic();
  Player& sound = player();
  sound.musicStarted = true;
  sound.musicPaused = false;
  sound.musicLoops = loop;
  const auto file = host::KorvaxGetResourcePath(path);
  if (!file || !sound.openDevice()) return;
  sound.music = Mix_LoadMUS(file->string().c_str());
  if (!sound.music) {
    host::KorvaxLog("music " + path + " cannot be played: " + Mix_GetError());
    return;
  }
  Mix_VolumeMusic(mixerVolume(sound.musicVolume));
  Mix_PlayMusic(sound.music, loop ? -1 : 0);
  if (sound.suspended) Mix_PauseMusic();
}

void pauseMusic() {
  Player& sound = player();
  if (!sound.musicStarted) return;
  sound.musicPaused = true;
  if (sound.music) Mix_PauseMusic();
}

void resumeMusic() {
  Player& sound = player();
  sound.musicPaused = false;
  if (sound.music && !sound.suspended) Mix_ResumeMusic();
}

void stopMusic() {
  Player& sound = player();
  if (sound.music) {
    Mix_HaltMusic();
    Mix_FreeMusic(sound.music);
  }
  sound.music = nullptr;
  sound.musicStarted = sound.musicPaused = false;
}

bool isMusicPlaying() {
  const Player& sound = player();
  if (!sound.musicStarted || sound.musicPaused) return false;
  return !sound.music || sound.musicLoops || Mix_PlayingMusic();
}

void setMusicVolume(double volume) {
  player().musicVolume = volume;
  if (player().isOpen()) Mix_VolumeMusic(mixerVolume(volume));
}

int playEffect(const std::string& path, bool loop) {
  Player& sound = player();
  sound.tidy();
  Effect effect{sound.chunkOf(path), -1, loop};
  if (effect.chunk && !sound.suspended) {
    effect.channel = Mix_PlayChannel(-1, effect.chunk, loop ? -1 : 0);
    if (effect.channel >= 0) Mix_Volume(effect.channel, mixerVolume(sound.effectsVolume));
  }
  sound.effects[++sound.lastEffect] = effect;
  return sound.lastEffect;
}

void stopEffect(int id) {
  Player& sound = player();
  sound.tidy();
  const auto effect = sound.effects.find(id);
  if (effect == sound.effects.end()) return;
  if (effect->second.channel >= 0) Mix_HaltChannel(effect->second.channel);
  sound.effects.erase(effect);
}

void stopAllEffects() {
  if (player().isOpen()) Mix_HaltChannel(-1);
  player().effects.clear();
}

void setEffectsVolume(double volume) {
  player().effectsVolume = volume;
  if (player().isOpen()) Mix_Volume(-1, mixerVolume(volume));
}

void suspend() {
  player().suspended = true;
  if (!player().isOpen()) return;
  Mix_Pause(-1);
  Mix_PauseMusic();
}

void resume() {
  Player& sound = player();
  sound.suspended = false;
  if (!sound.isOpen()) return;
  Mix_Resume(-1);
  if (!sound.musicPaused) Mix_ResumeMusic();
}

}  // namespace engine::audio
