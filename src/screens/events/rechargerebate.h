#pragma once

#include "core/message.h"
#include "event/event.h"
#include "screens/events/activitypage.h"

namespace qv::activitys {

// Diamonds back: for some days a piggy bank counts what the player buys, and then it pays a part of it back
// on every day.
class ActiveRechargeRebatePage : public ActivityPage {
 public:
  ActiveRechargeRebatePage();

 private:
  void ask() override;
  void show(const Message& reply, bool claimed);
  void showSaving(int saved);
  void showProgress(int saved);
  void showRebate(const Message& reply);
  void addPig(const char* once, const char* resting);
  void askToClaim();
  void claim();

  EventScope scope;
};

}  // namespace qv::activitys
