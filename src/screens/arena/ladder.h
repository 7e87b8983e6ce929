#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/message.h"

// What the boards of the arena say.
namespace qv::ui::ladder {

// The fights that a player has won. Robots win more with their level, each in a way of his own.
std::int64_t winsOf(const Message& opponent);

// How long ago a fight was, such as "3 hours ago".
std::string ageOf(std::int64_t seconds);

// The rules in the player's language, a line of markup each: what his rank earns, how fights go, and what the
// best ranks earn.
std::vector<std::string> rulesFor(int rank);

}  // namespace qv::ui::ladder
