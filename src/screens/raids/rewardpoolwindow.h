#pragma once

#include "core/message.h"
#include "screens/raids/rewardpool.h"
#include "ui/openpanel.h"

namespace qv::ui::raidwindows {

// The items that a raid has brought, from an `instance_drop`: what is left of them, who queues for them, and
// the player's own wish.
class RewardPoolWindow : public OpenPanel {
 public:
  void open();
  void show(const Message& drop);

  // Lets the player pay to pass the one before him. No button leads here yet.
  void jump();

 private:
  void nameHandlers();
  PanelLayer& layer(const char* name) { return panel->layer(name); }
  void hide(const char* name) { layer(name).setVisible(false); }
  void refresh();

  void select(int row);
  void apply(bool warned = false);
  void sendApply();
  void applied(int item, const Message& queue);
  void jumped(const Message& queue);

  void reqDetail();
  void showQueue(const Message& queue);
  void showPlace();
  void showDetail(int row);
  void hideDetail();

  RewardPool pool;
  int selected = 0;   // the item whose mark or queue was tapped last
  int queueItem = 0;  // whose queue is shown
  int jumpTimes = 0, jumpCost = 0;
  std::weak_ptr<Node> card;
};

}  // namespace qv::ui::raidwindows
