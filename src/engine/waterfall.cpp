#include <cmath>

#include "engine/canvas.h"
#include "engine/moving.h"
#include "engine/stamp.h"

namespace engine {
namespace {

// Drops that fall in a band, from the origin down, and the spray where they land. In points.
class WaterfallPicture : public MovingPicture {
 public:
  void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
            const Moment& moment) override {
    constexpr double width = 26;
    constexpr double height = 74;
    constexpr int drops = 22;
    const Color4 water{uint8_t(color.r * 0.82), uint8_t(color.g * 0.94), color.b, color.a};
    for (int drop = 0; drop < drops; ++drop) {
      // Neighbours fall at different times, so that no row is seen.
      const double fall = std::fmod(moment.time * 0.9 + drop * 0.618, 1);
      const Point place{((drop + 0.5) / drops - 0.5) * width, -fall * fall * height};
      effectStamp("glow").draw(renderer, transform * shift(place.x, place.y) * stretch(0.07, 0.3),
                               faded(water, std::min(1.0, fall * 5) * 0.85), shader);
    }
    for (int cloud = 0; cloud < 3; ++cloud) {
      const double breath = std::sin(moment.time * 2.3 + cloud * 2);
      effectStamp("puff").draw(
          renderer, transform * shift((cloud - 1) * width * 0.45, -height + breath) * stretch(0.3, 0.14),
          faded(color, 0.4 + 0.1 * breath), shader);
    }
  }
};

}  // namespace

std::shared_ptr<MovingPicture> waterfallPicture() {
  return std::make_shared<WaterfallPicture>();
}

}  // namespace engine
