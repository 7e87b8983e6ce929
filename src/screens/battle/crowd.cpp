#include "screens/battle/crowd.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace qv::ui {

namespace {

// So near to each other two figures overlap.
constexpr double bodyWidth = 50, bodyHeight = 75;
constexpr double stepBack = 46;

constexpr double fieldWidth = 800;
constexpr double halfBody = 38;
constexpr double edge = 90;  // the stretch on each side of an edge that is drawn nearer to the middle

double inset(double distance) {
  return halfBody * std::max(0.0, 1 - std::abs(distance) / edge);
}

}  // namespace

std::vector<double> stepsBack(const std::vector<battle::Point>& places) {
  std::vector<size_t> order(places.size());
  std::iota(order.begin(), order.end(), size_t{0});
  std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) { return places[a].y > places[b].y; });
  std::vector<double> steps(places.size(), 0);
  for (size_t i = 0; i < order.size(); ++i) {
    const size_t one = order[i];
    // The nearest of those behind him decides.
    for (size_t before = i; before-- > 0;) {
      const battle::Point way = battle::qvpSub(places[order[before]], places[one]);
      if (way.y > bodyHeight) break;
      if (std::abs(way.x) > bodyWidth) continue;
      steps[one] = stepBack - steps[order[before]];
      break;
    }
  }
  return steps;
}

double keepInView(double x) {
  return x + inset(x) - inset(fieldWidth - x);
}

}  // namespace qv::ui
