/*
 * Starts the network modules one after another, offers the player's state without its session id
 * under the name "player", and turns a failed hire into a toast.
 */
#include "net/load.h"

#include "core/debug/dump.h"
#include "event/event.h"
#include "net/heroquery.h"
#include "net/localstore.h"
#include "net/networkhooks.h"
#include "net/notifydata.h"
#include "net/request.h"
#include "player/player.h"

namespace qv::network {

namespace {
Value playerState() {
  Value state = player.record().value();
  state.set("_sessionid", {});  // a key
  return state;
}
}  // namespace

void load() {
  provideState("player", playerState);
  request::load();
  localstore::load();
  notifydata::load();
  heroquery::load();
  ListenEvent("HireMercenaryFailed", [](const EventArguments& arguments) {
    // The hook may still be empty, and calling an empty function throws.
    if (networkHooks().showToast) networkHooks().showToast(arguments[0].text());
  });
}

}  // namespace qv::network
