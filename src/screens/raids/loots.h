#pragma once

#include <vector>

#include "core/message.h"
#include "ui/openpanel.h"

// What a raid brings besides gold, before it is won and after.
namespace qv::ui::raidwindows {

// The special items that a raid can yield, each with its card while it is pressed.
class SpecialReward : public OpenPanel {
 public:
  void open();
  void show(int raid);

 private:
  void showDetail(int place);
  void hideDetail();

  std::vector<int> items;
  std::weak_ptr<Node> card;
};

// What a fight has won for the guild, as amounts by item.
class SpecialLoots : public OpenPanel {
 public:
  void open();
  void show(const Value& loots);
};

// The player has done more damage than anybody before, from a `break_history`.
class HistoryRank : public OpenPanel {
 public:
  void open();
  void show(const Message& record);
};

}  // namespace qv::ui::raidwindows
