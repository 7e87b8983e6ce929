/*
 * Keeps one `ClientState` with the global player and hands out a reference to it.
 */
#include "net/clientstate.h"

#include "player/player.h"

namespace qv {

ClientState& clientState() {
  return player.remembered<ClientState>();
}

}  // namespace qv
