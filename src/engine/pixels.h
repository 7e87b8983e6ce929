#pragma once

#include <cstdint>

#include "engine/geometry.h"

// Arithmetic with pixels whose colours are multiplied by their opacity.
namespace engine {

// Two channels of a pixel at a time, each with room for a product.
constexpr uint32_t pairs = 0x00FF00FF;

// All four channels times share / 256.
inline uint32_t scaled(uint32_t pixel, uint32_t share) {
  return ((pixel & pairs) * share >> 8 & pairs) | ((pixel >> 8 & pairs) * share & ~pairs);
}

// Between two pixels; a share of 256 gives the second.
inline uint32_t between(uint32_t first, uint32_t second, uint32_t share) {
  const uint32_t rest = 256 - share;
  return (((first & pairs) * rest + (second & pairs) * share) >> 8 & pairs) |
         (((first >> 8 & pairs) * rest + (second >> 8 & pairs) * share) & ~pairs);
}

inline uint32_t premultiplied(Color4 color) {
  const auto part = [&](int channel) { return uint32_t((channel * color.a + 127) / 255); };
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | uint32_t(color.a) << 24;
}

// Rows of pixels. The compiler makes them for wide instructions, too, and the machine's are taken when it
// runs.

// Lays pixels over others.
void blendPixels(uint32_t* to, const uint32_t* from, int count);
// The same with their share, out of 256.
void blendFaded(uint32_t* to, const uint32_t* from, int count, uint32_t share);
// The same in a colour; each pixel may have a share of its own, out of 255.
void blendTinted(uint32_t* to, const uint32_t* from, int count, Color4 color, const uint8_t* shares);
// Lays a colour, multiplied by its opacity, over pixels; each has a share of its own, out of 255.
void blendColor(uint32_t* to, uint32_t color, int count, const uint8_t* shares);
// Makes pixels brighter or darker by these changes, out of 1; each has a share of its own, out of 255.
void shadePixels(uint32_t* to, const double* changes, int count, const uint8_t* shares);
// How many zeros stand before the first other number.
int countZeros(const float* numbers, int count);
// Between two rows; a share of 256 gives the second.
void mixRows(uint32_t* to, const uint32_t* first, const uint32_t* second, int count, uint32_t share);

}  // namespace engine
