#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "player/player.h"

// The raids of the player's guild, as far as the server has told of them, and the rules over them that client
// and server share. Each belongs to a chapter of the campaign, on whose map its stages lie.
namespace qv::raids {

// Progress counts in ten-thousandths.
constexpr int wholePercent = 10000;
// How long a raid stays open, in seconds.
constexpr std::int64_t guildInstanceTime = 604800;

// Guild coins for a place in the queue for a reward, by priority from 1. A higher one stands before all lower
// ones.
constexpr int apply_cost_list[] = {1, 50, 100, 200, 500};
constexpr int priorities = 5;
// Nothing without a priority.
constexpr int applyCost(int priority) {
  return priority >= 1 && priority <= priorities ? apply_cost_list[priority - 1] : 0;
}
// "type1" to "type5", and 0 for any other word.
std::string queueName(int priority);
int priorityOf(std::string_view queueName);

struct OpenRaid {
  int id = 0;
  int stageId = 0;       // the stage that is fought now
  int progress = 0;      // of that stage
  int leftTime = 0;      // how often the player may still enter it
  int RaidProgress = 0;  // of the whole raid
  std::int64_t startTime = 0;
  bool fighting = false;  // somebody was in battle there when the server was last asked
};

// How often the player may enter a raid from its opening to its end.
int entriesInAll(const Player& player);
std::int64_t secondsLeft(const OpenRaid& raid, std::int64_t now);
// Nobody fights while the server settles the day's raids, from 5 to 8 o'clock of its zone.
constexpr bool raidsRest(int hour) {
  return hour >= 5 && hour < 8;
}

struct Raids {
  int currentInstanceId = 0;   // the highest that may be opened
  std::vector<OpenRaid> open;  // in the server's order

  const OpenRaid* raid(int id) const;
};

Raids& own(Player& player);

// The last raid whose chapter is released. Those beyond it stay locked.
int lastRaid();

// What the server has answered: an `instance_query`; the `instance_open` of a raid, which costs the guild
// vitality and begins at its first stage; the `instance_info` of a fight that begins, which uses up an entry
// however it ends; the `raid_summary` after it, which may open the next raid. The last tells whether the
// fight has finished its stage.
void takeQuery(Player& player, const Message& query);
void takeOpening(Player& player, const Message& opening);
void takeStart(Player& player, const Message& start);
bool takeEnd(Player& player, int foughtStage, const Message& summary);

// The open raid on the map of a chapter, or nullptr.
const OpenRaid* getInstanceInfo(Player& player, int chapter);
// Whether an open raid has come to that stage.
bool isCurrentStageId(Player& player, int stageId);

}  // namespace qv::raids
