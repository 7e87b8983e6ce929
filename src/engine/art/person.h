#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/art/painter.h"

// Painted heroes and monsters. Each name has a look of its own: a list (art/figures.txt) says what kind of
// body, clothes and weapon it has, and the name itself decides the rest. The same parts make the portrait,
// the large figure on cards, and the moving one.
namespace engine::art {

// How somebody looks. Figures are 100 units high, stand on (0, 0) and face right.
struct Person {
  enum class Body { Human, Beast, Spider, Turtle, Dragon, Machine, Spirit, Head };

  std::string name;
  Body body = Body::Human;
  std::string outfit;  // armor, robe, leather
  std::string head;    // one of headwear()
  std::string cut;     // of the hair; "" leaves it to the name
  std::string beard;   // its kind, or ""
  std::string weapon;  // one of weapons()
  std::string tone;    // of the clothes
  std::string trim;
  Color4 skin;
  Color4 hair;
  Color4 eyes;
  double width = 1;   // of the body
  double height = 1;  // of the whole
  double headSize = 1;
  bool woman = false;
  bool cape = false;
  bool shield = false;
  bool wings = false;
  bool beak = false;   // a dragon with one is a bird
  bool stone = false;  // rough skin, as of rock or bark

  // Such as a mask or a second head; by the words of the list.
  std::set<std::string, std::less<>> extras;
  bool has(std::string_view extra) const { return extras.contains(extra); }

  // Everybody but humans: beasts, machines and spirits.
  bool onFours() const { return body != Body::Human; }
};

// By name, such as "Zeus", "Zeus.cha" or "UI/HERO/Zeus.jpg"; a name that ends in a number may mean the person
// with that number in the list.
const Person& personOf(std::string_view name);

enum class Part {
  Cape,
  Wing,
  BackArm,
  Shield,
  BackLeg,
  FrontLeg,
  Body,
  Head,
  Weapon,
  FrontArm,
  Tail,
  OtherHead,
  Count
};

class Brush;

// What somebody holds, by the words of the list.
struct Weapon {
  enum class Use { Strikes, Shoots, Casts };

  void (*paint)(Brush&, const Person&);
  Use use;
  const char* sound;
};
const std::map<std::string, Weapon, std::less<>>& weapons();

// The room that a part needs around its joint, y down.
Rect partBox(const Person& person, Part part);
// Draws a part with its joint at the origin.
void paintPart(Canvas& canvas, const Person& person, Part part);

// A part on its place in the figure's space, y up from the feet.
struct PlacedPart {
  Part part;
  Transform place;
};
// How a figure holds itself while it does something: the share runs from 0 to 1 through the action, the time
// counts seconds. Parts come in drawing order.
std::vector<PlacedPart> pose(const Person& person, std::string_view action, double share, double time);

// Draws the whole figure as it stands, with its weapon or without; the transform leads from its space (y up)
// to the canvas.
void drawPerson(Canvas& canvas, const Person& person, const Transform& place, bool armed = true);

}  // namespace engine::art
