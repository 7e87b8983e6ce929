/*
 * Simulates a guild around one player, from a record in his account that stores each robot as
 * little more than a place number and a post. Whenever a robot is needed he is built again from
 * the guild, his place and the player's level, so a lookup by user id rebuilds the members until
 * one matches. The record is reached through guildOf, which fills it on first use. Robots come and
 * go in turns, which liveOn makes up for when it is called before it looks at the player's own
 * rise.
 */
#include "practice/guilds.h"

#include <algorithm>

#include "core/languagetexts.h"
#include "core/time.h"
#include "player/account.h"
#include "practice/chat.h"
#include "practice/letters.h"

namespace practice {

namespace {

constexpr int vitalityADay = 12000;  // what the members bring together; the dearest raid takes 10000
constexpr int membersAtFirst = 11;

// How a guild lives, in seconds.
constexpr int turn = 600, turnsAtOnce = 6;
constexpr std::int64_t untilElder = qv::oneDay, untilChairman = 3 * qv::oneDay;
// These count robots without the player. At five or fewer nobody leaves by himself, and at thirty
// nobody comes unasked; one whom the player accepts is measured against maxGuildMember instead.
constexpr size_t mostAppliers = 3, fewMembers = 5, manyMembers = 30;
constexpr int percentWhoLeave = 10;

// The id of a guild is its position here plus one, and players keep that id, so a new entry
// belongs at the end.
constexpr ReadyGuild readyGuilds[] = {{"The Lantern Bearers", "no_verify", 32},
                                      {"Old Road Company", "no_verify", 32},
                                      {"Salt and Iron", "verify", 40},
                                      {"The Late Watch", "verify", 32},
                                      {"Seven Kettles", "closed", 60}};

// A robot is known by his place among all who ever came to the guild. The first ones have a hero to lend.
Robot memberAt(const qv::Player& player, std::int64_t guild, std::int64_t place) {
  // Twelve kinds repeat along the places. For a player of level 50, place 1 gives level 58, place
  // 11 gives 38 and place 12 starts over with 60, before the clamp. The level follows the
  // player's, so the robots rise with him.
  constexpr int kinds = 12, lenders = 3;
  const int kind = static_cast<int>(place % kinds);
  const int level = std::clamp(player.getLevel() + 10 - 2 * kind, qv::guilds::minLevel, qv::guilds::maxLevel);
  Robot robot =
      makeRobot(static_cast<std::uint64_t>(guild * 100 + place), level, kind >= 1 && kind <= lenders);
  const ReadyGuild* ready = readyGuild(guild);
  robot.guild = ready ? ready->name : qv::getGuildName(player);
  return robot;
}
Robot memberAt(Visit& visit, std::int64_t place) {
  return memberAt(visit.player, qv::getGuildId(visit.player), place);
}

// Message acts as a handle: though the guild comes by value, the new member lands in the player's
// record.
Message addMember(Message guild, std::int64_t place, Post post) {
  Message member = guild["_members"].add();
  member["_place"] = place;
  member["_job"] = qv::guilds::wordOf(post);
  return member;
}

// The record of the robot with that id.
Message recordOfMember(Visit& visit, std::int64_t uid) {
  for (const Message& member : guildOf(visit)["_members"].records()) {
    if (memberAt(visit, member["_place"].integer()).uid == uid) return member;
  }
  throw Refusal{"guild_member_not_found"};
}

// Somebody new. Where strangers have to ask, the player decides if he may; else the others do.
void arrive(Visit& visit) {
  Message guild = guildOf(visit);
  const std::string joinType = guild["_join_type"].text("no_verify");
  // Asking needs an officer to answer. While the player is a plain member, newcomers walk straight
  // in even under "verify", and the limit of the members counts, not that of the appliers.
  const bool asks = joinType == "verify" && qv::guilds::mayManage(ownPost(visit));
  const bool room = asks ? guild["_appliers"].size() < mostAppliers : guild["_members"].size() < manyMembers;
  if (joinType == "closed" || !room) return;
  const std::int64_t place = guild["_seen"].integer() + 1;
  // The place is used up before the level is looked at. Were it kept for a robot who is turned
  // away, the same one would come again at the next turn and block those behind him.
  guild["_seen"] = place;
  if (memberAt(visit, place).level < guild["_join_limit"].integer()) return;
  if (asks) return guild["_appliers"].add(qv::Value(place));
  addMember(guild, place, Post::member);
  sayToGuild(visit, memberAt(visit, place), "TALK.GREETING_");
}

void maybeDepart(Visit& visit) {
  const std::vector<Message> members = guildOf(visit)["_members"].records();
  if (members.size() <= fewMembers || !visit.chance(percentWhoLeave)) return;
  const Message leaver = members[static_cast<size_t>(visit.roll(1, static_cast<int>(members.size()))) - 1];
  // An officer who is drawn stays, and nobody goes in his stead. With eleven robots, three of them
  // officers, a turn loses one in about 7 of 100 cases.
  if (leaver["_job"] != "member") return;
  const Robot robot = memberAt(visit, leaver["_place"].integer());
  sayToGuild(visit, robot, "TALK.FAREWELL_");
  dismissMember(visit, robot.uid);
}

std::string chairmanOf(Visit& visit) {
  for (const Message& member : guildOf(visit)["_members"].records()) {
    if (member["_job"] == "chairman") return memberAt(visit, member["_place"].integer()).name;
  }
  return qv::getGuildName(visit.player);
}

}  // namespace

const ReadyGuild* readyGuild(std::int64_t id) {
  return id >= 1 && id <= static_cast<std::int64_t>(std::size(readyGuilds)) ? &readyGuilds[id - 1] : nullptr;
}

std::int64_t guildFoundedBy(const Account& account) {
  return 1000 + account.userId();
}

void enterGuild(Visit& visit, std::int64_t id, const std::string& name, Post post) {
  qv::setGuild(visit.player, id, name);
  visit.account.stored.clear("_guild");
  Message guild = visit.account.stored["_guild"].makeRecord();
  guild["_job"] = qv::guilds::wordOf(post);
  // Its presence marks the record as filled: guildOf and describeGuild both test for it.
  guild["_since"] = visit.now();
  guild["_lived"] = visit.now();
  const ReadyGuild* ready = readyGuild(id);
  guild["_join_type"] = ready ? ready->joinType : "verify";
  if (!ready) return;
  guild["_join_limit"] = ready->joinLimit;
  for (int place = 1; place <= membersAtFirst; ++place)
    addMember(guild, place, place == 1 ? Post::chairman : place <= 3 ? Post::elder : Post::member);
  // The next newcomer gets place 12. Places are not given out again when somebody leaves, so a
  // place stands for one robot for good.
  guild["_seen"] = membersAtFirst;
}

Message guildOf(Visit& visit) {
  Message guild = visit.account.stored["_guild"].makeRecord();
  const std::int64_t id = qv::getGuildId(visit.player);
  // A player can have a guild id without a filled record. He then starts as a plain member of a
  // ready guild, or as chairman of any other. With id 0 the record is returned as it is.
  if (id != 0 && !guild.has("_since")) {
    const std::string name = qv::getGuildName(visit.player);
    enterGuild(visit, id, name, readyGuild(id) ? Post::member : Post::chairman);
    return visit.account.stored["_guild"].makeRecord();
  }
  return guild;
}

std::vector<Robot> membersOf(Visit& visit) {
  std::vector<Robot> members;
  for (const Message& member : guildOf(visit)["_members"].records())
    members.push_back(memberAt(visit, member["_place"].integer()));
  return members;
}

int guildVitality(Visit& visit) {
  Message guild = guildOf(visit);
  if (visit.player.dayTurned(guild["_vitality_time"].integer())) {
    guild["_vitality_time"] = visit.now();
    guild["_vitality"] = vitalityADay;
    guild["_share"] = 0;
  }
  return guild["_vitality"].int32();
}

void creditGuild(Visit& visit, int spent) {
  if (spent <= 0 || qv::getGuildId(visit.player) == 0) return;
  Message guild = guildOf(visit);
  // guildVitality has to run before the share is read, since on a new day it sets the share to 0.
  // If 60 are the first spent on a day, the guild has 12060 and the share is 60; the other way
  // round the share would be wiped.
  guild["_vitality"] = guildVitality(visit) + spent;
  guild["_share"] = guild["_share"].integer() + spent;
}

// Posts

Post ownPost(Visit& visit) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  return qv::guilds::postOf(guildOf(visit)["_job"].text());
}

