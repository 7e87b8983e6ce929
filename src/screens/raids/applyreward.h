#pragma once

#include <functional>
#include <string>

#include "core/message.h"
#include "net/request.h"
#include "ui/popwindow.h"

// Queues with a price: whoever pays more guild coins stands before all who have paid less. No button opens
// these windows yet.
namespace qv::ui::raidwindows {

// Which place the player would get with a priority, from an `app_queue`. `present` is his priority now, 0 for
// none.
int placeWith(const Message& queue, int priority, int present);

struct ApplyRewardInfo {
  int itemId = 0;
  int applyItemid = 0;  // for which the player queues now, with that priority
  int priority = 0;
  Message detail = downmsg("app_queue");  // the queue for the item
  // His new place, priority and item; all 0 when he does not queue any more.
  std::function<void(int rank, int priority, int itemId)> callback;
};

// The choice of a priority for one item.
class ApplyReward : public PopWindow {
 public:
  explicit ApplyReward(ApplyRewardInfo info);

 private:
  bool isQueued() const { return info.applyItemid == info.itemId; }
  void choose(int priority);
  void showDetail();
  void apply();
  void askForChange();
  void askForRank();
  void sendApply();
  void applied(const Reply& reply, int priority);

  ApplyRewardInfo info;
  int chosen = 0;
};

// Who stands in the queues for an item, the dearest first, from an `app_queue`.
void showApplyDetail(const Message& queue);

}  // namespace qv::ui::raidwindows
