#pragma once

#include <optional>
#include <string>
#include <string_view>

// Sound and music by name, under the player's sound switch.
namespace qv {

// The name of a sound by its group and entry, as in sound("common", "back"); empty, and silent, for unknown
// ones.
std::string sound(std::string_view group, std::string_view entry);
// The track of "map" or of "chapter" and a chapter id.
std::string music(std::string_view entry);

std::optional<int> playEffect(const std::string& name, bool loop = false);
// At most once in one battle update.
void playSound(const std::string& name);
void stopEffect(std::optional<int> id);
void stopAllEffects();
void playMusic(const std::string& name, bool loop = true);
void stopMusic();

bool getSoundSwitch();
void turnSoundSwitch();
void checkSoundSwitch();
void saveSoundSwitch();
void loadSoundSwitch();
void setMusicVolume(double volume);
void resetMusicVolume();
std::string getSoundPath(const std::string& name);

}  // namespace qv
