#pragma once

#include "screens/mines/rowboard.h"

namespace qv::ui {

// The battles of one attack on a treasure: who fought, how everybody came out of it, and each to be watched
// again.
class ExcavateBattleReport : public RowBoard {
 public:
  // Messages `excavate_battle`.
  explicit ExcavateBattleReport(std::vector<Message> battles);

 private:
  void createRow(const Message& battle, size_t number, const NodePtr& row) override;
  void watch(const Message& battle);
};

}  // namespace qv::ui
