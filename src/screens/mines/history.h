#pragma once

#include "screens/mines/rowboard.h"

namespace qv::ui {

// Who has attacked the player's treasures, and how it ended. Whoever drove the robbers off claims his
// vitality here.
class ExcavateHistory : public RowBoard {
 public:
  // Messages `excavate_history`, in any order.
  explicit ExcavateHistory(std::vector<Message> records);

 private:
  void createRow(const Message& record, size_t number, const NodePtr& row) override;
  void showReport(std::int64_t id);
  void claim(const Message& record, const std::string& button, const NodePtr& node);
};

// How long ago an attack was, such as "3 days ago".
std::string ageOfAttack(std::int64_t seconds);

// Asks for the attacks and shows them. The notice of new ones goes out.
void openHistory();

}  // namespace qv::ui
