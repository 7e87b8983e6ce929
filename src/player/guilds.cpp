/*
 * Keeps the player's copy of his guild in step with what the server sends, and answers who may do
 * what. enter builds the whole copy from one message; decide, appoint and dismiss then change it
 * in place, and leave empties it. They share the one Guild that own returns for the player. Words
 * for posts and join types become enum values on the way in, so the permission checks compare
 * values and not text.
 */
#include "player/guilds.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "core/stringutil.h"
#include "player/account.h"
#include "player/herostates.h"

namespace qv::guilds {

namespace {

// The order of both lists has to match the enums in the header, where the first word has the value
// 1: "elder" is the second word and Post::elder is 2.
constexpr std::array<std::string_view, 3> posts = {"member", "elder", "chairman"};
constexpr std::array<std::string_view, 3> joinTypes = {"no_verify", "verify", "closed"};

// The place of a word from 1; 0 for another word.
int placeOf(std::string_view word, const std::array<std::string_view, 3>& words) {
  const auto found = std::find(words.begin(), words.end(), word);
  return found == words.end() ? 0 : static_cast<int>(found - words.begin()) + 1;
}

}  // namespace

Post postOf(std::string_view word) {
  // An unknown word becomes member, the post with the fewest rights.
  return static_cast<Post>(std::max(placeOf(word, posts), 1));
}
std::string_view wordOf(Post post) {
  return posts[static_cast<size_t>(post) - 1];
}
JoinType joinTypeOf(std::string_view word) {
  return static_cast<JoinType>(placeOf(word, joinTypes));
}
std::string_view wordOf(JoinType type) {
  return type == JoinType::unknown ? "" : joinTypes[static_cast<size_t>(type) - 1];
}

std::string sloganOf(const Message& summary) {
  constexpr int longest = 60;  // twice as long as the game allows
  return stringutil::oneLine(summary["_slogan"].text(), longest);
}

Member readSummary(const Message& summary) {
  Member member;
  member.name = nameOfPlayer(summary["_name"].text());
  member.avatar = summary["_avatar"].int32(1);
  member.level = summary["_level"].int32(1);
  member.vip = summary["_vip"].integer() > 0;
  return member;
}

Member readMember(const Message& record) {
  const bool applies = record.knows("_user_summary");
  Member member = readSummary(record[applies ? FieldName("_user_summary") : "_summary"].record());
  member.uid = record["_uid"].integer();
  // An applicant has no post or activity in the guild yet, so the defaults of Member stand.
  if (applies) return member;
  member.post = postOf(record["_job"].text());
  member.lastLogin = record["_last_login"].integer();
  member.active = record["_active"].int32();
  member.raidFights = record["_join_instance_time"].int32();
  return member;
}

Member* Guild::member(std::int64_t uid) {
  // The pointer leads into the vector, so adding or removing members can invalidate it.
  const auto found =
      std::find_if(members.begin(), members.end(), [&](const Member& one) { return one.uid == uid; });
  return found == members.end() ? nullptr : &*found;
}

Guild& own(Player& player) {
  return player.remembered<Guild>();
}

Post ownPost(Player& player) {
  const Member* self = own(player).member(player.record()["_userid"].integer());
  return self ? self->post : Post::member;
}

void enter(Player& player, const Message& info) {
  const Message summary = info["_summary"].record();
  Guild guild;
  guild.id = summary["_id"].integer();
  guild.name = stringutil::foreignName(summary["_name"].text());
  guild.slogan = sloganOf(summary);
  guild.settings = {summary["_avatar"].int32(1), joinTypeOf(summary["_join_type"].text()),
                    std::max(summary["_join_limit"].int32(), minLevel)};
  for (const Message& member : info["_members"].records()) guild.members.push_back(readMember(member));
  // Posts compare by their numbers, so an elder of level 40 comes before a member of level 90.
  // Equals keep the order of the message.
  std::stable_sort(guild.members.begin(), guild.members.end(), [](const Member& one, const Member& other) {
    return std::tie(one.post, one.level) > std::tie(other.post, other.level);
  });
  for (const Message& applier : info["_appliers"].records()) guild.appliers.push_back(readMember(applier));
  guild.vitality = info["_vitality"].int32();
  guild.selfVitality = info["_self_vitality"].int32();
  guild.leftDistributeTime = info["_left_distribute_time"].int32();
  // Has to come before the move below, which takes the name out of `guild`.
  setGuild(player, guild.id, guild.name);
  own(player) = std::move(guild);
}

void leave(Player& player) {
  own(player) = {};
  leaveGuild(player);
  cancelAllMercenary(player);
}

void decide(Player& player, std::int64_t uid, const Message& newMember) {
  Guild& guild = own(player);
  // The application goes whether it was accepted or refused.
  std::erase_if(guild.appliers, [&](const Member& applier) { return applier.uid == uid; });
  // Without a uid in the record nobody joins. The second test keeps somebody who is already listed
  // from appearing twice.
  if (!newMember.has("_uid") || guild.member(uid)) return;
  guild.members.push_back(readMember(newMember));
  if (!newMember.has("_last_login")) guild.members.back().lastLogin = player.now();
}

void appoint(Player& player, std::int64_t uid, Post post) {
  Guild& guild = own(player);
  // Handing over the chair makes the player an ordinary member, so the list does not keep him as a
  // second chairman.
  if (post == Post::chairman) {
    if (Member* self = guild.member(player.record()["_userid"].integer())) self->post = Post::member;
  }
  if (Member* member = guild.member(uid)) member->post = post;
}

void dismiss(Player& player, std::int64_t uid) {
  std::erase_if(own(player).members, [&](const Member& member) { return member.uid == uid; });
}

bool mayManage(Post own) {
  return own != Post::member;
}
bool mayAppoint(Post own) {
  return own == Post::chairman;
}
bool mayKick(Post own, Post theirs) {
  return mayManage(own) && theirs == Post::member;
}

}  // namespace qv::guilds
