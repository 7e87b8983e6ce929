/*
 * Builds two messages to the server: the vitality question is left to `delaySend`, the tutorial
 * report goes through `send` and fires an event.
 */
#include "net/statements.h"

#include "event/event.h"
#include "net/request.h"

namespace qv {

void uploadVitality(const Player& player) {
  if (player.initialized) delaySend(upmsg("sync_vitality"), "sync_vitality");
}

void sendDotInfoToServer(int dot) {
  Message message = upmsg("dot_info");
  message["_dot_id"] = dot;
  send(std::move(message), "dot_info");
  FireEvent("dotInfoSent");
}

}  // namespace qv
