#pragma once

#include "core/message.h"
#include "ui/openpanel.h"

// Who has done what in a raid. A list that is open already is filled anew.
namespace qv::ui::raidwindows {

// The members by the damage that they have done in one raid, from an `instance_damage`.
class DamageList : public OpenPanel {
 public:
  void open();
  void show(const Message& damages);
};

// What the officers and the queues have given away, from an `items_history`.
class RewardRecord : public OpenPanel {
 public:
  void open();
  void show(const Message& history);
};

// The fastest guild, the first victory and the most damage of one stage, from a `guild_stage_rank`.
class StageRank : public OpenPanel {
 public:
  void open();
  void show(const Message& ranking);

 private:
  // A row of that kind, which is the number of its template in the layout.
  void add(int kind, const std::vector<ListValue>& values);
  void addDamage(int rank, const Message& entry);
};

}  // namespace qv::ui::raidwindows
