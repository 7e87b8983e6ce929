/*
 * Turns shapes into pixels on the processor. A Path is a list of closed outlines made of straight
 * pieces; coverage() places it, scales it to pixels and yields a Mask with the share of each pixel
 * that is covered. Filling, shadows and text send such masks through paint(), which applies the
 * ink and the topmost clip, while grain() and erase() use the mask directly. Placing, density and
 * the stack of clips are shared by the drawing methods. coverage() is const but writes to the
 * buffer sums, so a canvas serves one thread at a time.
 */
#include "engine/canvas.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/font.h"
#include "engine/pixels.h"

namespace engine {
namespace {

using std::numbers::pi;

// The colours of an ink from its beginning to its end; an even one has only the first.
std::array<uint32_t, 256> rampOf(const Ink& ink) {
  std::array<uint32_t, 256> ramp;
  // The other 255 entries stay unset, so for an even ink only ramp[0] may be read.
  if (ink.kind == Ink::Kind::Even) {
    ramp[0] = premultiplied(ink.colors.front());
    return ramp;
  }
  const double steps = double(ink.colors.size()) - 1;
  for (int index = 0; index < 256; ++index) {
    // With three colours steps is 2, so index 51 lies at 0.4: 60% of the first colour and 40% of
    // the second. At index 255 both neighbours are held to the last colour. The ink needs at least
    // one.
    const double place = index / 255.0 * steps;
    const size_t first = std::min(size_t(place), ink.colors.size() - 1);
    const size_t second = std::min(first + 1, ink.colors.size() - 1);
    ramp[index] = premultiplied(mix(ink.colors[first], ink.colors[second], place - double(first)));
  }
  return ramp;
}

// Adds the signed area that a line leaves at its right to a row-wise sum. From "Fast anti-aliased rendering
// by accumulation": the sum along a row is the coverage.
void addLine(std::vector<float>& sums, int width, int height, Point from, Point to) {
  // A level line encloses nothing to its right, and the slope below would divide by zero.
  if (from.y == to.y) return;
  const float direction = from.y < to.y ? 1.f : -1.f;
  if (from.y > to.y) std::swap(from, to);
  const double slope = (to.x - from.x) / (to.y - from.y);
  double x = from.x;
  // The part above the first row is skipped, so x moves along to where the line enters: from (2,
  // -4) with a slope of 0.5 it becomes 4.
  if (from.y < 0) x -= from.y * slope;
  const int firstRow = std::max(0, int(std::floor(from.y)));
  const int lastRow = std::min(height, int(std::ceil(to.y)));
  for (int row = firstRow; row < lastRow; ++row) {
    float* sum = &sums[size_t(row) * (width + 2)];
    const double high = std::min(row + 1.0, to.y) - std::max(double(row), from.y);
    const double next = x + slope * high;
    const float area = float(high) * direction;
    // What lies left of the mask is pushed to its edge rather than dropped, since everything to
    // its right still counts as inside. What lies to the right ends up in columns width and width
    // + 1, for which each row has two spare places.
    const float left = float(std::clamp(std::min(x, next), 0.0, double(width)));
    const float right = float(std::clamp(std::max(x, next), 0.0, double(width)));
    x = next;
    const int first = int(left);
    const int last = int(std::ceil(right));
    // The line stays within one column. From x = 2.2 to 2.6 over a whole row, share is 0.4: column
    // 2 gets 0.6 and column 3 gets 0.4, so the running sum is 0.6 and then 1.
    if (last <= first + 1) {
      const float share = 0.5f * (left + right) - float(first);
      sum[first] += area - area * share;
      sum[first + 1] += area * share;
      continue;
    }
    // The line crosses several columns, and step is the part of it in each full one. From x = 0.5
    // to 2.5 over a whole row, step is 0.5, start and end are 0.0625, and the columns get 0.0625,
    // 0.4375, 0.4375 and 0.0625. They must add up to the area, or a streak would run on to the end
    // of the row.
    const float step = 1.f / (right - left);
    const float inFirst = 1.f - (left - float(first));
    const float inLast = right - float(last) + 1.f;
    const float start = 0.5f * step * inFirst * inFirst;
    const float end = 0.5f * step * inLast * inLast;
    sum[first] += area * start;
    if (last == first + 2) {
      sum[first + 1] += area * (1.f - start - end);
    } else {
      const float second = step * (0.5f + inFirst);
      sum[first + 1] += area * (second - start);
      for (int column = first + 2; column < last - 1; ++column) sum[column] += area * step;
      const float beforeLast = second + float(last - first - 3) * step;
      sum[last - 1] += area * (1.f - beforeLast - end);
    }
    sum[last] += area * end;
  }
}

// From 0 to 1, and dependent on nothing but the cell and the seed, so the same grain comes out
// each time. The products are meant to wrap around, which is well defined for unsigned numbers.
double noiseAt(int x, int y, uint32_t seed) {
  uint32_t hash = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + seed * 2246822519u;
  hash = (hash ^ (hash >> 13)) * 1274126177u;
  return double((hash ^ (hash >> 16)) & 0xFFFF) / 65535.0;
}

// Twice the area, of which only the sign is used. It is positive for an outline that runs
// clockwise on a screen where y grows downwards: (0, 0), (1, 0), (1, 1), (0, 1) gives 2.
double signedArea(const std::vector<Point>& outline) {
  double area = 0;
  for (size_t index = 0; index < outline.size(); ++index) {
    const Point& here = outline[index];
    const Point& next = outline[(index + 1) % outline.size()];
    area += here.x * next.y - next.x * here.y;
  }
  return area;
}

// Shapes that lie over each other must turn the same way, or they would cancel out.
void turnPositive(std::vector<Point>& outline) {
  if (signedArea(outline) < 0) std::reverse(outline.begin(), outline.end());
}

// unitCircle() has corners for this range alone, so whoever calls it must keep the count within.
constexpr int fewestCorners = 32, mostCorners = 96;

// The corners of a circle about (0, 0) with a radius of 1. Outlines have a small one at each of their points.
const std::vector<Point>& unitCircle(int corners) {
  static const auto circles = [] {
    std::array<std::vector<Point>, mostCorners + 1> all;
    for (int count = fewestCorners; count <= mostCorners; ++count) {
      for (int corner = 0; corner < count; ++corner) {
        const double angle = 2 * pi * corner / count;
        all[size_t(count)].push_back({std::cos(angle), std::sin(angle)});
      }
    }
    return all;
  }();
  return circles[size_t(corners)];
}

}  // namespace

// The share must lie between 0 and 1, or a channel can leave the range of a byte. Alpha is mixed
// like the rest, so the colours must not be premultiplied yet.
Color4 mix(Color4 first, Color4 second, double share) {
  const auto part = [&](int from, int to) { return uint8_t(std::lround(from + (to - from) * share)); };
  return {part(first.r, second.r), part(first.g, second.g), part(first.b, second.b), part(first.a, second.a)};
}

Path Path::rect(const Rect& rect) {
  return polygon({{rect.x, rect.y},
                  {rect.x + rect.width, rect.y},
                  {rect.x + rect.width, rect.y + rect.height},
                  {rect.x, rect.y + rect.height}});
}

Path Path::roundRect(const Rect& rect, double radius) {
  // At most half of the shorter side, so that opposite corners do not overlap: a 10 by 4 rectangle
  // asked for 5 gets 2. A negative radius becomes 0.
  radius = std::max(0.0, std::min({radius, rect.width / 2, rect.height / 2}));
  std::vector<Point> corners;
  const int steps = std::clamp(int(radius), 4, 16);
  const Point centers[4] = {{rect.x + rect.width - radius, rect.y + radius},
                            {rect.x + rect.width - radius, rect.y + rect.height - radius},
                            {rect.x + radius, rect.y + rect.height - radius},
                            {rect.x + radius, rect.y + radius}};
  // Starts at the upper right. Each corner sweeps a quarter turn, the first from -90 degrees,
  // straight up, to 0, straight right. The straight sides come about between the last point of one
  // corner and the first of the next.
  for (int corner = 0; corner < 4; ++corner) {
    for (int step = 0; step <= steps; ++step) {
      const double angle = (corner - 1 + double(step) / steps) * pi / 2;
      corners.push_back(centers[corner] + Point{std::cos(angle), std::sin(angle)} * radius);
    }
  }
  return polygon(std::move(corners));
}

Path Path::ellipse(Point center, double radiusX, double radiusY) {
  // Twice the larger radius, within the limits: 20 gives 40 corners, anything up to 16 gives 32,
  // and from 48 on it stays at 96. The radius counts in the path's own units, before any placing.
  std::vector<Point> corners =
      unitCircle(std::clamp(int(std::max(radiusX, radiusY) * 2), fewestCorners, mostCorners));
  for (Point& corner : corners) corner = {center.x + radiusX * corner.x, center.y + radiusY * corner.y};
  return polygon(std::move(corners));
}

// The shapes made here come out with a positive turn whatever the order of their corners. Outlines
// begun with moveTo() do not pass through and need straightened() for that.
Path Path::polygon(std::vector<Point> corners) {
  Path path;
  turnPositive(corners);
  path.outlines.push_back(std::move(corners));
  return path;
}

Path Path::blob(const std::vector<Point>& points) {
  std::vector<Point> smooth;
  const size_t count = points.size();
  constexpr int steps = 12;
  // The neighbours wrap around the end of the list, so the curve closes. Adding count before
  // taking 1 away keeps the unsigned index from falling below zero.
  for (size_t index = 0; index < count; ++index) {
    const Point before = points[(index + count - 1) % count];
    const Point from = points[index];
    const Point to = points[(index + 1) % count];
    const Point after = points[(index + 2) % count];
    for (int step = 0; step < steps; ++step) {
      const double t = double(step) / steps;
      // A Catmull-Rom curve, which passes through the given points: at t = 0 only 0.5 * 2 * b is
      // left, the point itself. The two outer points merely set the direction. Between points the
      // curve can swing a little beyond them.
      const auto along = [&](double a, double b, double c, double d) {
        return 0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t +
                      (3 * b - a - 3 * c + d) * t * t * t);
      };
      smooth.push_back({along(before.x, from.x, to.x, after.x), along(before.y, from.y, to.y, after.y)});
    }
  }
  return polygon(std::move(smooth));
}

