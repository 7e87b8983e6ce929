/*
 * Fields go into a 32-bit word and come out of it by shift and mask. Packing reads its pairs from
 * the last to the first, and analyzeItem uses the same widths to take the item word apart again.
 */
#include "core/packing.h"

#include <algorithm>
#include <stdexcept>

#include "host/log.h"
#include "host/protect.h"

namespace qv {

namespace {
// Shifts by a whole word or more leave nothing, unlike those of the processor.
std::uint32_t shiftLeft(std::uint32_t word, int count) {
  return count >= 32 ? 0 : word << count;
}
std::uint32_t shiftRight(std::uint32_t word, int count) {
  return count >= 32 ? 0 : word >> count;
}
}  // namespace

int bits(std::int64_t word, int low, int count) {
  // Capped at 31 bits, so the result is never a negative int.
  std::uint32_t mask = shiftLeft(1, std::min(count, 31)) - 1;
  return static_cast<int>(shiftRight(static_cast<std::uint32_t>(word), low) & mask);
}

std::int32_t packFields(std::span<const std::int64_t> widthsAndValues) {
  std::uint32_t word = 0;
  int position = 0;
  for (size_t i = widthsAndValues.size(); i >= 2; i -= 2) {
    std::int64_t width = widthsAndValues[i - 2];
    std::int64_t value = widthsAndValues[i - 1];
    // The clamp keeps the shift defined for any width; a field of width 0 takes only the value 0.
    if (value < 0 || value >= std::int64_t{1} << std::clamp<std::int64_t>(width, 0, 62)) {
      host::reportFailure("value out of bit boundry");
    }
    word += shiftLeft(static_cast<std::uint32_t>(value), position);
    position += static_cast<int>(width);
  }
  return static_cast<std::int32_t>(word);
}

std::int32_t packItem(int id, int amount) {
  // packItem(5, 3) gives 5 + 3 * 1024 = 3077.
  return makebits(11, amount, 10, id);
}

ItemAmount analyzeItem(std::int64_t word) {
  return {bits(word, 0, 10), bits(word, 10, 11)};
}

std::string int_to_bytes(std::int64_t number, std::string_view endian, bool isSigned) {
  if (number < 0 && !isSigned) {
    host::KorvaxLog("warning, dropping sign from number converting to unsigned");
    number = -number;
  }
  if (number < INT32_MIN || number > UINT32_MAX) {
    throw std::out_of_range("no room for " + std::to_string(number) + " in four bytes");
  }
  // Negative numbers become their two's complement here: -2 with isSigned gives FE FF FF FF.
  auto word = static_cast<std::uint32_t>(number);
  std::string bytes;
  for (int i = 0; i < 4; ++i) bytes.push_back(static_cast<char>(word >> (8 * i)));
  if (endian == "big") std::reverse(bytes.begin(), bytes.end());
  return bytes;
}

}  // namespace qv
