#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "player/player.h"
#include "tables/parameter.h"

// The player's own guild, as far as the server has told of it, and who may do what there. Client and server
// share the rules.
namespace qv::guilds {

constexpr int maxGuildMember = 50;
// The team level that a guild may ask of newcomers.
constexpr int minLevel = 32, maxLevel = parameter::team_level_max;
constexpr int longestName = 10, longestSlogan = 30;  // in characters

// The order is that of the member list.
enum class Post { member = 1, elder, chairman };
// How strangers get in. Requests carry the number, records the word; 0 is a word that nobody knows.
enum class JoinType { unknown, noVerify, verify, closed };

Post postOf(std::string_view word);
std::string_view wordOf(Post post);
JoinType joinTypeOf(std::string_view word);
std::string_view wordOf(JoinType type);

struct Member {
  std::int64_t uid = 0;
  Post post = Post::member;
  std::string name;
  int avatar = 1;
  int level = 1;
  bool vip = false;
  std::int64_t lastLogin = 0;
  int active = 0;
  int raidFights = 0;
};
// From a `guild_member` or a `guild_applier`; from the `user_summary` of anybody.
Member readMember(const Message& record);
Member readSummary(const Message& summary);
// The slogan of a `guild_summary`, whatever its chairman has written.
std::string sloganOf(const Message& summary);

struct Settings {
  int icon = 1;
  JoinType joinType = JoinType::noVerify;
  int limit = minLevel;
};

struct Guild {
  std::int64_t id = 0;
  std::string name, slogan;
  Settings settings;
  std::vector<Member> members;  // the highest post first, and within it the highest level
  std::vector<Member> appliers;
  int vitality = 0;      // what a raid costs
  int selfVitality = 0;  // the player's share of it
  int leftDistributeTime = 0;

  Member* member(std::int64_t uid);
};

// The guild that the player belongs to; an empty one without a guild.
Guild& own(Player& player);
Post ownPost(Player& player);

// The player belongs to the guild of this `guild_info`.
void enter(Player& player, const Message& info);
// He belongs to none. His heroes come home from its camp.
void leave(Player& player);

// What the server has agreed to: an application is decided, with the `guild_member` who joins if he does; a
// member gets a post, in the place of the player when it is that of the chairman; a member goes.
void decide(Player& player, std::int64_t uid, const Message& newMember);
void appoint(Player& player, std::int64_t uid, Post post);
void dismiss(Player& player, std::int64_t uid);

// What a post allows.
bool mayManage(Post own);             // applications, announcement and settings
bool mayAppoint(Post own);            // elders, or the next chairman
bool mayKick(Post own, Post theirs);  // an elder has to be dismissed from his post first

}  // namespace qv::guilds
