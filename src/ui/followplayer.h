#pragma once

#include <functional>

#include "view/resources.h"

// What a screen shows follows from the player model, whoever changed it.
//
//   followPlayer(mainLayer, [this] { showPrice(); });
//
// draws it at once, and anew after each answer of the server and at the turn of the day, as long as the node
// lives. What is not on the screen meanwhile catches up when it comes back. So no screen has to know who else
// may change what it shows, and a page that was left open overnight is right in the morning.
namespace qv::ui {

void followPlayer(const NodePtr& node, std::function<void()> draw);

// Lets all that are on the screen draw what has changed. The screen on top calls it every frame.
void updateFollowers();

}  // namespace qv::ui
