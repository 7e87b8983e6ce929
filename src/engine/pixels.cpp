/*
 * Loops over rows of premultiplied pixels: laying them over others, faded, tinted or in one
 * colour, shading them, and mixing two rows. The functions that write promise through __restrict
 * that their rows do not overlap, so callers must keep them apart. A count of zero does nothing.
 */
#include "engine/pixels.h"

#include <algorithm>

// Made twice, for machines with wide instructions and for all others.
#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__) && !defined(__clang__)
#define FOR_WIDE_INSTRUCTIONS __attribute__((target_clones("avx2", "default"), optimize("O3")))
#else
#define FOR_WIDE_INSTRUCTIONS
#endif

namespace engine {

// An opaque pixel leaves nothing of the one below, a clear one leaves all of it; asking first would cost
// more.
static inline uint32_t over(uint32_t target, uint32_t source) {
  // An opacity of 255 leaves a share of 1, which rounds each channel to 0; an opacity of 0 leaves
  // 256, the whole pixel. The sum cannot carry into the next channel as long as no colour of the
  // source exceeds its opacity.
  return source + scaled(target, 256 - (source >> 24));
}

FOR_WIDE_INSTRUCTIONS
void blendPixels(uint32_t* __restrict to, const uint32_t* __restrict from, int count) {
  for (int index = 0; index < count; ++index) to[index] = over(to[index], from[index]);
}

FOR_WIDE_INSTRUCTIONS
void blendFaded(uint32_t* __restrict to, const uint32_t* __restrict from, int count, uint32_t share) {
  for (int index = 0; index < count; ++index) to[index] = over(to[index], scaled(from[index], share));
}

FOR_WIDE_INSTRUCTIONS
void blendTinted(uint32_t* __restrict to, const uint32_t* __restrict from, int count, Color4 color,
                 const uint8_t* __restrict shares) {
  // Adding 1 turns 255 into 256, so white at full opacity changes nothing after the shift by 8.
  // Colours take the opacity as well, to stay premultiplied: 127 at an opacity of 127 gives 128 *
  // 128 >> 8 = 64.
  const uint32_t opacity = color.a + 1u;
  const uint32_t red = (color.r + 1u) * opacity >> 8;
  const uint32_t green = (color.g + 1u) * opacity >> 8;
  const uint32_t blue = (color.b + 1u) * opacity >> 8;
  const auto tinted = [=](uint32_t pixel) {
    return ((pixel & 255) * red >> 8) | ((pixel >> 8 & 255) * green & 0xFF00) |
           ((pixel >> 16 & 255) * blue << 8 & 0xFF0000) | ((pixel >> 24) * opacity << 16 & 0xFF000000);
  };
  // Only here may the shares be null; blendColor and shadePixels read theirs without asking.
  if (!shares) {
    for (int index = 0; index < count; ++index) to[index] = over(to[index], tinted(from[index]));
    return;
  }
  for (int index = 0; index < count; ++index) {
    to[index] = over(to[index], scaled(tinted(from[index]), shares[index] + 1u));
  }
}

FOR_WIDE_INSTRUCTIONS
void blendColor(uint32_t* __restrict to, uint32_t color, int count, const uint8_t* __restrict shares) {
  for (int index = 0; index < count; ++index) to[index] = over(to[index], scaled(color, shares[index] + 1u));
}

FOR_WIDE_INSTRUCTIONS
void shadePixels(uint32_t* __restrict to, const double* __restrict changes, int count,
                 const uint8_t* __restrict shares) {
  for (int index = 0; index < count; ++index) {
    const uint32_t pixel = to[index];
    const int opacity = int(pixel >> 24);
    // Scaled by the opacity like the colours: a change of 0.5 with a share of 255 on an opacity of
    // 128 gives 127 * 128 / 255 = 63.
    const int change = int(changes[index] * shares[index]) * opacity / 255;
    // Never above the opacity: colours are multiplied by it.
    const auto shaded = [=](int bits) {
      return uint32_t(std::clamp(int(pixel >> bits & 255) + change, 0, opacity)) << bits;
    };
    const uint32_t changed = shaded(0) | shaded(8) | shaded(16) | (pixel & 0xFF000000);
    to[index] = change == 0 ? pixel : changed;
  }
}

FOR_WIDE_INSTRUCTIONS
int countZeros(const float* numbers, int count) {
  // Whole blocks are summed without stopping inside, which suits wide instructions; the loop after
  // them finds the exact place. With 40 numbers and the first other one at 35, one block passes
  // and single steps go from 32 to 35.
  constexpr int block = 32;
  int zeros = 0;
  for (; zeros + block <= count; zeros += block) {
    int others = 0;
    for (int index = 0; index < block; ++index) others += numbers[zeros + index] != 0;
    if (others > 0) break;
  }
  while (zeros < count && numbers[zeros] == 0) ++zeros;
  return zeros;
}

FOR_WIDE_INSTRUCTIONS
void mixRows(uint32_t* __restrict to, const uint32_t* __restrict first, const uint32_t* __restrict second,
             int count, uint32_t share) {
  for (int index = 0; index < count; ++index) to[index] = between(first[index], second[index], share);
}

}  // namespace engine