Path Path::star(Point center, double outer, double inner, int points, double degrees) {
  std::vector<Point> corners;
  for (int corner = 0; corner < points * 2; ++corner) {
    // Taking off 90 degrees puts the first point straight up. Outer and inner corners take turns,
    // so five points make ten corners, 36 degrees apart.
    const double angle = (degrees - 90) * pi / 180 + pi * corner / points;
    const double radius = corner % 2 == 0 ? outer : inner;
    corners.push_back({center.x + radius * std::cos(angle), center.y + radius * std::sin(angle)});
  }
  return polygon(std::move(corners));
}

Path Path::line(const std::vector<Point>& points, double width) {
  Path path;
  for (size_t index = 0; index + 1 < points.size(); ++index) {
    const Point way = points[index + 1] - points[index];
    const double length = std::hypot(way.x, way.y);
    // A point given twice has no direction, and the division below would be by zero.
    if (length <= 0) continue;
    const Point side = Point{-way.y, way.x} * (width / 2 / length);
    path.add(polygon(
        {points[index] + side, points[index + 1] + side, points[index + 1] - side, points[index] - side}));
  }
  // Round the ends and fill the wedge that opens at a bend. A single point thus becomes a dot. The
  // pieces overlap, which is harmless as they all turn the same way and coverage() caps the sum.
  for (const Point& point : points) path.add(circle(point, width / 2));
  return path;
}

