#pragma once

#include <string>

namespace qv {

// Who plays, and where, as far as the runtime needs to know. The login fills it in.
struct Identity {
  std::string game_server_id;  // "" until the player picks a server
  std::string deviceId;        // "" for the device's own
  std::string userId = "0";
  std::string playerName;

  // The device id that servers and stored keys see.
  std::string getDeviceId() const;
};
Identity& identity();

}  // namespace qv
