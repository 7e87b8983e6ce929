#pragma once

#include "engine/art/painter.h"

// What windows, buttons and frames are made of.
namespace engine::art {

Rect inset(const Rect& rect, double by);
// The length of its shorter side.
double shorter(const Rect& rect);

Ink metal(const Rect& rect, const Tone& tone);
// A rounded frame of metal with dark lines on both sides; answers the room inside.
Rect metalFrame(Canvas& canvas, const Rect& rect, double radius, double width, const Tone& tone);
// Ornaments of metal with a red stone in the middle.
void cornerStuds(Canvas& canvas, const Rect& rect, double size, const Tone& tone);

// Wood, leather or paper in a colour, lit from above.
void surface(Canvas& canvas, const Rect& rect, double radius, const Tone& tone, double grain = 0.035);
// Darker wood for big windows than for small things of the same colour.
Tone deepened(const Tone& tone);

// The symbol or the word that the picture is ordered with, if any.
void labelOf(Canvas& canvas, const Order& order, const Rect& area, double size);

}  // namespace engine::art