// Has to come before lineTo() or curveTo(), which continue the last outline and have none to work
// with in an empty path.
Path& Path::moveTo(Point point) {
  outlines.push_back({point});
  return *this;
}

Path& Path::lineTo(Point point) {
  outlines.back().push_back(point);
  return *this;
}

Path& Path::curveTo(Point firstHandle, Point secondHandle, Point point) {
  const Point start = outlines.back().back();
  constexpr int steps = 12;
  // Begins at 1, since the point for 0 is already the end of the outline. The four weights add up
  // to 1, and at the last step only the end point counts.
  for (int step = 1; step <= steps; ++step) {
    const double t = double(step) / steps;
    const double u = 1 - t;
    outlines.back().push_back(start * (u * u * u) + firstHandle * (3 * u * u * t) +
                              secondHandle * (3 * u * t * t) + point * (t * t * t));
  }
  return *this;
}

Path& Path::add(Path other) {
  std::ranges::move(other.outlines, std::back_inserter(outlines));
  return *this;
}

// Turned against the shape, the inner outline takes away what the outer one adds: 1 - 1 = 0. It
// should lie within the shape, for where it stands alone the sum is -1, which coverage() fills
// like 1. It also relies on both paths having had the same turn before.
Path& Path::cut(const Path& other) {
  for (std::vector<Point> outline : other.outlines) {
    std::reverse(outline.begin(), outline.end());
    outlines.push_back(std::move(outline));
  }
  return *this;
}

