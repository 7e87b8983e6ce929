/*
 * Plain arithmetic on points, rectangles and transforms, where a transform takes (x, y) to (a * x
 * + c * y + tx, b * x + d * y + ty).
 */
#include "engine/geometry.h"

#include <cmath>

namespace engine {

double distance(Point one, Point other) {
  return std::hypot(one.x - other.x, one.y - other.y);
}

Rect Rect::intersection(const Rect& other) const {
  double left = std::max(x, other.x);
  double bottom = std::max(y, other.y);
  double right = std::min(x + width, other.x + other.width);
  double top = std::min(y + height, other.y + other.height);
  // Rectangles that do not meet give a size of zero, not a negative one.
  return {left, bottom, std::max(0.0, right - left), std::max(0.0, top - bottom)};
}

// The inner transform is applied first, so the order matters.
Transform Transform::operator*(const Transform& inner) const {
  return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
          b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
}

Transform Transform::inverse() const {
  double determinant = a * d - b * c;
  // What is scaled to nothing has no inside; every point falls far outside of it.
  if (determinant == 0) return {0, 0, 0, 0, HUGE_VAL, HUGE_VAL};
  Transform result{d / determinant, -b / determinant, -c / determinant, a / determinant};
  // Undoes the shift in already inverted units: doubling and then adding 10 gives 0.5 and -5,
  // which takes 16 back to 3.
  result.tx = -(result.a * tx + result.c * ty);
  result.ty = -(result.b * tx + result.d * ty);
  return result;
}

Transform shift(double x, double y) {
  return {1, 0, 0, 1, x, y};
}

Transform stretch(double x, double y) {
  return {x, 0, 0, y, 0, 0};
}

Transform turn(double degrees) {
  // The minus makes positive degrees turn clockwise where y grows upwards: 90 takes (1, 0) to (0,
  // -1).
  const double angle = -degrees * std::acos(-1.0) / 180;
  return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
}

std::string textOf(Size size) {
  return std::to_string(std::lround(size.width)) + " by " + std::to_string(std::lround(size.height));
}

}  // namespace engine
