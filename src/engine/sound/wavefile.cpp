/*
 * Builds the whole file in memory, a RIFF header and then the samples, and hands it to
 * host::writeFile in one call.
 */
#include "engine/sound/wavefile.h"

#include <string>

#include "host/files.h"

namespace engine::sound {

bool writeWave(const Clip& clip, const std::filesystem::path& file) {
  std::string bytes;
  const auto number = [&](uint32_t value, int size) {
    // Least significant byte first, as the format demands, whatever the machine's own order: 300
    // in two bytes becomes 44, then 1.
    for (int i = 0; i < size; ++i) bytes += char(value >> (8 * i) & 255);
  };
  constexpr uint32_t channels = 2;
  constexpr uint32_t frame = channels * sizeof(int16_t);
  const auto length = uint32_t(clip.samples.size() * sizeof(int16_t));
  bytes += "RIFF";
  number(36 + length, 4);
  bytes += "WAVEfmt ";
  number(16, 4);
  number(1, 2);  // plain samples
  number(channels, 2);
  number(sampleRate, 4);
  number(sampleRate * frame, 4);
  number(frame, 2);
  number(16, 2);
  bytes += "data";
  number(length, 4);
  for (const int16_t sample : clip.samples) number(uint16_t(sample), 2);
  return host::writeFile(file, bytes);
}

}  // namespace engine::sound
