#include "engine/pixels.h"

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
  const uint32_t opacity = color.a + 1u;
  const uint32_t red = (color.r + 1u) * opacity >> 8;
  const uint32_t green = (color.g + 1u) * opacity >> 8;
  const uint32_t blue = (color.b + 1u) * opacity >> 8;
  const auto tinted = [=](uint32_t pixel) {
    return ((pixel & 255) * red >> 8) | ((pixel >> 8 & 255) * green & 0xFF00) |
           ((pixel >> 16 & 255) * blue << 8 & 0xFF0000) | ((pixel >> 24) * opacity << 16 & 0xFF000000);
  };
  if (!shares) {
    for (int index = 0; index < count; ++index) to[index] = over(to[index], tinted(from[index]));
    return;
  }
  for (int index = 0; index < count; ++index) {
    to[index] = over(to[index], scaled(tinted(from[index]), shares[index] + 1u));
  }
}

FOR_WIDE_INSTRUCTIONS
void mixRows(uint32_t* __restrict to, const uint32_t* __restrict first, const uint32_t* __restrict second,
             int count, uint32_t share) {
  for (int index = 0; index < count; ++index) to[index] = between(first[index], second[index], share);
}

}  // namespace engine
