#pragma once

#include <set>

#include "core/message.h"
#include "screens/events/activitypage.h"

namespace qv::activitys {

// Three boxes to open, and for diamonds three more. Every box brings points, and the points a rank.
class BigPackagePage : public ActivityPage {
 public:
  BigPackagePage();

 private:
  void ask() override;
  void show(const Message& reply);
  void showStanding(const Message& reply);
  void writeDigits(const char* place, std::int64_t number);
  void showCount();

  void openBox(int box);
  void resetInfo();
  void reset(int price);

  std::set<std::int64_t> alreadyget;  // the boxes that are open
  int nextResetPrice = 0;             // 0 when there are no more today
};

}  // namespace qv::activitys
