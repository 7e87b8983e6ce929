#pragma once

#include <string>
#include <vector>

#include "player/player.h"

// The items that a raid has brought and the queues for them, without anything that is drawn. A member queues
// for one item at a time.
namespace qv::ui::raidwindows {

struct PoolItem {
  int itemId = 0;
  int leftNum = 0;       // pieces
  int applyNum = 0;      // members who queue
  int ableApplyNum = 0;  // pieces for whoever comes now
};

// What comes before the player's wish is sent: nothing, or the reason why it is not, or a question.
enum class Ask { nothing, levelTooLow, queueTooLong, move, withdraw };

struct RewardPool {
  // From an `instance_drop`.
  static RewardPool read(const Message& drop);

  PoolItem* item(int id);
  // A tap on the mark of an item. Whoever was warned of its long queue is not warned again.
  Ask askFor(const Player& player, const PoolItem& wish, bool warned) const;
  // The server has put the player into that queue, at that place; 0 for none.
  void queued(int itemId, int place);
  // What a row says of its item.
  std::string describe(const PoolItem& item) const;

  int raid = 0;
  int applyItemId = 0;  // for which the player queues
  int rank = 0;         // his place there
  std::vector<PoolItem> items;
};

std::string itemName(int itemId);
// How long the officers still decide about a piece; empty when it goes to whoever comes.
std::string timeText(std::int64_t timeout, std::int64_t now);

}  // namespace qv::ui::raidwindows