Path Path::straightened() const {
  Path result = *this;
  // The first outline decides for all. Turning each by its own sign would make holes solid.
  if (!outlines.empty() && signedArea(outlines.front()) < 0) {
    for (auto& outline : result.outlines) std::reverse(outline.begin(), outline.end());
  }
  return result;
}

Path Path::transformed(const Transform& transform) const {
  Path result = *this;
  // A mirrored outline turns the other way; all are turned back alike, so holes stay holes.
  const bool mirrored = transform.a * transform.d - transform.b * transform.c < 0;
  for (auto& outline : result.outlines) {
    for (Point& point : outline) point = transform.apply(point);
    if (mirrored) std::reverse(outline.begin(), outline.end());
  }
  return result;
}

// Positive degrees turn clockwise on a screen where y grows downwards. The last two numbers shift
// the result so that the point about stays where it is.
Path Path::turned(double degrees, Point about) const {
  const double angle = degrees * pi / 180;
  const double c = std::cos(angle);
  const double s = std::sin(angle);
  return transformed({c, s, -s, c, about.x - c * about.x + s * about.y, about.y - s * about.x - c * about.y});
}

// The shift keeps the point about in place: 10 scaled by 2 about 4 is 20 - 4 = 16, twice as far
// from 4 as before. A negative factor mirrors.
Path Path::scaled(double x, double y, Point about) const {
  return transformed({x, 0, 0, y, about.x * (1 - x), about.y * (1 - y)});
}

Path Path::outline(double width) const {
  Path result;
  for (const auto& outline : outlines) {
    // line() leaves its ends open, so the first point is repeated to draw the closing side. Every
    // outline must have at least one point here.
    std::vector<Point> closed = outline;
    closed.push_back(outline.front());
    result.add(line(closed, width));
  }
  return result;
}

Rect Path::bounds() const {
  Point least{1e9, 1e9};
  Point most{-1e9, -1e9};
  for (const auto& outline : outlines) {
    for (const Point& point : outline) {
      least = {std::min(least.x, point.x), std::min(least.y, point.y)};
      most = {std::max(most.x, point.x), std::max(most.y, point.y)};
    }
  }
  // Without any points the size is 0 and the corner lies at 1e9, from which coverage() makes an
  // empty mask.
  return {least.x, least.y, std::max(0.0, most.x - least.x), std::max(0.0, most.y - least.y)};
}

Ink Ink::linear(Point from, Point to, std::vector<Color4> colors) {
  Ink ink{Color4{}};
  ink.kind = Kind::Linear;
  ink.from = from;
  ink.to = to;
  ink.colors = std::move(colors);
  return ink;
}

Ink Ink::down(const Rect& rect, std::vector<Color4> colors) {
  return linear({rect.x, rect.y}, {rect.x, rect.y + rect.height}, std::move(colors));
}

Ink Ink::radial(Point center, double radius, std::vector<Color4> colors) {
  // The end is put one radius to the right because paint() takes the radius from the distance
  // between the two points.
  Ink ink = linear(center, {center.x + radius, center.y}, std::move(colors));
  ink.kind = Kind::Radial;
  return ink;
}

