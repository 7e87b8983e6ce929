#include "engine/pixelrenderer.h"

namespace engine {
namespace {

// Rows that one core draws at a time: few enough for all to end at about the same moment.
constexpr int rowsAPart = 32;

}  // namespace

PixelRenderer::PixelRenderer(int width, int height)
    : ListRenderer(width, height),
      pixels{Image(width, height), Image(width, height), Image(width, height)},
      parts(size_t((height + rowsAPart - 1) / rowsAPart)) {}

void PixelRenderer::draw(const DrawList& list, const PixelBox& changed) {
  const int first = changed.top / rowsAPart;
  const int last = (changed.bottom - 1) / rowsAPart;
  workers.share(last - first + 1, [&](int number) {
    const int top = (first + number) * rowsAPart;
    const PixelBox rows{0, top, width, top + rowsAPart};
    parts[size_t(first + number)].draw(list, pixels, rows.intersection(changed));
  });
}

}  // namespace engine
