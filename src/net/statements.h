#pragma once

#include "player/player.h"

// What the client tells or asks the server by itself, without a screen that waits for the answer.
namespace qv {

// Asks for the server's own count of vitality. The question rides on the next requests until it is answered.
// Dormant: nothing asks yet.
void uploadVitality(const Player& player);

// Reports how far the player has come in the tutorial. Fires "dotInfoSent".
void sendDotInfoToServer(int dot = 1000);

}  // namespace qv
