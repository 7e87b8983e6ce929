#pragma once

#include <memory>
#include <vector>

#include "core/message.h"
#include "core/value.h"
#include "event/event.h"
#include "screens/events/activitypage.h"

namespace qv {
class DataRow;
}
namespace qv::ui {
class DragList;
}

namespace qv::activitys {

// Seven days, each with rewards for a purchase on that very day. The server sees to them when it hears of the
// payment; the page tells how far the player has come.
class ContinueCharge : public ActivityPage {
 public:
  ContinueCharge();

 private:
  struct Reward {
    NodePtr icon;
    Value id;
  };

  void ask() override;
  void create(const Message& reply);
  void addRow(const DataRow& day, int state, double top);
  void dealClick(const Reward& reward) const;

  std::shared_ptr<ui::DragList> list;
  std::vector<Reward> rewards;
  EventScope scope;
};

}  // namespace qv::activitys
