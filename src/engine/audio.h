#pragma once

#include <string>

// One track of music and any number of effects. What has no file is synthesised (`sound/soundbook.h`), and
// sounds as soon as it is made. Until the window opens the device all is silent, with the same ids and
// states.
namespace engine::audio {

void open();
void close();
// Once a frame: begins what has been made meanwhile.
void update();

void playMusic(const std::string& path, bool loop);
void pauseMusic();
void resumeMusic();
void stopMusic();
// False while the music is paused.
bool isMusicPlaying();
void setMusicVolume(double volume);

// One that began in the same frame already sounds once, and keeps an id for each call.
int playEffect(const std::string& path, bool loop);
// Has an effect made before it is needed. A long one could come too late.
void prepareEffect(const std::string& path);
// An effect out of a bustle, such as a blow in a battle. It is silent where too many sound already.
int playInCrowd(const std::string& path);
void stopEffect(int id);
void stopAllEffects();
void setEffectsVolume(double volume);

// The whole sound, when the window goes to the background and comes back.
void suspend();
void resume();

}  // namespace engine::audio
