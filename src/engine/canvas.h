#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"
#include "engine/texture.h"

// Drawing of shapes with smooth edges into a picture: what painted art is made with. Lengths are points with
// the origin at the UPPER left and y down, as one draws on paper.
namespace engine {

// A colour from 0xRRGGBB.
constexpr Color4 rgb(uint32_t hex, int alpha = 255) {
  return {uint8_t(hex >> 16), uint8_t(hex >> 8), uint8_t(hex), uint8_t(alpha)};
}
// Between two colours; 0 gives the first.
Color4 mix(Color4 first, Color4 second, double share);
inline Color4 lighter(Color4 color, double share) {
  return mix(color, {255, 255, 255, color.a}, share);
}
inline Color4 darker(Color4 color, double share) {
  return mix(color, {20, 8, 16, color.a}, share);
}
inline Color4 faded(Color4 color, double share) {
  return {color.r, color.g, color.b, uint8_t(std::clamp(color.a * share, 0.0, 255.0))};
}

// Closed outlines. Outlines that turn the other way cut holes.
class Path {
 public:
  static Path rect(const Rect& rect);
  static Path roundRect(const Rect& rect, double radius);
  static Path ellipse(Point center, double radiusX, double radiusY);
  static Path circle(Point center, double radius) { return ellipse(center, radius, radius); }
  static Path polygon(std::vector<Point> corners);
  // A smooth closed line through points.
  static Path blob(const std::vector<Point>& points);
  static Path star(Point center, double outer, double inner, int points, double degrees = 0);
  // A line of some width with round ends.
  static Path line(const std::vector<Point>& points, double width);

  Path& moveTo(Point point);
  Path& lineTo(Point point);
  Path& curveTo(Point firstHandle, Point secondHandle, Point point);
  Path& add(Path other);
  // The other path as a hole.
  Path& cut(const Path& other);
  // Turned the usual way round, so that it can lie over others without cancelling them out.
  Path straightened() const;
  Path transformed(const Transform& transform) const;
  Path moved(double x, double y) const { return transformed({1, 0, 0, 1, x, y}); }
  // Turned about a point, degrees clockwise.
  Path turned(double degrees, Point about) const;
  Path scaled(double x, double y, Point about) const;
  // The line along the outlines.
  Path outline(double width) const;
  Rect bounds() const;

  std::vector<std::vector<Point>> outlines;
};

// What a shape is filled with: one colour, or several along a line or from a centre outwards.
struct Ink {
  enum class Kind { Even, Linear, Radial };
  Ink(Color4 color) : colors{color} {}
  static Ink linear(Point from, Point to, std::vector<Color4> colors);
  static Ink down(const Rect& rect, std::vector<Color4> colors);
  static Ink radial(Point center, double radius, std::vector<Color4> colors);

  Kind kind = Kind::Even;
  Point from;
  Point to;
  std::vector<Color4> colors;
};

// A repeatable source of small numbers, so that a picture is the same every time.
class Dice {
 public:
  explicit Dice(std::string_view name);
  // From 0 up to 1.
  double roll();
  double between(double least, double most) { return least + (most - least) * roll(); }
  int below(int count) { return int(roll() * count); }

 private:
  uint32_t state;
};

class Canvas {
 public:
  Canvas(Size points, double pixelsAPoint);

  Size size() const { return points; }
  Rect area() const { return {0, 0, points.width, points.height}; }

  void fill(const Path& path, const Ink& ink);
  void stroke(const Path& path, double width, const Ink& ink) { fill(path.outline(width), ink); }
  // A soft shape behind what is drawn next.
  void shadow(const Path& path, Color4 color, double blur, Point offset = {});
  // Darkens or lightens the inside along the edge, as if the shape were carved or raised.
  void innerShadow(const Path& path, Color4 color, double blur, Point offset = {});
  // Uneven brightness, as of wood, parchment or stone: how strong, and how long and high its spots are.
  void grain(const Path& path, double strength, double length, double height, uint32_t seed = 1);
  // Text in the middle of a rectangle, made smaller when it is too wide.
  void text(std::string_view text, const Rect& rect, double size, const Ink& ink,
            Color4 outline = {0, 0, 0, 0}, double outlineWidth = 0, const std::string& font = "Bold");

  // What is drawn next shows only inside the path.
  void pushClip(const Path& path);
  void popClip();
  // Takes away what was drawn inside the path.
  void erase(const Path& path);
  // Lets all that was drawn come up gradually over that width, so that it blends with what lies to its left.
  void fadeFromLeft(double width);

  // Places what is drawn next.
  void setTransform(const Transform& transform) { placing = transform; }

  Image take() { return std::move(picture); }

 private:
  struct Mask;
  Mask coverage(const Path& path, int margin = 0) const;
  static void blur(Mask& mask, double radius);
  void paint(const Mask& mask, const Ink& ink);
  // Pixels in a unit of what is drawn now.
  double unit() const;

  Size points;
  Point density;
  Transform placing;
  Image picture;
  std::vector<std::vector<uint8_t>> clips;
  mutable std::vector<float> sums;  // for each shape anew, as large as that may be
};

}  // namespace engine
