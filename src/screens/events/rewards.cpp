/*
 * Turns the rewards in a server reply into loot and shows it as the yield of the given box, marked
 * as belonging to an event.
 */
#include "screens/events/rewards.h"

#include "screens/tavern/poptavernloot.h"

namespace qv::activitys {

void showRewards(const std::vector<Message>& rewards, const char* box) {
  std::vector<ui::Loot> loots;
  for (const Message& reward : rewards) {
    const std::string& type = reward["_type"].text();
    // Any `_type` other than money or rmb leaves the currency empty.
    loots.push_back({.id = reward["_id"].int32(),
                     .amount = reward["_amount"].int32(),
                     .currency = type == "money" ? "Gold"
                                 : type == "rmb" ? "Diamond"
                                                 : ""});
  }
  ui::popTavernLoot({.kind = {.type = box, .activity = true}, .loots = std::move(loots)});
}

}  // namespace qv::activitys