void needOfficer(Visit& visit) {
  visit.need(qv::guilds::mayManage(ownPost(visit)), "user_not_chairman");
}

Post postOf(Visit& visit, std::int64_t uid) {
  return qv::guilds::postOf(recordOfMember(visit, uid)["_job"].text());
}

void setPost(Visit& visit, std::int64_t uid, Post post) {
  Message guild = guildOf(visit);
  recordOfMember(visit, uid)["_job"] = qv::guilds::wordOf(post);
  if (post != Post::chairman) return;
  // There is one chairman: whoever makes another one steps back.
  guild["_job"] = qv::guilds::wordOf(Post::member);
  // His service starts over, too. With the old date he could be made elder again at the next
  // liveOn.
  guild["_since"] = visit.now();
}

void dismissMember(Visit& visit, std::int64_t uid) {
  const std::int64_t place = recordOfMember(visit, uid)["_place"].integer();
  guildOf(visit)["_members"].removeIf(
      [&](const Message& member) { return member["_place"].integer() == place; });
}

std::vector<Robot> appliersOf(Visit& visit) {
  std::vector<Robot> appliers;
  for (std::int64_t place : guildOf(visit)["_appliers"].integers()) {
    appliers.push_back(memberAt(visit, place));
    appliers.back().guild.clear();
  }
  return appliers;
}

