#pragma once

#include <functional>

#include "view/resources.h"

// What the game tells the player of its own accord has its turn, one thing after the other: first how a fight
// has ended, then what he has received, then his new level, then what that opens, and then what his heroes
// say to it. His way on waits for all of that. Lessons wait until nothing lies over them.
namespace qv {

enum class News { outcome, reward, level, opening, story, wayOn };

// Tells it on the current screen when its turn has come, which may be at once. The function opens what the
// player has to close, or what comes to its end by itself, and returns it; nullptr when there is nothing to
// tell.
void tellNews(News news, std::function<NodePtr()> open);

}  // namespace qv
