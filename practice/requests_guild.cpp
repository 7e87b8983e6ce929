/*
 * Takes a player through life in a guild: seeing the list, founding, applying, joining, leading
 * and leaving. Whether he has a guild is read from getGuildId, where 0 means none, while _applied
 * and _left in the stored account carry applications and waiting times from one request to the
 * next. No timer answers an application; that happens when the player opens the guild after the
 * wait. Founding, joining and accepted applications all go through enterGuild, and both ways out
 * go through endMembership.
 */
#include <algorithm>
#include <optional>

#include "core/dirtyword.h"
#include "core/message.h"
#include "core/stringutil.h"
#include "core/time.h"
#include "player/account.h"
#include "player/playerlimit.h"
#include "practice/guilds.h"
#include "practice/letters.h"
#include "practice/names.h"

// Joining, leading and leaving a guild. Worship and the mercenary camp have a file of their own, and so have
// the raids.
namespace practice {

namespace {

// In diamonds. The list of guilds tells the client this price, and founding checks and charges the
// same one.
constexpr int guildPrice = 500;
// Seconds until a guild answers an application, and until somebody who left may join one again.
constexpr std::int64_t untilAnswer = 60, untilNextGuild = 3600, untilSameGuild = 2 * qv::oneDay;

// --- joining ---

// The guild to which the player has applied takes him in.
void answerApplication(Visit& visit) {
  const Message applied = visit.account.stored["_applied"].record();
  const std::int64_t id = applied["_guild"].integer();
  // An id of 0 means that nothing was applied for. Before the minute is over the application stays
  // and the next opening looks again.
  if (id == 0 || visit.now() - applied["_time"].integer() < untilAnswer) return;
  visit.account.stored.clear("_applied");
  // readyGuild must find the guild here. Join makes sure of it, since it stores applications for
  // ready guilds alone.
  enterGuild(visit, id, readyGuild(id)->name, Post::member);
  sendLetter(visit, Letter::joinedGuild, {words(readyGuild(id)->name)});
}

void openGuild(Visit& visit, const Request&) {
  visit.needArea("Guild");
  if (qv::getGuildId(visit.player) == 0) answerApplication(visit);
  // Asked a second time because the answer above may just have made the player a member. He then
  // sees his guild in the same reply.
  if (qv::getGuildId(visit.player) == 0) {
    Message reply = visit.reply["_guild_reply"]["_list"].makeRecord();
    // Ready guilds are numbered from 1 without gaps, as the first missing number ends the list.
    for (int id = 1; readyGuild(id); ++id) reply["_guilds"].add(describeGuild(visit.account, id));
    reply["_create_cost"] = guildPrice;
    return;
  }
  Message reply = visit.reply["_guild_reply"]["_query"].makeRecord();
  // Comes before the description, so that what liveOn changes in the guild already shows in this
  // reply.
  if (liveOn(visit)) reply["_to_chairman"] = true;
  describeInfo(visit, reply["_info"].makeRecord());
  reply["_worship"]["_use_times"] = visit.usedToday("worship");
  describeWorship(visit, reply["_worship"]["_rewards"]);
}

void create(Visit& visit, const Request& request) {
  const std::string name = request.text("_name");
  const std::int64_t icon = request.has("_avatar") ? request.id("_avatar") : 1;
  visit.needArea("Guild");
  visit.need(qv::getGuildId(visit.player) == 0, "user_in_guild");
  // Names are compared by their looks, so two that differ in spelling but give the same looks
  // count as duplicates. A name without any looks is refused.
  const std::string looks = looksOf(name);
  visit.need(!looks.empty() && qv::stringutil::len(name) <= qv::guilds::longestName);
  visit.need(!qv::dirtyword_check(name) && qv::getDataTable("GuildAvatar")->row(icon));
  const std::vector<Message> others = allGuilds(visit);
  visit.need(std::none_of(others.begin(), others.end(),
                          [&](const Message& one) { return looksOf(one["_name"].text()) == looks; }),
             "guild_name_duplicate");
  visit.need(visit.player.rmb() >= guildPrice, "create_guild_not_enough_money");
  // Paid after the last check, so a refused founding costs nothing.
  visit.payDiamonds(guildPrice);
  // A waiting application would otherwise outlast the new guild and take the player into the other
  // one after he left.
  visit.account.stored.clear("_applied");
  enterGuild(visit, guildFoundedBy(visit.account), name, Post::chairman);
  guildOf(visit)["_avatar"] = icon;
  guildOf(visit)["_lived"] = 0;  // word has gone round already
  liveOn(visit);
  Message reply = visit.reply["_guild_reply"]["_create"].makeRecord();
  reply["_result"] = "success";
  describeInfo(visit, reply["_guild_info"].makeRecord());
}

// A guild that another player has founded is there for everybody to see, but takes nobody in.
std::optional<Message> findGuild(Visit& visit, std::int64_t id) {
  for (Message& guild : allGuilds(visit)) {
    if (guild["_id"].integer() != id) continue;
    // Shown as closed because join refuses such a guild as well.
    if (!readyGuild(id)) guild["_join_type"] = qv::guilds::wordOf(qv::guilds::JoinType::closed);
    return guild;
  }
  return std::nullopt;
}

void searchGuild(Visit& visit, const Request& request) {
  Message reply = visit.reply["_guild_reply"]["_search"].makeRecord();
  // An unknown number is no refusal here; the reply just holds no guild.
  if (const auto guild = findGuild(visit, request.id("_guild_id"))) reply["_guilds"] = *guild;
}

// The seconds that the player has to wait before he can join the guild, and why.
std::pair<std::int64_t, const char*> waitBefore(Visit& visit, std::int64_t id) {
  const Message left = visit.account.stored["_left"].record();
  // Somebody who has never left has no time on record, so far more than both waits has passed.
  const std::int64_t passed = visit.now() - left["_time"].integer();
  // The general wait comes first. Having left 1000 seconds ago, the player waits another 2600 for
  // whatever guild; after two hours the same guild still keeps him waiting for two days less those
  // two hours, and others take him at once.
  if (passed < untilNextGuild) return {untilNextGuild - passed, "join_guild_cd"};
  if (left["_guild"].integer() == id && passed < untilSameGuild)
    return {untilSameGuild - passed, "join_same_guild_cd"};
  return {0, ""};
}

void join(Visit& visit, const Request& request) {
  const std::int64_t id = request.id("_guild_id");
  const ReadyGuild* guild = readyGuild(id);
  visit.needArea("Guild");
  visit.need(qv::getGuildId(visit.player) == 0, "user_in_guild");
  // Tells a guild that does not exist from one that exists but takes nobody in. The next check
  // also has to come before the guild's limits are read, as the pointer may be null.
  visit.need(findGuild(visit, id).has_value(), "no_such_guild");
  visit.need(guild, "guild_ban_join");
  visit.need(visit.player.getLevel() >= guild->joinLimit, "guild_level_limit");
  const std::string_view joinType = guild->joinType;
  visit.need(joinType != "closed", "guild_ban_join");
  Message reply = visit.reply["_guild_reply"]["_join"].makeRecord();
  // A wait is an ordinary answer and not a refusal, so that the client learns the seconds and the
  // reason.
  if (const auto [seconds, reason] = waitBefore(visit, id); seconds > 0) {
    reply["_result"] = "join_fail";
    reply["_cd_time"] = seconds;
    reply["_fail_reason"] = reason;
    return;
  }
  if (joinType == "verify") {
    Message applied = visit.account.stored["_applied"].makeRecord();
    // There is one application at a time. A second one to the same guild is refused, which keeps
    // its clock from starting again, while one to another guild replaces the first.
    visit.need(applied["_guild"].integer() != id, "user_has_apply_same_guild");
    applied["_guild"] = id;
    applied["_time"] = visit.now();
    reply["_result"] = "join_wait";
    return;
  }
  visit.account.stored.clear("_applied");
  enterGuild(visit, id, guild->name, Post::member);
  reply["_result"] = "join_enter";
  describeInfo(visit, reply["_guild_info"].makeRecord());
}

// --- leaving ---

void endMembership(Visit& visit, FieldName part) {
  const Message guild = guildOf(visit);
  // Rewards of worship have to be collected first, because the guild's record is cleared below.
  visit.need(!guild.has("_worship_gold") && !guild.has("_worship_diamonds"), "worship_reward_left");
  // Done while the player is still a member.
  sendMercenariesHome(visit);
  qv::leaveGuild(visit.player);
  visit.account.stored.clear("_guild");
  visit.reply["_guild_reply"][part]["_result"] = "success";
}

void leave(Visit& visit, const Request&) {
  visit.need(ownPost(visit) != Post::chairman, "chairman_can_not_leave_guild");
  Message left = visit.account.stored["_left"].makeRecord();
  // Read before endMembership, after which the player no longer has a guild to name. waitBefore
  // works from these two fields.
  left["_guild"] = qv::getGuildId(visit.player);
  left["_time"] = visit.now();
  endMembership(visit, "_leave");
}

void dismiss(Visit& visit, const Request&) {
  visit.need(ownPost(visit) == Post::chairman, "user_not_chairman");
  visit.need(membersOf(visit).empty(), "guild_has_other_member");
  // Unlike leaving, this writes nothing to _left, so giving up a guild of one's own starts no
  // waiting time.
  endMembership(visit, "_dismiss");
}

// --- leading ---

void settings(Visit& visit, const Request& request) {
  needOfficer(visit);
  Message state = guildOf(visit);
  // Settings that are not sent stay as they are.
  if (request.has("_slogan")) {
    // The first limit counts bytes, four for each character as UTF-8 may need, and keeps out
    // oversized text. The next line counts the characters themselves.
    const std::string slogan = request.text("_slogan", 4 * qv::guilds::longestSlogan);  // bytes
    visit.need(qv::stringutil::len(slogan) <= qv::guilds::longestSlogan && !qv::dirtyword_check(slogan));
    state["_slogan"] = slogan;
  }
  if (request.has("_avatar")) {
    visit.need(qv::getDataTable("GuildAvatar")->row(request.id("_avatar")));
    state["_avatar"] = request.id("_avatar");
  }
  if (request.has("_join_limit"))
    state["_join_limit"] = request.number("_join_limit", qv::guilds::minLevel, qv::guilds::maxLevel);
  // The range keeps the cast within the three join types.
  if (request.has("_join_type"))
    state["_join_type"] =
        qv::guilds::wordOf(static_cast<qv::guilds::JoinType>(request.number("_join_type", 1, 3)));
  visit.reply["_guild_reply"]["_set"]["_result"] = "success";
}

void decideApplication(Visit& visit, const Request& request) {
  needOfficer(visit);
  const std::string decision = request.text("_type");
  visit.need(decision == "accept" || decision == "reject");
  const Robot robot = decideOn(visit, request.id("_uid"), decision == "accept");
  Message reply = visit.reply["_guild_reply"]["_join_confirm"].makeRecord();
  reply["_result"] = "success";
  // Somebody who was turned away is not described to the client.
  if (decision == "reject") return;
  reply["_new_man"]["_uid"] = robot.uid;
  reply["_new_man"]["_summary"] = robot.summary();
}

void members(Visit& visit, const Request&) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  describeMembers(visit, visit.reply["_guild_reply"]["_guild_members"].makeRecord()["_guild_member"]);
}

void kick(Visit& visit, const Request& request) {
  const std::int64_t uid = request.id("_uid");
  visit.need(uid != visit.account.userId(), "cannot_kick_your_self");
  // Both posts count: that of the player and that of the member who is to go.
  visit.need(qv::guilds::mayKick(ownPost(visit), postOf(visit, uid)), "user_not_chairman");
  dismissMember(visit, uid);
  visit.reply["_guild_reply"]["_kick"]["_result"] = "success";
}

void appoint(Visit& visit, const Request& request) {
  const std::int64_t uid = request.id("_uid");
  const std::string job = request.text("_job");
  visit.need(qv::guilds::mayAppoint(ownPost(visit)), "user_not_chairman");
  // Checked before postOf, so that it meets no other word.
  visit.need(job == "chairman" || job == "elder" || job == "member");
  // Nobody changes his own post this way, not even the chairman.
  visit.need(uid != visit.account.userId());
  setPost(visit, uid, qv::guilds::postOf(job));
  visit.reply["_guild_reply"]["_set_job"]["_result"] = "success";
}

}  // namespace

std::span<const RequestKind> guildRequests() {
  static constexpr RequestKind requests[] = {
      {"guild._open_pannel", openGuild, "Guild"},
      {"guild._create", create, "Guild"},
      {"guild._search", searchGuild, "Guild"},
      {"guild._join", join, "Guild"},
      {"guild._set", settings, everywhere},
      {"guild._leave", leave, everywhere},
      {"guild._dismiss", dismiss, everywhere},
      {"guild._guild_query_member", members, everywhere},
      {"guild._join_confirm", decideApplication, everywhere},
      {"guild._kick", kick, everywhere},
      {"guild._set_job", appoint, everywhere},
  };
  return requests;
}

}  // namespace practice