// An FNV-1a hash of the name, so the same name always leads to the same rolls. The cast to uint8_t
// keeps letters beyond ASCII alike whether char is signed or not.
Dice::Dice(std::string_view name) : state(2166136261u) {
  for (char letter : name) state = (state ^ uint8_t(letter)) * 16777619u;
  for (int turn = 0; turn < 4; ++turn) roll();
}

double Dice::roll() {
  state += 0x9E3779B9u;
  uint32_t mixed = state;
  mixed = (mixed ^ (mixed >> 16)) * 0x85EBCA6Bu;
  mixed = (mixed ^ (mixed >> 13)) * 0xC2B2AE35u;
  mixed ^= mixed >> 16;
  // The upper 24 bits divided by 2 to the 24th: from 0 up to, but never quite, 1.
  return double(mixed >> 8) / double(1 << 24);
}

// How much of each pixel of a rectangle a shape covers.
struct Canvas::Mask {
  // In pixels of the picture. It can be negative, as a mask with a margin may begin outside, so
  // users must skip that part before they touch a row.
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;
  std::vector<uint8_t> alpha;
};

Canvas::Canvas(Size points, double pixelsAPoint)
    : points(points),
      picture(std::max(1, int(std::lround(points.width * pixelsAPoint))),
              std::max(1, int(std::lround(points.height * pixelsAPoint)))) {
  // Whole pixels exactly, so that edges at the border of the picture are sharp.
  density = {picture.width / points.width, picture.height / points.height};
}

Canvas::Mask Canvas::coverage(const Path& path, int margin) const {
  // The right-hand factor applies first: placing works in points, and the density then turns these
  // into pixels.
  const Transform toPixels = Transform{density.x, 0, 0, density.y, 0, 0} * placing;
  const Path placed = path.transformed(toPixels);
  const Rect bounds = placed.bounds();
  // The mask is limited to the picture and its margin, so a shape far larger than that needs no
  // more memory.
  Mask mask;
  // A margin lets blurred shapes reach into the picture from outside.
  const int left = std::max(-margin, int(std::floor(bounds.x)) - margin);
  const int top = std::max(-margin, int(std::floor(bounds.y)) - margin);
  const int right = std::min(picture.width + margin, int(std::ceil(bounds.x + bounds.width)) + margin);
  const int bottom = std::min(picture.height + margin, int(std::ceil(bounds.y + bounds.height)) + margin);
  mask.x = left;
  mask.y = top;
  mask.width = std::max(0, right - left);
  mask.height = std::max(0, bottom - top);
  if (mask.width == 0 || mask.height == 0) return mask;

  // Has to be cleared for each shape, since addLine() only adds. The two spare columns a row take
  // what falls on or beyond the right edge.
  sums.assign(size_t(mask.width + 2) * mask.height, 0);
  const Point origin{double(left), double(top)};
  for (const auto& outline : placed.outlines) {
    for (size_t index = 0; index < outline.size(); ++index) {
      addLine(sums, mask.width, mask.height, outline[index] - origin,
              outline[(index + 1) % outline.size()] - origin);
    }
  }
  mask.alpha.resize(size_t(mask.width) * mask.height);
  for (int row = 0; row < mask.height; ++row) {
    const float* sum = &sums[size_t(row) * (mask.width + 2)];
    uint8_t* alpha = &mask.alpha[size_t(row) * mask.width];
    float covered = 0;
    for (int column = 0; column < mask.width;) {
      // The running sum along the row is the coverage of this pixel, and each row starts again
      // from 0.
      covered += sum[column];
      const int first = column++;
      column += countZeros(sum + column, mask.width - column);  // nothing changes between two edges
      // The absolute value makes the turn of a shape as a whole irrelevant, and the limit of 1
      // keeps overlapping pieces from going beyond full. Adding 0.5 rounds.
      std::fill(alpha + first, alpha + column, uint8_t(std::min(std::fabs(covered), 1.f) * 255.f + 0.5f));
    }
  }
  return mask;
}

