/*
 * Turns names of sounds into paths and plays them through the engine while soundSwitch is on.
 * Effects started through startEffect are counted, which is how soundTap knows whether a tap was
 * heard. Music keeps its path and state in audioParam(), so that a track chosen in silence can
 * start when the switch is turned on.
 */
#include "view/sound.h"

#include <set>

#include "core/datatable.h"
#include "engine/audio.h"
#include "player/choices.h"

namespace qv {

namespace {

bool soundSwitch = true;

// The paths that playSound started since the last update of the battle began.
std::set<std::string> startedInUpdate;

// Only ever compared with an earlier value of itself, so it is never reset.
int effectsStarted = 0;

int startEffect(const std::string& path, bool loop) {
  ++effectsStarted;
  int id = engine::audio::playEffect(path, loop);
  // Set again at each start, so a changed effectVolume counts from the next effect on.
  engine::audio::setEffectsVolume(audioParam().effectVolume);
  return id;
}

// Expects state.music to hold the path already.
void startMusic(bool loop) {
  AudioState& state = audioParam();
  engine::audio::playMusic(state.music, loop);
  state.isMusicRepeat = loop;
  state.musicOn = true;
  engine::audio::setMusicVolume(state.musicVolume);
}

}  // namespace

AudioState& audioParam() {
  static AudioState state;
  return state;
}

std::string sound(std::string_view group, std::string_view entry) {
  return lookupDataTable("Sound", "Name", group.empty() ? "general" : group, entry).text();
}

std::string music(std::string_view entry) {
  return sound("music", entry);
}

std::string getSoundPath(const std::string& name) {
  return name.ends_with(".mp3") ? name : "sound/" + name + "_1.mp3";
}

// Effects.

std::optional<int> playEffect(const std::string& name, bool loop) {
  if (!soundSwitch || name.empty()) return std::nullopt;
  return startEffect(getSoundPath(name), loop);
}

void prepareEffect(const std::string& name) {
  engine::audio::prepareEffect(getSoundPath(name));
}

void soundTap(const std::function<void()>& act) {
  // Sounds from playAnimationSound do not pass startEffect, so an act that makes only those still
  // gets the click.
  const int before = effectsStarted;
  act();
  if (effectsStarted == before) playEffect(sound("deo", "common_click_feedback"));
}

void playSound(const std::string& name) {
  if (!soundSwitch || name.empty()) return;
  std::string path = getSoundPath(name);
  // The set holds paths, so "hit" and "sound/hit_1.mp3" count as the same sound.
  if (startedInUpdate.insert(path).second) startEffect(path, false);
}

int playAnimationSound(const std::string& name) {
  return soundSwitch ? engine::audio::playInCrowd(getSoundPath(name)) : 0;
}

void beginSoundUpdate() {
  startedInUpdate.clear();
}

void stopEffect(std::optional<int> id) {
  if (id) engine::audio::stopEffect(*id);
}

void stopAllEffects() {
  engine::audio::stopAllEffects();
}

// Music.

void playMusic(const std::string& name, bool loop) {
  if (name.empty()) return;
  AudioState& state = audioParam();
  std::string path = getSoundPath(name);
  if (path == state.music) return;
  // Has to come before the new path is stored, since stopMusic clears it.
  stopMusic();
  state.music = path;
  // Stays false while the sound is off, which tells turnSoundSwitch to start this track instead of
  // resuming it.
  state.musicOn = false;
  if (soundSwitch) startMusic(loop);
}

void stopMusic() {
  if (!engine::audio::isMusicPlaying()) return;
  engine::audio::stopMusic();
  audioParam().music.clear();
}

void setMusicVolume(double volume) {
  audioParam().musicVolume = volume;
  engine::audio::setMusicVolume(volume);
}

void resetMusicVolume() {
  setMusicVolume(1);
}

// The switch.

bool getSoundSwitch() {
  return soundSwitch;
}

void turnSoundSwitch() {
  soundSwitch = !soundSwitch;
  saveSoundSwitch();
  const AudioState& state = audioParam();
  if (state.music.empty()) return;
  if (!soundSwitch) {
    // The track stays current and musicOn stays true, so the next turn of the switch resumes it.
    if (state.musicOn) engine::audio::pauseMusic();
  } else if (state.musicOn) {
    engine::audio::resumeMusic();
  } else {
    startMusic(state.isMusicRepeat);
  }
}

void checkSoundSwitch() {
  if (!soundSwitch && !audioParam().music.empty()) engine::audio::pauseMusic();
}

void saveSoundSwitch() {
  storeSoundSwitch(soundSwitch);
}

void loadSoundSwitch() {
  // Sets the switch alone; music that is already playing is not touched.
  soundSwitch = storedSoundSwitch();
}

}  // namespace qv
