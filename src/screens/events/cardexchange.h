#pragma once

#include "core/message.h"
#include "screens/events/activitypage.h"

namespace qv::activitys {

// Gold, silver and copper cards, each of which brings one of the rewards of its kind.
class EveryDayHappyPage : public ActivityPage {
 public:
  EveryDayHappyPage();

 private:
  void ask() override;
  void show(const Message& reply);
  // 1 gold, 2 silver, 3 copper.
  void exchange(int kind);
};

}  // namespace qv::activitys