Robot decideOn(Visit& visit, std::int64_t uid, bool accept) {
  Message guild = guildOf(visit);
  std::vector<std::int64_t> places = guild["_appliers"].integers();
  const auto place = std::find_if(places.begin(), places.end(),
                                  [&](std::int64_t one) { return memberAt(visit, one).uid == uid; });
  visit.need(place != places.end(), "user_has_cancel_join");
  // The player is not in the list, hence the one more. Sending somebody away needs no room, so it
  // works in a full guild as well.
  visit.need(!accept || guild["_members"].size() + 1 < qv::guilds::maxGuildMember, "guild_member_full");
  const Robot robot = memberAt(visit, *place);
  if (accept) {
    addMember(guild, *place, Post::member);
    sayToGuild(visit, robot, "TALK.GREETING_");
  }
  places.erase(place);
  guild["_appliers"] = places;
  return robot;
}

bool liveOn(Visit& visit) {
  Message guild = guildOf(visit);
  // 45 minutes make four turns, a whole day no more than six. What is left over lapses, because
  // the time is then set to now; below ten minutes it stays untouched, so that short visits add
  // up.
  const std::int64_t turns =
      std::min<std::int64_t>((visit.now() - guild["_lived"].integer()) / turn, turnsAtOnce);
  if (turns > 0) guild["_lived"] = visit.now();
  for (std::int64_t i = 0; i < turns; ++i) {
    maybeDepart(visit);
    arrive(visit);
    callOnPlayer(visit);
  }
  // Whoever stays gets on.
  const std::int64_t served = visit.now() - guild["_since"].integer();
  const Post post = ownPost(visit);
  // `post` keeps the value read above, so one call lifts him by one step at most. A member who was
  // away for ten days becomes elder, and his three days as elder begin now.
  if (post == Post::member && served >= untilElder) {
    guild["_job"] = qv::guilds::wordOf(Post::elder);
    guild["_since"] = visit.now();
    sendLetter(visit, Letter::madeElder, {words(chairmanOf(visit))});
  }
  if (post != Post::elder || served < untilChairman) return false;
  // The old chairman leaves the guild altogether, so that there is no second one beside the
  // player.
  guild["_members"].removeIf([](const Message& member) { return member["_job"] == "chairman"; });
  guild["_job"] = qv::guilds::wordOf(Post::chairman);
  return true;
}

// Records

