/*
 * Keeps, for one window, the list of heroes the server offers for splitting and what each would
 * give back. The constructor requests the list, and its entries arrive only with the reply, so the
 * list is empty until then. Each hero's return is sorted once into stones and other items and then
 * kept in a map, so asking again costs no request. A successful split changes the player's data
 * and then the counts in the list, from which `canSplit` draws its answer.
 */
#include "screens/heroes/herosplit.h"

#include <algorithm>

#include "host/log.h"
#include "net/request.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "tables/items.h"

namespace qv::ui {

namespace {

// What is shown first.
int weightOf(const ItemProfile& item) {
  // A higher weight comes first. A reply with gear (0), a reel (10), an enchanting consumable (21)
  // and an experience pill (22) is therefore shown in the reverse of that order.
  switch (item.category) {
    case ItemCategory::CONSUMABLES:
      if (item.consumeType == ConsumeType::EXPERIENCE_PILL) return 22;
      return item.consumeType == ConsumeType::ENCHANTING ? 21 : 20;
    case ItemCategory::PARTS:
    case ItemCategory::SYNTHETICS:
    case ItemCategory::FRAGMENT:
    case ItemCategory::REEL:
      return 10;
    default:
      return 0;
  }
}

}  // namespace

HeroSplit::HeroSplit() {
  send(upmsg("query_split_data"), "query_split_data", lifetime, [this](const Reply& reply) {
    for (const Message& hero : reply.record["_heroes"].records()) {
      heroes.push_back({hero["_tid"].int32(), hero["_end_point"].integer(), hero["_split_times"].int32()});
    }
  });
}

// A hero the player owns but the list does not name passes too: only an entry with a split already
// counted rules him out.
bool HeroSplit::canSplit(int hero) const {
  return player.getHero(hero) &&
         std::none_of(heroes.begin(), heroes.end(), [hero](const OfferedHero& offered) {
           return offered.id == hero && offered.splitTimes > 0;
         });
}

// A known return calls back before this method ends, an unknown one only with the reply, so
// callers must cope with both orders.
void HeroSplit::getSplitReturn(int hero, std::function<void(const Return&)> callback) {
  if (auto found = returns.find(hero); found != returns.end()) return callback(found->second);
  Message message = upmsg("query_split_return");
  message["_tid"] = hero;
  send(std::move(message), "query_split_return", lifetime,
       [this, hero, callback = std::move(callback)](const Reply& reply) {
         callback(returns[hero] = sortSplitReturn(reply.record));
       });
}

HeroSplit::Return HeroSplit::sortSplitReturn(const Message& reply) {
  Return back;
  back.gold = reply["_gold"].integer();
  back.skillPoint = reply["_skill_point"].int32();
  for (std::int64_t word : reply["_items"].integers()) {
    const ItemAmount item = analyzeItem(word);
    // The type is checked before the profile is looked up. Whatever has no profile is logged and
    // left out, and the sort below relies on that when it dereferences the profiles.
    auto profile = itemType(item.id) == "equip" ? itemProfile(item.id) : nullptr;
    if (!profile) {
      host::KorvaxLog("Invalid id : " + std::to_string(item.id));
      continue;
    }
    (profile->category == ItemCategory::SOUL_STONE ? back.stones : back.items).push_back(item);
  }
  // Being stable, the sort keeps items of equal weight in the order in which the server sent them.
  std::stable_sort(back.items.begin(), back.items.end(), [](const ItemAmount& a, const ItemAmount& b) {
    return weightOf(*itemProfile(a.id)) > weightOf(*itemProfile(b.id));
  });
  return back;
}

void HeroSplit::doSplit(int hero, std::optional<int> stone, std::function<void(bool success)> callback) {
  Message message = upmsg("split_hero");
  message["_tid"] = hero;
  if (stone) message["_stone_id"] = *stone;
  send(std::move(message), "split_hero",
       {.owner = lifetime,
        // The hero starts again also when the window has gone.
        .apply =
            [hero](const Reply& reply) {
              if (!reply.success || !reply.record.has("_hero")) return;
              player.resetHero(reply.record["_hero"].record());
              // The whole stock of this hero's own soul stones goes with the reset, whatever its
              // size.
              const int own = readhero::getStoneid(hero);
              player.consumeEquip(own, player.getEquipAmount(own));
            },
        .handler =
            [this, hero, callback = std::move(callback)](const Reply& reply) {
              if (reply.success) {
                // The count must rise before the heroes are checked again, or the one just split
                // would still pass `canSplit`.
                for (OfferedHero& offered : heroes) {
                  if (offered.id == hero) ++offered.splitTimes;
                }
                // The flag can only fall here: once it is false, the list is not searched.
                player.hasSplitableHero =
                    player.hasSplitableHero &&
                    std::any_of(heroes.begin(), heroes.end(),
                                [this](const OfferedHero& other) { return canSplit(other.id); });
              }
              callback(reply.success);
            },
        .purpose = "split"});
}

}  // namespace qv::ui
