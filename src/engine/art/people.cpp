#include "engine/art/brush.h"
namespace engine::art {
const std::vector<NamedPainter>& peoplePainters() {
  static const std::vector<NamedPainter> painters{};
  return painters;
}
}  // namespace engine::art
