/*
 * Keeps the state of the raid's items and the rules for queueing, without drawing. read() builds
 * it from a message, askFor() judges a wish without changing anything, and queued() records the
 * server's decision. `applyItemId` and `rank` belong together: both are 0 while the player queues
 * for nothing.
 */
#include "screens/raids/rewardpool.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "tables/items.h"
#include "tables/stages.h"

namespace qv::ui::raidwindows {

RewardPool RewardPool::read(const Message& drop) {
  RewardPool pool;
  const auto number = [](const Message& record, FieldName field) { return record[field].int32(); };
  pool.raid = number(drop, "_raid_id");
  pool.applyItemId = number(drop, "_apply_item_id");
  pool.rank = number(drop, "_rank");
  for (const Message& item : drop["_items"].records())
    pool.items.push_back({number(item, "_item_id"), number(item, "_num"), number(item, "_apply_num"),
                          number(item, "_able_app_count")});
  return pool;
}

// The pointer leads into `items`, so it must not be kept once the pool is read again. It is null
// for an unknown id.
PoolItem* RewardPool::item(int id) {
  const auto found =
      std::find_if(items.begin(), items.end(), [id](const PoolItem& one) { return one.itemId == id; });
  return found == items.end() ? nullptr : &*found;
}

// The order of the checks matters. Leaving one's own queue comes before the warning, and the
// warning before the move. With pieces left, none of them free and another queue joined, the first
// call gives queueTooLong and the call with `warned` gives move. An unlock level equal to the
// player's level is enough.
Ask RewardPool::askFor(const Player& player, const PoolItem& wish, bool warned) const {
  const int chapter = raidProfile(raid)->chapter;
  if (lookupDataTable("Chapter", "Unlock Level", chapter).integer() > player.getLevel())
    return Ask::levelTooLow;
  if (wish.itemId == applyItemId) return Ask::withdraw;
  if (!warned && wish.leftNum > 0 && wish.ableApplyNum == 0) return Ask::queueTooLong;
  return applyItemId != 0 ? Ask::move : Ask::nothing;
}

// The former queue loses a member before `applyItemId` is overwritten. Moving from an item with 5
// members to place 3 of another leaves 4 and 3. Place 0 means that he has left and queues nowhere.
void RewardPool::queued(int itemId, int place) {
  if (PoolItem* left = item(applyItemId)) left->applyNum = std::max(0, left->applyNum - 1);
  applyItemId = place > 0 ? itemId : 0;
  rank = place;
  // Nobody stands behind the player yet.
  if (PoolItem* joined = item(applyItemId)) joined->applyNum = place;
}

// Up to two parts, joined by a comma if both are there: the pieces left, then the player's place
// or, for other items, the number waiting. An item with neither gives an empty text.
std::string RewardPool::describe(const PoolItem& item) const {
  const bool own = item.itemId == applyItemId, waited = own || item.applyNum > 0;
  std::string text;
  if (item.leftNum > 0) text = T(LSTR("guildreward.1.10.010"), item.leftNum);
  if (item.leftNum > 0 && waited) text += "<text|normalButton|, >";
  if (own) return text + T(LSTR("guildreward.1.10.011"), rank);
  return waited ? text + T(LSTR("guildreward.1.10.012"), item.applyNum) : text;
}

std::string itemName(int itemId) {
  const auto item = itemProfile(itemId);
  return item ? LSTR(item->name) : "";
}

// Both times are in seconds of the same clock. 3700 seconds left give 1 hour and 1 minute; under
// an hour the text has minutes alone, and a time that has passed counts as 0 minutes.
std::string timeText(std::int64_t timeout, std::int64_t now) {
  if (timeout <= 0) return "";
  const ClockTime left = second2hms(std::max<std::int64_t>(0, timeout - now));
  return left.h > 0 ? T(LSTR("guildreward.1.10.015"), left.h, left.m)
                    : T(LSTR("guildreward.1.10.016"), left.m);
}

}  // namespace qv::ui::raidwindows