void Canvas::blur(Mask& mask, double radius) {
  // Three passes spread the shape by 3 * reach pixels, some 1.5 times the radius: 10 gives a reach
  // of 5 and spreads 15. The callers' margin of 1.6 times the radius has room for that.
  const int reach = int(std::lround(radius / 2));
  if (reach < 1 || mask.alpha.empty()) return;
  const int window = 2 * reach + 1;
  // The 1 on top makes up for the rounding down. With a window of 3 and a sum of 765 the result is
  // 255; without it, it would be 254, and full areas would lose a little in each pass.
  const uint64_t share = (uint64_t(1) << 32) / window + 1;  // multiplied faster than divided by the window
  // Most lines are like the one before, so what came of it is kept.
  std::vector<uint8_t> line, last, smooth, padded;
  // Works on rows with a stride of 1 and on columns with a stride of the width. Running over one
  // and then the other gives the same as a blur in both directions at once, but for rounding.
  const auto smoothLine = [&](uint8_t* first, int count, int stride) {
    line.resize(size_t(count));
    for (int index = 0; index < count; ++index) line[index] = first[size_t(index) * stride];
    if (line != last) {
      last = smooth = line;
      padded.assign(size_t(count + window), 0);  // clear beyond the ends
      // Three passes of a running mean come close to a soft bell.
      for (int pass = 0; pass < 3; ++pass) {
        // The window moves one step before it is read, so a shift of reach + 1 puts each pixel in
        // its middle. The sum reads from padded alone, which is why smooth can be overwritten on
        // the way.
        std::ranges::copy(smooth, padded.begin() + reach + 1);
        uint64_t sum = 0;
        for (int index = 0; index < window; ++index) sum += padded[index];
        for (int index = 0; index < count; ++index) {
          sum += padded[index + window];
          sum -= padded[index];
          smooth[index] = uint8_t(sum * share >> 32);
        }
      }
    }
    for (int index = 0; index < count; ++index) first[size_t(index) * stride] = smooth[index];
  };
  for (int row = 0; row < mask.height; ++row) {
    smoothLine(&mask.alpha[size_t(row) * mask.width], mask.width, 1);
  }
  for (int column = 0; column < mask.width; ++column) {
    smoothLine(&mask.alpha[column], mask.height, mask.width);
  }
}

void Canvas::paint(const Mask& mask, const Ink& ink) {
  const int first = std::max(0, mask.x);
  const int count = std::min(picture.width, mask.x + mask.width) - first;
  if (mask.alpha.empty() || count <= 0) return;
  const auto ramp = rampOf(ink);
  // Leads from pixels back to the units of the path, so a gradient moves and turns with the shape.
  // The placing must therefore have an inverse.
  const Transform toPoints = (Transform{density.x, 0, 0, density.y, 0, 0} * placing).inverse();
  const Point way = ink.to - ink.from;
  // The square of the distance, which saves a root in linear inks: with from at (0, 0), a way of
  // (0, 10) and a point at (3, 5), the share is 50 / 100 = 0.5. The lower limit avoids a division
  // by zero when both ends are the same.
  const double length = std::max(1e-9, way.x * way.x + way.y * way.y);
  const double radius = std::sqrt(length);
  const auto colorAt = [&](Point here) {
    if (ink.kind == Ink::Kind::Even) return ramp[0];
    const double share = ink.kind == Ink::Kind::Radial ? std::sqrt(here.x * here.x + here.y * here.y) / radius
                                                       : (here.x * way.x + here.y * way.y) / length;
    return ramp[size_t(std::clamp(share, 0.0, 1.0) * 255)];
  };
  // One colour serves a whole row when the ink is even, or runs straight down and y does not
  // change along the row. Other inks need a colour for each pixel.
  const bool hasEvenRows =
      ink.kind == Ink::Kind::Even || (ink.kind == Ink::Kind::Linear && way.x == 0 && toPoints.b == 0);
  std::vector<uint32_t> colors(hasEvenRows ? 0 : size_t(count));
  std::vector<uint8_t> clipped(clips.empty() ? 0 : size_t(count));
  for (int y = std::max(0, mask.y); y < std::min(picture.height, mask.y + mask.height); ++y) {
    const uint8_t* shares = &mask.alpha[size_t(y - mask.y) * mask.width + first - mask.x];
    if (!clips.empty()) {
      // The topmost clip is enough, as pushClip() has already worked those below into it.
      const uint8_t* clip = &clips.back()[size_t(y) * picture.width + first];
      for (int x = 0; x < count; ++x) clipped[x] = uint8_t(shares[x] * clip[x] / 255);
      shares = clipped.data();
    }
    // Halves, because a pixel is judged by its centre.
    const Point start = toPoints.apply({0.5, y + 0.5}) - ink.from;
    uint32_t* target = picture.row(y) + first;
    if (hasEvenRows) {
      blendColor(target, colorAt(start), count, shares);
      continue;
    }
    for (int x = 0; x < count; ++x) {
      // Where the shape covers nothing, colors keeps what an earlier row left there, so blending
      // must go by the shares.
      if (shares[x] != 0) colors[x] = colorAt(start + Point{toPoints.a, toPoints.b} * (first + x));
    }
    blendTinted(target, colors.data(), count, {255, 255, 255, 255}, shares);
  }
}

