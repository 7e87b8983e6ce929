#pragma once

// The whole game, put together from its rooms. The client runs it, and so do tests that play it.
namespace qv {

// Starts the game at its first screen.
void startGame();

// Names what every room loads, in order. `startGame` does it; developers' screens start with it, too.
void chooseLoadFiles();

}  // namespace qv
