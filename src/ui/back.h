#pragma once

#include "view/resources.h"

namespace qv::ui {

// The back key, which is Escape on a desktop. It presses the button by which the player leaves whatever lies
// on top; without one it closes the screen, and where no hub lies below it asks whether to quit.
void goBack();

// Buttons named "close", "back", "cancel" and the like are found by themselves. Others are marked.
void markWayOut(const NodePtr& button);

}  // namespace qv::ui