// Pixels to one unit of the path, measured along x. Blur, offsets and outlines use it for both
// directions, which is exact only while the scale is the same in both.
double Canvas::unit() const {
  return density.x * std::hypot(placing.a, placing.b);
}

void Canvas::fill(const Path& path, const Ink& ink) {
  paint(coverage(path), ink);
}

void Canvas::shadow(const Path& path, Color4 color, double blurRadius, Point offset) {
  const double pixels = blurRadius * unit();
  Mask mask = coverage(path.moved(offset.x, offset.y), int(std::ceil(pixels * 1.6)) + 1);
  blur(mask, pixels);
  paint(mask, color);
}

void Canvas::innerShadow(const Path& path, Color4 color, double blurRadius, Point offset) {
  const double pixels = blurRadius * unit();
  const int margin =
      int(std::ceil(pixels * 1.6 + std::max(std::fabs(offset.x), std::fabs(offset.y)) * unit()));
  Mask mask = coverage(path, margin + 1);
  if (mask.alpha.empty()) return;
  // The blurred copy, moved by the offset, is what stays free of shadow. With an offset of (0, 3)
  // the top rows find nothing filled 3 units above them, so the shadow gathers along the upper
  // edge.
  Mask inside = mask;
  blur(inside, pixels);
  const int dx = int(std::lround(offset.x * unit()));
  const int dy = int(std::lround(offset.y * unit()));
  // The rows and columns skipped here have no counterpart in the moved copy. They lie in the
  // margin, so outside the shape or the picture, which is why the margin includes the offset.
  for (int y = std::max(0, dy); y < mask.height + std::min(0, dy); ++y) {
    uint8_t* alpha = &mask.alpha[size_t(y) * mask.width];
    const uint8_t* filled = &inside.alpha[size_t(y - dy) * mask.width];
    for (int x = std::max(0, dx); x < mask.width + std::min(0, dx); ++x) {
      alpha[x] = uint8_t(alpha[x] * (255 - filled[x - dx]) / 255);
    }
  }
  paint(mask, color);
}

void Canvas::grain(const Path& path, double strength, double length, double height, uint32_t seed) {
  const Mask mask = coverage(path);
  // Cells to a pixel: a length of 4 at a density of 2 makes cells 8 pixels wide and a step of
  // 0.125. The placing has no part in it, so the grain keeps to the picture.
  const double stepX = 1 / std::max(0.5, length * density.x);
  const double stepY = 1 / std::max(0.5, height * density.y);
  const int first = std::max(0, mask.x);
  const int last = std::min(picture.width, mask.x + mask.width);
  if (first >= last) return;
  std::vector<int> cells;
  std::vector<double> shares, changes(size_t(last - first));
  for (int x = first; x < last; ++x) {
    cells.push_back(int(x * stepX));
    shares.push_back(x * stepX - cells.back());
  }
  for (int y = std::max(0, mask.y); y < std::min(picture.height, mask.y + mask.height); ++y) {
    const double placeY = y * stepY;
    const int cellY = int(placeY);
    const double shareY = placeY - cellY;
    const auto noise = [&](int cell) {
      return noiseAt(cell, cellY, seed) * (1 - shareY) + noiseAt(cell, cellY + 1, seed) * shareY;
    };
    for (size_t x = 0; x < cells.size();) {
      const int cell = cells[x];
      const double left = noise(cell), right = noise(cell + 1);
      // Pixels of one cell share its two values, which are thus worked out only once. Noise from 0
      // to 1 becomes a change between -strength and strength: 0.75 with a strength of 0.2 gives
      // 0.1.
      for (; x < cells.size() && cells[x] == cell; ++x)
        changes[x] = ((left + (right - left) * shares[x]) * 2 - 1) * strength;
    }
    shadePixels(picture.row(y) + first, changes.data(), last - first,
                &mask.alpha[size_t(y - mask.y) * mask.width + first - mask.x]);
  }
}

