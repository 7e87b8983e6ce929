#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/sound/room.h"

// How sounds without a file are made. The lists sound/effects.txt and sound/music.txt say what each one is; a
// hero calls as he looks. A name gives the same sound every time.
namespace engine::sound {

using Maker = std::function<Clip()>;

// Finds out how the sound of that path is made; empty when nobody knows. The maker takes its time and may run
// on any thread, this function only on the game's own.
Maker makerOf(const std::string& path);

// The family whose loudness it has; empty when nobody knows the sound.
std::string familyOf(const std::string& path);

// The names in both lists.
std::vector<std::string> soundNames();

}  // namespace engine::sound
