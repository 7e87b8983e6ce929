#include "player/session.h"

#include <utility>

#include "host/device.h"
#include "host/settings.h"
#include "player/record.h"

namespace qv {

Session& session() {
  // Never destroyed: what modules remember may need others of the program's objects for its own end.
  static auto& current = *new Session;
  return current;
}

Player& player = session().player;
Record record(player);

void beginSession(std::string server, std::string puid) {
  Session next;
  next.server = std::move(server);
  next.puid = std::move(puid);
  // What ends may ask who plays, and finds the new player.
  const Session ended = std::exchange(session(), std::move(next));
}

std::string Session::getDeviceId() const {
  if (!deviceId.empty()) return deviceId;
  const std::string own = host::setting("uin").value_or(host::KorvaxGetDeviceID());
  return own.empty() ? "visitor" : own;
}

}  // namespace qv
