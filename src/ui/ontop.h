#pragma once

#include "view/resources.h"

// What opens over a screen lies above everything that was opened there before, and whatever lies on top is
// asked first for a touch. Windows, dialogs and panels over a screen join it in this way. What opens while
// one screen gives way to another belongs to the one that stays.
namespace qv {

// Adds a window to the current screen, or to a node. It lies at `z`, or as high as the highest one that is
// open.
void openOnTop(const NodePtr& window, double z, const NodePtr& container = nullptr);
// The window is closing: what opens now need not lie above it.
void leaveTop(const NodePtr& window);
// Whether it was opened so and is not closing.
bool isOnTop(const NodePtr& window);
// Whether the node belongs to the screen that the player sees, or will see in a moment.
bool isOnScreen(const NodePtr& node);
// Where something has to lie that no open window may hide, and not below `z`.
double heightOnTop(double z, const NodePtr& container);

}  // namespace qv