void Canvas::text(std::string_view text, const Rect& rect, double size, const Ink& ink, Color4 outline,
                  double outlineWidth, const std::string& font) {
  const double wide = layOutText(text, font, size).size.width + 2 * outlineWidth;
  // Text that is too wide is made smaller, never broken or cut: 125 wide in a rectangle of 100
  // takes 0.8 of the size. Hence the second layout. The height is not checked.
  if (wide > rect.width) size *= rect.width / wide;
  const TextLayout layout = layOutText(text, font, size);
  double y = rect.y + (rect.height - layout.size.height) / 2;
  for (const auto& line : layout.lines) {
    const Point base = placing.apply({rect.x + (rect.width - line.width) / 2, y + baselineShare * size});
    // The letters are drawn anew at their final size in pixels, which keeps them sharp. Only a
    // size is passed on, so a turned placing moves the line but does not tilt it.
    const Coverage shape = drawLine(line.text, font, size * density.y * std::hypot(placing.c, placing.d));
    const auto place = [&](const Coverage& part) {
      return Mask{int(std::lround(base.x * density.x)) + part.left,
                  int(std::lround(base.y * density.y)) + part.top, part.width, part.height, part.alpha};
    };
    // The outline is the whole line grown thicker, so it has to go beneath the letters.
    if (outlineWidth > 0) paint(place(grow(shape, outlineWidth * unit())), outline);
    paint(place(shape), ink);
    y += layout.lineHeight;
  }
}

void Canvas::pushClip(const Path& path) {
  const Mask mask = coverage(path);
  // Zero throughout, so nothing shows outside the path. The clip covers the whole picture in
  // pixels, and a later change of placing does not move it.
  std::vector<uint8_t> clip(size_t(picture.width) * picture.height);
  for (int y = std::max(0, mask.y); y < std::min(picture.height, mask.y + mask.height); ++y) {
    for (int x = std::max(0, mask.x); x < std::min(picture.width, mask.x + mask.width); ++x) {
      const size_t place = size_t(y) * picture.width + x;
      const int alpha = mask.alpha[size_t(y - mask.y) * mask.width + x - mask.x];
      // Multiplied by the clip below, so clips can only narrow: 128 within 128 gives 64.
      clip[place] = uint8_t(clips.empty() ? alpha : alpha * clips.back()[place] / 255);
    }
  }
  clips.push_back(std::move(clip));
}

// There must be a clip left, one for each pushClip().
void Canvas::popClip() {
  clips.pop_back();
}

void Canvas::erase(const Path& path) {
  const Mask mask = coverage(path);
  for (int y = std::max(0, mask.y); y < std::min(picture.height, mask.y + mask.height); ++y) {
    uint32_t* target = picture.row(y);
    for (int x = std::max(0, mask.x); x < std::min(picture.width, mask.x + mask.width); ++x) {
      // Counted in 256ths, so pixels that the path does not touch keep all 256. Clips play no part
      // here.
      target[x] = scaled(target[x], 256 - mask.alpha[size_t(y - mask.y) * mask.width + x - mask.x]);
    }
  }
}

void Canvas::fadeFromLeft(double width) {
  // In a fade 8 pixels wide, column 0 is cleared, column 2 keeps 64 of 256, and from column 8 on
  // nothing changes. With a width of 0 the loop does not run, so nothing is divided by zero.
  const double pixels = std::min(width * density.x, double(picture.width));
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < pixels; ++x) picture.row(y)[x] = scaled(picture.row(y)[x], int(256 * x / pixels));
  }
}

}  // namespace engine
