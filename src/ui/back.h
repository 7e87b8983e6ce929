#pragma once

#include "view/resources.h"

namespace qv::ui {

// The back key, which is Escape on a desktop. It presses the button by which the player leaves whatever lies
// on top; without one it closes the screen, and where no hub lies below it asks whether to quit.
void goBack();

// A key presses a button: a finger taps on its middle.
void pressByKey(const NodePtr& button);

// Marks the button by which the player leaves. `Surface::leaveBy` and `PanelLogic::leaveBy` do it.
void markWayOut(const NodePtr& button);
// Whether the node or something in it is marked.
bool hasWayOut(const NodePtr& node);

}  // namespace qv::ui
