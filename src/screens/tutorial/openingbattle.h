#pragma once

// A new player's first minutes: five great heroes make their last stand. The battle waits whenever one of
// them can strike, until the player has tapped him, and whatever its end, the hub follows.
namespace qv::openingbattle {

void load();

}  // namespace qv::openingbattle
