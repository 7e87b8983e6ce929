#include "net/load.h"

#include "host/settings.h"
#include "net/clientstate.h"
#include "net/mercenary.h"
#include "net/notifydata.h"
#include "net/player.h"
#include "net/request.h"

namespace qv::network {

void load() {
  player = Player();
  clientState() = {};
  if (std::optional<std::string> fixed = host::setting("uin")) setDeviceId(*fixed);
  request::load();
  notifydata::load();
  mercenary::load();
}

}  // namespace qv::network
