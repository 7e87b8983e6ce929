#pragma once

#include <string>

// One track of music and any number of effects. A missing file is silent. Headless runs keep the same ids and
// states.
namespace engine::audio {

void playMusic(const std::string& path, bool loop);
void pauseMusic();
void resumeMusic();
void stopMusic();
// False while the music is paused.
bool isMusicPlaying();
void setMusicVolume(double volume);

int playEffect(const std::string& path, bool loop);
void stopEffect(int id);
void stopAllEffects();
void setEffectsVolume(double volume);

// The whole sound, when the window goes to the background and comes back.
void suspend();
void resume();

}  // namespace engine::audio
