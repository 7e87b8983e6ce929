#include "net/load.h"

#include "event/event.h"
#include "host/settings.h"
#include "net/clientstate.h"
#include "net/heroquery.h"
#include "net/localstore.h"
#include "net/networkhooks.h"
#include "net/notifydata.h"
#include "net/request.h"
#include "player/mercenary.h"
#include "player/player.h"

namespace qv::network {

void load() {
  player = Player();
  clientState() = {};
  if (std::optional<std::string> fixed = host::setting("uin")) setDeviceId(*fixed);
  request::load();
  localstore::load();
  notifydata::load();
  heroquery::load();
  mercenary::load();
  ListenEvent("HireMercenaryFailed", [](const EventArguments& arguments) {
    if (networkHooks().showToast) networkHooks().showToast(arguments[0].text());
  });
}

}  // namespace qv::network
