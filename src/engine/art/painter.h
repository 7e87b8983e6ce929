#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas.h"

// What the painters of stand-in pictures share: the palette, and the order that a painter gets.
namespace engine::art {

// The dark line around figures, buildings and stones.
constexpr Color4 outlineColor = rgb(0x26141A);

// A colour of the palette with its lights and shades.
struct Tone {
  Color4 light;
  Color4 base;
  Color4 dark;
  Color4 deep;
};
// By name: gold, silver, bronze, red, orange, green, blue, purple, brown, white, parchment, night. Brown for
// others.
const Tone& toneOf(std::string_view name);
bool isTone(std::string_view name);
std::vector<std::string> toneNames();

// What is to be painted: the words come from the list of pictures.
struct Order {
  std::string path;
  std::string look;
  std::vector<std::string> words;
  Size size;

  bool has(std::string_view word) const;
  // The colour among the words, or another one.
  const Tone& tone(std::string_view otherwise = "brown") const;
  // The first word that is neither a colour nor a state, or "".
  std::string subject() const;
  // That word as the player reads it, for pictures that say it.
  std::string label() const;
  // The file's name without folders and ending.
  std::string name() const;

  // What its painter has asked for so far, by which a check finds words that mean nothing to him.
  mutable std::set<std::string, std::less<>> asked = {};
  mutable bool askedSubject = false;
};

// Draws one thing by name within a rectangle: "sword", "potion", "plus", "left"... Answers whether it knows
// it.
bool drawSymbol(Canvas& canvas, std::string_view name, const Rect& area, const Tone& tone);
std::vector<std::string> symbolNames();
// The things that items may show.
const std::vector<std::string>& itemSymbols();

// Text in the game's bold letters, bright with a dark outline.
void drawWord(Canvas& canvas, std::string_view text, const Rect& area, double size, const Tone& tone);

// A cloud about a point, as wide as said.
void drawCloud(Canvas& canvas, Point at, double size, Color4 color);

// A carved edge of metal around a shape.
void drawRim(Canvas& canvas, const Path& path, double width, const Tone& tone);

// Painters by look; each fills its whole canvas.
using Painter = void (*)(Canvas& canvas, const Order& order);
struct NamedPainter {
  std::string_view look;
  Painter paint;
};
const std::vector<NamedPainter>& panelPainters();
const std::vector<NamedPainter>& buttonPainters();
const std::vector<NamedPainter>& framePainters();
const std::vector<NamedPainter>& barPainters();
const std::vector<NamedPainter>& lightPainters();
const std::vector<NamedPainter>& markPainters();
const std::vector<NamedPainter>& placePainters();
const std::vector<NamedPainter>& groundPainters();
const std::vector<NamedPainter>& mapPainters();
const std::vector<NamedPainter>& buildingPainters();
const std::vector<NamedPainter>& peoplePainters();

}  // namespace engine::art