Message describeGuild(const Account& account, std::int64_t id) {
  Message summary = qv::downmsg("guild_summary");
  const ReadyGuild* ready = readyGuild(id);
  const bool own = id == qv::getGuildId(account.player);
  const Message state = own ? account.stored["_guild"].record() : Message("practice", "guild");
  const bool known = state.has("_since");
  summary["_id"] = id;
  summary["_name"] = ready ? ready->name : qv::getGuildName(account.player);
  summary["_avatar"] = state["_avatar"].integer(ready ? id : 1);
  summary["_slogan"] =
      state["_slogan"].text(ready ? qv::textIn(account.stored["_language"].text(), "TALK.SLOGAN") : "");
  summary["_join_limit"] = state["_join_limit"].integer(ready ? ready->joinLimit : qv::guilds::minLevel);
  summary["_join_type"] = state["_join_type"].text(ready ? ready->joinType : "closed");
  // `own` adds 1 for the player, who is not among the stored members: a ready guild he has just
  // entered shows 12, one he is not in shows 11.
  summary["_member_cnt"] = (known ? static_cast<int>(state["_members"].size()) : membersAtFirst) + own;
  return summary;
}

void describeMembers(Visit& visit, Field list) {
  const auto add = [&](std::int64_t uid, const std::string& job, const Message& summary, std::int64_t away,
                       int active) {
    Message member = list.add();
    member["_uid"] = uid;
    member["_job"] = job;
    member["_summary"] = summary;
    member["_last_login"] = visit.now() - away;
    member["_active"] = active;
  };
  const Message guild = guildOf(visit);
  add(visit.account.userId(), guild["_job"].text(), summaryOf(visit.player), 0, 50);
  for (const Message& member : guild["_members"].records()) {
    const std::int64_t place = member["_place"].integer(), kind = place % 12;
    const Robot robot = memberAt(visit, place);
    // Both figures follow from the place alone and so hold still between two looks. Place 3 was
    // last seen 3 * 3 * 1200 = 10800 seconds ago, three hours, and its activity is 111 % 100 = 11.
    add(robot.uid, member["_job"].text(), robot.summary(), kind * kind * 1200,
        static_cast<int>(place * 37 % 100));
  }
}

void describeInfo(Visit& visit, Message info) {
  info["_summary"] = describeGuild(visit.account, qv::getGuildId(visit.player));
  describeMembers(visit, info["_members"]);
  for (const Robot& robot : appliersOf(visit)) {
    Message applier = info["_appliers"].add();
    applier["_uid"] = robot.uid;
    applier["_user_summary"] = robot.summary();
  }
  info["_vitality"] = guildVitality(visit);
  info["_self_vitality"] = guildOf(visit)["_share"].integer();
  info["_left_distribute_time"] =
      qv::guilds::mayManage(ownPost(visit)) ? handOutsADay - visit.usedToday(handingOut) : 0;
}

std::vector<Message> allGuilds(const Visit& visit) {
  // The ready guilds get 2300, 2100, 1900 and so on down to 1500, so a founded one lands between
  // the second and the third.
  constexpr int oldest = 2300, step = 200, newcomer = 1980;
  std::vector<Message> guilds;
  for (int id = 1; readyGuild(id); ++id) {
    Message guild = describeGuild(visit.account, id);
    guild["_liveness"] = oldest - step * (id - 1);
    guild["_president"] = memberAt(visit.player, id, 1).summary();
    guilds.push_back(guild);
  }
  for (const Account* account : visit.accounts.all()) {
    const std::int64_t id = qv::getGuildId(account->player);
    // A founded guild is described from its founder's account, and only while he is in it. Players
    // in ready guilds are passed over, as those are listed above.
    if (id != guildFoundedBy(*account)) continue;
    Message guild = describeGuild(*account, id);
    guild["_liveness"] = newcomer;
    guild["_president"] = summaryOf(account->player);
    // The founder may have handed his post to a robot. That robot is built from the founder's
    // level, not the visitor's, as the founder's own lists do it.
    for (const Message& member : account->stored["_guild"]["_members"].records()) {
      if (member["_job"] == "chairman")
        guild["_president"] = memberAt(account->player, id, member["_place"].integer()).summary();
    }
    guilds.push_back(guild);
  }
  return guilds;
}

}  // namespace practice
