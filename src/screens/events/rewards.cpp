#include "screens/events/rewards.h"

#include "player/player.h"
#include "screens/tavern/poptavernloot.h"

namespace qv::activitys {

void bookRewards(const std::vector<Message>& rewards) {
  for (const Message& reward : rewards) {
    const std::string& type = reward["_type"].text();
    const int id = reward["_id"].int32();
    const int amount = reward["_amount"].int32();
    if (type == "money") player.addMoney(amount);
    if (type == "rmb") player.addrmb(amount);
    if (type == "item") player.addEquip(id, amount);
    if (type == "hero") player.addHero(id);
  }
}

void showRewards(const std::vector<Message>& rewards, const char* box) {
  std::vector<ui::Loot> loots;
  for (const Message& reward : rewards) {
    const std::string& type = reward["_type"].text();
    loots.push_back({.id = reward["_id"].int32(),
                     .amount = reward["_amount"].int32(),
                     .currency = type == "money" ? "Gold"
                                 : type == "rmb" ? "Diamond"
                                                 : ""});
  }
  ui::popTavernLoot({.kind = {.type = box, .activity = true}, .loots = std::move(loots)});
}

}  // namespace qv::activitys
