#pragma once

#include <cstdint>
#include <string>

#include "player/player.h"

namespace qv {

// Who plays on this client, on which server, and all that is known of him. It ends as a whole, as soon as
// somebody else signs in or the client starts again, so nothing of one player can reach the next.
//
// What a module keeps for the player is `player.remembered<Offers>()`. What it keeps for the screens, whoever
// plays, is `duringGame<Offers>()`, see `core/memory.h`.
struct Session {
  std::string server;       // the id of the game server; "" until somebody has signed in
  std::string puid;         // the platform's name for the player
  std::int64_t userId = 0;  // the server's number for him, which comes with its answer to the login
  std::string deviceId;     // "" for the device's own
  std::string sessionKey;   // proves to the server who asks
  std::string accessToken;  // of the platform
  std::string cryptKey = "0";
  Player player;

  // The device id that servers and stored keys see.
  std::string getDeviceId() const;
};
Session& session();

// Ends the session, and begins one of which only this much is known.
void beginSession(std::string server = "", std::string puid = "");

}  // namespace qv
