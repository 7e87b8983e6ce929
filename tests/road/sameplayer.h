#pragma once

#include <string>

#include "player/player.h"

namespace qv {

// Where client and server part over a player: a line for each field, with what either holds; "" when they
// agree.
//
// Whatever happens to a player is written twice: by the server in `practice/`, and by the client when it
// hears of it, in `src/net/replydispatcher.cpp` or in `apply` of the request.
std::string differences(const Player& client, const Player& server);

}  // namespace qv
