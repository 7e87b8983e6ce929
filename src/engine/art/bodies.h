#pragma once

#include <map>
#include <string>

#include "engine/art/person.h"

// The parts of heroes and monsters, each drawn about the joint at which it turns.
namespace engine::art {

constexpr Color4 figureSteel = rgb(0xC3CCD8);
constexpr Color4 figureLeather = rgb(0x8A5632);
constexpr Color4 figureWood = rgb(0x8C5C36);
constexpr Color4 white = rgb(0xFFFFFF);

// A line that bends smoothly near these points.
Path bent(std::vector<Point> points, double width);
// A round shape with bulges of a size, as of clouds and curls.
Path puffs(Point middle, double width, double height, double bulge);

// Draws the surfaces of a figure: a dark line around each, light from above left.
class Brush {
 public:
  explicit Brush(Canvas& canvas) : canvas(canvas) {}

  void solid(const Path& path, Color4 color, double line = 2.6) {
    canvas.stroke(path, line, outlineColor);
    flat(path, color);
  }
  void flat(const Path& path, Color4 color) {
    const Rect box = path.bounds();
    canvas.fill(path, Ink::linear({box.x, box.y}, {box.x + box.width * 0.4, box.y + box.height},
                                  {lighter(color, 0.28), color, darker(color, 0.28)}));
  }
  void mark(const Path& path, Color4 color) { canvas.fill(path, color); }
  // Horns, tentacles and snakes.
  void limb(const std::vector<Point>& points, double width, Color4 color) {
    mark(bent(points, width + 3.6), outlineColor);
    mark(bent(points, width), color);
  }

 private:
  Canvas& canvas;
};

const Tone& clothes(const Person& person);
// The skin of a horse, somebody's own or that of the one he rides.
Color4 hideOf(const Person& person);

// What somebody wears on his head, or hair that stands up like a hat; by the words of the list.
struct Headwear {
  enum class Hair { None, Below, All };  // what shows of other hair: below it that of women and named cuts

  void (*behind)(Brush&, const Person&) = nullptr;  // behind the face
  void (*before)(Brush&, const Person&) = nullptr;
  Hair hair = Hair::All;
  bool showsEars = true;
  double top = 32;  // above the middle of the head
};
const std::map<std::string, Headwear, std::less<>>& headwear();

void humanHead(Brush& brush, const Person& person);

// Without white, as beasts and masked heads have it.
void glowingEye(Brush& brush, Point at, Color4 color);

// Bodies that go on all fours, crawl or roll.
void beastBody(Brush& brush, const Person& person);
void beastHead(Brush& brush, const Person& person);
void beastLeg(Brush& brush, const Person& person, bool front);
void tailPart(Brush& brush, const Person& person);

}  // namespace engine::art
