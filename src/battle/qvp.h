#pragma once

#include <cmath>

// Points of the battlefield and the few operations on them. Ranges and collisions are compared as squares, so
// that no battle hangs on the last digit of a square root.
namespace qv::battle {

// x runs from the player's side to the enemy's, y is the depth of the field.
struct Point {
  double x = 0;
  double y = 0;
  bool operator==(const Point&) const = default;
};

inline constexpr Point qvpZero{};

inline Point qvpAdd(Point a, Point b) {
  return {a.x + b.x, a.y + b.y};
}
inline Point qvpSub(Point a, Point b) {
  return {a.x - b.x, a.y - b.y};
}
inline Point qvpMult(Point a, double factor) {
  return {a.x * factor, a.y * factor};
}
inline Point qvpCompMult(Point a, Point b) {
  return {a.x * b.x, a.y * b.y};
}
inline double qvpLengthSQ(Point a) {
  return a.x * a.x + a.y * a.y;
}
inline double qvpDistanceSQ(Point a, Point b) {
  return qvpLengthSQ(qvpSub(a, b));
}
// The direction of a point that is not zero, as a point of length 1.
inline Point qvpNormalize(Point a) {
  return qvpMult(a, 1 / std::sqrt(qvpLengthSQ(a)));
}

// Dormant: no script asks for these two yet.
inline Point qvpMid(Point a, Point b) {
  return {(a.x + b.x) * 0.5, (a.y + b.y) * 0.5};
}
inline double qvpCross(Point a, Point b) {
  return a.x * b.y - a.y * b.x;
}

}  // namespace qv::battle
