#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

// Sound and music by name, under the player's sound switch. A name is a path when it ends in ".mp3", else it
// stands for "sound/NAME_1.mp3". Nobody else talks to the audio of the device.
namespace qv {

// The name of a sound by its group and entry, as in sound("common", "back"); empty, and silent, for unknown
// ones. Sounds that belong to no group are under "".
std::string sound(std::string_view group, std::string_view entry);
// The track of "map", or of "chapter" and a chapter id.
std::string music(std::string_view entry);

// What is playing. Callers keep the ids of effects that they stop later, such as the battle's under
// "battleResult".
struct AudioState {
  double effectVolume = 1;
  double musicVolume = 1;
  std::map<std::string, int> effects;
  std::string music;          // the path of the current track, playing or not
  bool musicOn = false;       // it was started, and is at most paused
  bool isMusicRepeat = true;  // the last track that was started loops
};
AudioState& audioParam();

// Nothing while the sound is off.
std::optional<int> playEffect(const std::string& name, bool loop = false);
// For long ones, some seconds before they are needed.
void prepareEffect(const std::string& name);
// Runs what a tap does, and clicks when that has no sound of its own.
void soundTap(const std::function<void()>& act);
// At most once in one battle update.
void playSound(const std::string& name);
// What a figure or an effect sounds like; answers with the effect's id, 0 while the sound is off. Where many
// sound, some are left out.
int playAnimationSound(const std::string& name);
// The battle screen tells here that its next update begins.
void beginSoundUpdate();
void stopEffect(std::optional<int> id);
void stopAllEffects();
// The track that is current already goes on. While the sound is off the track waits for it.
void playMusic(const std::string& name, bool loop = true);
void stopMusic();

bool getSoundSwitch();
void turnSoundSwitch();
// Keeps the music paused while the sound is off, after the game came back from the background.
void checkSoundSwitch();
void saveSoundSwitch();
void loadSoundSwitch();
void setMusicVolume(double volume);
void resetMusicVolume();
std::string getSoundPath(const std::string& name);

}  // namespace qv
