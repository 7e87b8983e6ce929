#pragma once

#include <cstdint>
#include <string>

// Values of the drawing layer. Lengths are design points (800 by 480, origin at the lower left, y up), angles
// degrees clockwise, colours and opacity 0 to 255.
namespace engine {

struct Point {
  double x = 0;
  double y = 0;

  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  Point operator*(double factor) const { return {x * factor, y * factor}; }
  bool operator==(const Point&) const = default;
};
double distance(Point one, Point other);

struct Size {
  double width = 0;
  double height = 0;

  Size operator*(double factor) const { return {width * factor, height * factor}; }
  bool operator==(const Size&) const = default;
};

// The screen in every window, whatever the window's size is or becomes.
inline constexpr Size screenSize{800, 480};

// A rectangle; its edges belong to it.
struct Rect {
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;

  Point origin() const { return {x, y}; }
  Size size() const { return {width, height}; }
  bool contains(Point point) const {
    return point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height;
  }
  Rect intersection(const Rect& other) const;
  bool operator==(const Rect&) const = default;
};

struct Color3 {
  uint8_t r = 255;
  uint8_t g = 255;
  uint8_t b = 255;

  bool operator==(const Color3&) const = default;
};

struct Color4 {
  uint8_t r = 255;
  uint8_t g = 255;
  uint8_t b = 255;
  uint8_t a = 255;

  bool operator==(const Color4&) const = default;
};

enum class HorizontalAlignment { Left, Center, Right };
enum class VerticalAlignment { Top, Center, Bottom };

// A map of the plane: turns, scales and shifts points.
struct Transform {
  double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Point apply(Point point) const { return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty}; }
  // First `inner`, then this.
  Transform operator*(const Transform& inner) const;
  Transform inverse() const;
};
Transform shift(double x, double y);
Transform stretch(double x, double y);
Transform turn(double degrees);

// "1280 by 768"
std::string textOf(Size size);

}  // namespace engine
