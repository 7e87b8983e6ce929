#pragma once

#include <filesystem>

#include "engine/sound/room.h"

namespace engine::sound {

// Writes a sound as a file of 16 bits that every player opens. False, with a line in the log, when it cannot.
bool writeWave(const Clip& clip, const std::filesystem::path& file);

}  // namespace engine::sound
