/*
 * Recolours or blurs pictures pixel by pixel, by named looks from one table. A look must be loaded
 * before `shaderLoaded` and `shaderOpacity` honour it, whereas `applyShader` goes by the table
 * alone and does not ask whether the look is loaded. The opacity of a look is not worked into the
 * pixels; `shaderOpacity` hands it out separately.
 */
#include "engine/shader.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>
#include <set>
#include <vector>

#include "host/log.h"

namespace engine {
namespace {

struct Light {
  double red;
  double green;
  double blue;
};

// How a look changes one pixel: its grey is mixed with the own colour and multiplied by a cast.
struct Look {
  double gray;       // 1 leaves no colour of its own
  Light cast;        // what the result is multiplied by
  double lift;       // added brightness, as of frost
  double opacity;    // of the whole picture
  double edges = 0;  // how white the rim of the shape gets
};

const std::map<std::string, Look, std::less<>> looks{
    {"GrayScalingShader", {1, {1, 1, 1}, 0, 1}},
    {"StoneShader", {1, {0.86, 0.84, 0.78}, -0.06, 1}},
    {"FrozenShader", {0.65, {0.62, 0.86, 1.1}, 0.12, 1}},
    {"IceShader", {0.7, {0.74, 0.94, 1.12}, 0.2, 1, 0.9}},
    {"EmberShader", {0.6, {1.3, 0.58, 0.44}, 0, 1}},
    {"StormShader", {0.6, {1.25, 1.02, 0.42}, 0, 1}},
    {"PoisonShader", {0.6, {0.55, 1.1, 0.45}, 0.02, 1}},
    {"BanishShader", {0.6, {0.92, 0.78, 1.15}, 0.1, 0.5}},
    {"InvisibleShader", {0, {1, 1, 1}, 0, 1.0 / 3}},
    {"MirrorShader", {0.5, {0.55, 0.75, 1.2}, 0.05, 0.8}},
    {"Blur", {0, {1, 1, 1}, 0, 1}},
};

std::set<std::string, std::less<>>& loaded() {
  static std::set<std::string, std::less<>> names;
  return names;
}

// True when the shape ends within two pixels of this place.
bool isRim(const Image& image, int x, int y) {
  constexpr int reach = 2;
  for (const auto& [dx, dy] : {std::pair{reach, 0}, {-reach, 0}, {0, reach}, {0, -reach}}) {
    const int besideX = x + dx;
    const int besideY = y + dy;
    // Outside the picture counts as outside the shape, so a shape that touches the border has a
    // rim there. A neighbour with an opacity below 128 ends the shape too.
    if (besideX < 0 || besideY < 0 || besideX >= image.width || besideY >= image.height ||
        image.row(besideY)[besideX] >> 24 < 128) {
      return true;
    }
  }
  return false;
}

// Each pixel becomes the mean of those around it; beyond an edge, its last pixel goes on.
Image blurred(const Image& image, double radius) {
  // Radius 1 gives a reach of 2 and a window of 5 pixels; however small the radius, one pixel to
  // each side takes part.
  const int reach = std::max(1, int(std::lround(radius * 2)));
  const int window = 2 * reach + 1;
  // Saves a division for each channel; the largest sum, 255 times the window, is still a valid
  // index.
  std::vector<uint8_t> means;  // by the sum of a window
  for (int sum = 0; sum <= 255 * window; ++sum) means.push_back(uint8_t(sum / window));

  Image result = image;
  std::vector<std::array<uint8_t, 4>> line;
  const auto smooth = [&](uint8_t* first, int count, size_t stride) {
    line.resize(size_t(count));
    // The line is copied first because the results overwrite it while later sums still need the
    // old values.
    for (int index = 0; index < count; ++index) std::memcpy(&line[size_t(index)], first + index * stride, 4);
    const auto at = [&](int index) { return line[size_t(std::clamp(index, 0, count - 1))]; };
    std::array<int, 4> sums{};
    // The sums start one pixel short of the window. The loop below adds the pixel at `index +
    // reach`, writes the mean, then takes off the one at `index - reach`, so the work for a pixel
    // does not grow with the radius.
    for (int near = -reach; near < reach; ++near) {
      for (size_t channel = 0; channel < 4; ++channel) sums[channel] += at(near)[channel];
    }
    for (int index = 0; index < count; ++index) {
      const auto next = at(index + reach), last = at(index - reach);
      for (size_t channel = 0; channel < 4; ++channel) {
        sums[channel] += next[channel];
        first[index * stride + channel] = means[size_t(sums[channel])];
        sums[channel] -= last[channel];
      }
    }
  };
  const size_t rowBytes = size_t(image.width) * 4;
  // Rows and then columns together give the mean of a square; the second pass smooths the result
  // of the first once more.
  for (int pass = 0; pass < 2; ++pass) {
    for (int y = 0; y < image.height; ++y) smooth(&result.pixels[size_t(y) * rowBytes], image.width, 4);
    for (int x = 0; x < image.width; ++x) smooth(&result.pixels[size_t(x) * 4], image.height, rowBytes);
  }
  return result;
}

}  // namespace

void KorvaxLoadShader(std::string_view name) {
  if (looks.find(name) == looks.end()) {
    host::KorvaxLog("no shader is named " + std::string(name));
    return;
  }
  loaded().emplace(name);
}

bool shaderLoaded(std::string_view name) {
  if (name.empty() || loaded().find(name) != loaded().end()) return true;
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second) {
    host::KorvaxLog("shader " + std::string(name) + " is not loaded; the default one is used");
  }
  return false;
}

double shaderOpacity(std::string_view name) {
  if (name.empty() || loaded().find(name) == loaded().end()) return 1;
  // This look is certain to be found, since only names from the table get into `loaded()`.
  return looks.find(name)->second.opacity;
}

Image applyShader(const Image& image, std::string_view name, double blurRadius) {
  const auto found = looks.find(name);
  if (found == looks.end()) return image;
  if (name == "Blur") return blurred(image, blurRadius > 0 ? blurRadius : 1);
  const Look& look = found->second;
  Image result = image;
  for (int y = 0; y < image.height; ++y) {
    const uint32_t* from = image.row(y);
    uint32_t* to = result.row(y);
    for (int x = 0; x < image.width; ++x) {
      const int opacity = int(from[x] >> 24);
      if (opacity == 0) continue;
      const double own[3] = {double(from[x] & 255), double(from[x] >> 8 & 255), double(from[x] >> 16 & 255)};
      const double gray = 0.299 * own[0] + 0.587 * own[1] + 0.114 * own[2];
      const double cast[3] = {look.cast.red, look.cast.green, look.cast.blue};
      const double white = look.edges > 0 && isRim(image, x, y) ? look.edges : 0;
      uint32_t pixel = uint32_t(opacity) << 24;
      for (int channel = 0; channel < 3; ++channel) {
        // Colours run up to the pixel's opacity, not to 255, hence the scaled lift and the clamp.
        // An opaque pixel of 200, 100, 50 has a grey of 124.2; StoneShader turns its red into
        // 124.2 * 0.86 - 0.06 * 255 = 91.5, stored as 91.
        double value =
            (own[channel] + (gray - own[channel]) * look.gray) * cast[channel] + look.lift * opacity;
        value += (opacity - value) * white;
        pixel |= uint32_t(std::clamp(value, 0.0, double(opacity))) << (8 * channel);
      }
      to[x] = pixel;
    }
  }
  return result;
}

}  // namespace engine
