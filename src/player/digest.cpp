#include "player/digest.h"

#include "core/packing.h"
#include "host/codecs.h"

namespace qv {

std::string tomd5(const Player& player) {
  Message data = downmsg("important_data");
  data["_money"] = player.money();
  data["_rmb"] = player.rmb();
  // What another version has stored with a hero is known to the server alone.
  for (const HeroPtr& hero : player.ownHeroes()) data["_heroes"].add(hero->data.value());
  for (auto [id, amount] : player.equip_qunty()) {
    if (amount > 0) data["_items"].add(packItem(id, amount));
  }
  return host::md5(data.serialize());
}

}  // namespace qv
