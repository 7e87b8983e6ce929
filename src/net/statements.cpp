#include "net/statements.h"

#include <stdexcept>

#include "core/packing.h"
#include "event/event.h"
#include "host/protect.h"
#include "net/request.h"
#include "tables/items.h"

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

void gmAddEquip(const Value& item, int n) {
  host::protect([&] {
    int id = item.isText() ? itemNamed(item.text()) : item.integer();
    if (!itemProfile(id)) throw std::runtime_error("no item " + textOf(item));
    player.addEquip(id, n);
    Message message = upmsg("gm_cmd");
    message["_set_items"].add(packItem(id, n));
    send(std::move(message), "gm_cmd");
  });
}

}  // namespace qv
