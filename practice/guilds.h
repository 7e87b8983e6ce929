#pragma once

#include <cstdint>
#include <vector>

#include "core/message.h"
#include "player/guilds.h"
#include "practice/robots.h"
#include "practice/visit.h"

// The guild of a player as the local server keeps it, in his own file: real players are alone in theirs, and
// everybody else there is a robot. Robots ask to join, come, talk and leave while the player does other
// things.
namespace practice {

using qv::guilds::Post;

Message guildOf(Visit& visit);
// The other members, and the vitality that the guild has left today.
std::vector<Robot> membersOf(Visit& visit);
int guildVitality(Visit& visit);
// What the player spends of his own vitality counts for his guild.
void creditGuild(Visit& visit, int spent);
// A `guild_summary` of every guild there is, the chairman and the activity included.
std::vector<Message> allGuilds(const Visit& visit);

// Guilds that were there before the players have the ids from 1; a player's own follows from his user id.
struct ReadyGuild {
  const char* name;
  const char* joinType;
  int joinLimit;
};
const ReadyGuild* readyGuild(std::int64_t id);
std::int64_t guildFoundedBy(const Account& account);

// The player enters a guild, in which the robots are already unless it is his own.
void enterGuild(Visit& visit, std::int64_t id, const std::string& name, Post post);

// How often a day an officer may give away what the raids have brought, and under which name it is counted.
constexpr int handOutsADay = 5;
constexpr const char* handingOut = "hand out";

Post ownPost(Visit& visit);
// Refuses the request unless the player is chairman or elder.
void needOfficer(Visit& visit);
// What another member is; refuses the request when there is none of that id.
Post postOf(Visit& visit, std::int64_t uid);
void setPost(Visit& visit, std::int64_t uid, Post post);
void dismissMember(Visit& visit, std::int64_t uid);

// Robots who wait for an answer.
std::vector<Robot> appliersOf(Visit& visit);
// The robot joins, or is sent away; refuses the request when he does not wait.
Robot decideOn(Visit& visit, std::int64_t uid, bool accept);

// While the player is away, a member may worship him or hire a hero of his.
void callOnPlayer(Visit& visit);
// His heroes leave the camp, and letters bring what they have earned there.
void sendMercenariesHome(Visit& visit);
// The `reward`s that wait for him for having been worshipped.
void describeWorship(Visit& visit, Field rewards);

// What has happened since the player last looked. True when he has become chairman by it.
bool liveOn(Visit& visit);

// Fills a `guild_summary`, a list of `guild_member` and a `guild_info`.
Message describeGuild(const Account& account, std::int64_t id);
void describeMembers(Visit& visit, Field list);
void describeInfo(Visit& visit, Message info);

}  // namespace practice
