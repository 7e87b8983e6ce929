#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/setup.h"
#include "core/message.h"
#include "practice/robots.h"
#include "practice/visit.h"
#include "tables/stages.h"

// The raids of a player's guild, as his file keeps them. The other members raid, too: robots in real battles,
// one at a time, whenever the player is not fighting there himself.
namespace practice {

namespace battle = qv::battle;

constexpr int wholeRaid = 10000;

// Whether nobody may fight at that time.
bool raidsRestAt(std::int64_t time);
// What is settled for a raid that is released; refuses the request when there is none.
std::shared_ptr<const qv::RaidProfile> raidRules(std::int64_t id);

// The player's guild with its open raids, after all that has happened there by now.
Message raidsOf(Visit& visit);
std::optional<Message> findRaid(Visit& visit, std::int64_t id);
// Begins a raid, from its first stage. What was won there before stays.
Message openRaid(Visit& visit, std::int64_t id);

// Whether the player is in battle there. The raid waits for him, but not for ever.
bool isFoughtByPlayer(Visit& visit, const Message& raid);
// Which other member is in battle there at this moment.
std::optional<Robot> challengerOf(Visit& visit, const Message& raid);
// The others leave the raids to the player for so many seconds.
void holdRaids(Visit& visit, int seconds);

// The fight that waits in a raid, without a team.
battle::BattleSetup raidSetup(const Message& raid, std::int64_t seed);

// What a fight has come to. Everything follows from the fight itself.
struct RaidFighter {
  std::int64_t uid = 0;
  Message summary;              // a `user_summary`
  std::vector<Message> heroes;  // messages `hero`
};
struct RaidOutcome {
  bool finished = false;                     // the stage
  int reward = 0;                            // what the guild has won with it, an item
  std::optional<std::int64_t> brokenRecord;  // the most damage that anybody had done in one fight there
};
RaidOutcome bookFight(Visit& visit, Message raid, const RaidFighter& fighter, const battle::BattleExit& exit);

// The player's fight there is over. Gives the raid as the fight found it; refuses the request when there is
// none.
Message leaveRaidFight(Visit& visit);
// Whoever signs in fights in no raid: what he was fighting there ended with his client.
void giveUpRaid(Visit& visit);

// How the raids tell of a stage: who won it first, who did the most damage.
void describeRecords(Visit& visit, std::int64_t stage, Message ranking);

}  // namespace practice
