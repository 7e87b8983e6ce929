/*
 * Chat runs over three channels, world, guild and personal, and made-up players take part in it.
 * Lines go in through post and come out through hear, while linesFor gives the kept ones, from
 * which pauses and silences are measured. A request for fresh lines first lets robots speak and
 * then reads the channel, so it is the player's asking that drives them. Lines the player sends
 * are checked and paid for in say, or checked for readers in sayToSeveral, and both pass through
 * speak. A call for defenders is answered within the same request.
 */
#include <algorithm>
#include <set>

#include "core/message.h"
#include "player/account.h"
#include "player/blacklist.h"
#include "player/chat.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "practice/chat.h"
#include "practice/defenders.h"
#include "practice/guilds.h"
#include "practice/robots.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

// The limit holds for the text of a line and for the packed part of what is attached to it.
constexpr size_t longestLine = 2000;
// Seconds until a player is answered, and until somebody breaks the silence.
constexpr int answerTime = 4;
// It also stands for the age of a line from the future and for a channel where nobody has spoken,
// so that robots may begin there at once.
constexpr int longSilence = 45;
constexpr int callsAmongTalk = 25;  // percent of what a guild talks about

// Seconds since somebody said it. What was said while the clock was ahead is long past.
std::int64_t ageOf(const Visit& visit, const Chat::Line& line) {
  // If the clock was set back by 100 seconds, a line has the age -100 and would silence the robots
  // until the clock caught up. It is treated as 45 seconds old instead.
  const std::int64_t age = visit.now() - line.message["_speak_time"].integer();
  return age < 0 ? longSilence : age;
}

// A member of the guild asks the player to defend a mine with him, and attaches the way there.
bool callToMine(Visit& visit, const Robot& mate) {
  const auto mine = callForHelp(visit, mate);
  // Without a mine nothing is posted, and false lets letRobotsSpeak go on with small talk.
  if (!mine) return false;
  Message line = lineOf("<text|dark_white|" + talk(visit, "TALK.CALL_") + "><>" +
                        qv::linkMarkup(qv::treasureLink, std::to_string((*mine)["_kind"].integer())));
  line["_content_type"] = qv::lineWithLink;
  Message attached = qv::downmsg("chat_accessory");
  attached["_type"] = qv::defendCall;
  // The link names the member and his mine. answerCall reads the same kind of link when the player
  // is the one who calls.
  attached["_binary"] = qv::formatDefendLink({mate.uid, (*mine)["_id"].integer()});
  post(visit, qv::guildChannel, {mate.uid, mate.summary()}, line, attached);
  return true;
}

// The player has called for defenders: that member, or whoever of the guild reads it first. He comes or he
// does not, and says so.
void answerCall(Visit& visit, const std::string& channel, std::int64_t target, const Request& accessory) {
  const auto link = qv::parseDefendLink(accessory.text("_binary", longestLine));
  // Only a link to the player's own treasure is answered. Other attachments end here without an
  // error, as speak hands over whatever came with the line.
  if (!link || link->uid != visit.account.userId()) return;
  std::vector<Robot> members = membersOf(visit);
  // A call in private leaves just the one addressed. If he is not in the guild the list becomes
  // empty and nobody answers.
  if (target != 0) std::erase_if(members, [&](const Robot& member) { return member.uid != target; });
  if (members.empty()) return;
  const Robot& mate = members[static_cast<size_t>(visit.roll(1, static_cast<int>(members.size()))) - 1];
  const auto comes = bringHelp(visit, link->treasure, mate);
  // There are three outcomes: no value means that nobody says anything, true that the mate comes,
  // false that he declines.
  if (!comes) return;
  Message line = lineOf(talk(visit, *comes ? "TALK.COMES_" : "TALK.STAYS_"));
  // An answer to a private call must be addressed to the player; on the other channels the target
  // stays unset.
  if (target != 0) line["_target_uid"] = visit.account.userId();
  post(visit, channel, {mate.uid, mate.summary()}, line);
}

// Robots answer the player, and talk when it has been quiet for long. Now and then a member of the guild
// would rather answer in private.
void letRobotsSpeak(Visit& visit, const std::string& channel) {
  const Chat::Lines& lines = linesFor(visit, channel);
  const auto last = lines.rbegin();
  const bool spoken = last != lines.rend();
  const bool asked = spoken && last->message["_speaker_uid"].integer() == visit.account.userId();
  const std::int64_t silence = spoken ? ageOf(visit, *last) : longSilence;
  // The newest line decides. If it is the player's, 3 seconds are too early and 4 are enough;
  // after anybody else's line it takes 45. Once a robot has answered in the channel, its own line
  // is the newest and the long wait applies.
  if (silence < (asked ? answerTime : longSilence)) return;

  Message line = lineOf(talk(visit, asked ? "TALK.ANSWER_" : "TALK.SMALL_"));
  if (channel == qv::personalChannel) {
    // In private only the one the player last wrote to may answer, so there is no small talk.
    // Somebody with an account is left to answer for himself.
    const std::int64_t partner = asked ? last->message["_target_uid"].integer() : 0;
    if (partner == 0 || visit.accounts.find(partner)) return;
    line["_target_uid"] = visit.account.userId();
    post(visit, channel, {partner, summaryOfAnybody(visit, partner)}, line);
    return;
  }
  const int lowest = qv::playerlimit::getAreaUnlockLevel("WorldChannel");
  const int level = visit.roll(lowest, qv::parameter::team_level_max);
  // This stranger speaks in the world channel. He comes from one of 90 seeds and is at least of
  // the level that opens the channel; in the guild channel a member takes his place below.
  Robot robot = makeRobot(static_cast<std::uint64_t>(visit.roll(1, 90)), level, 1);
  if (channel == qv::guildChannel) {
    const std::vector<Robot> members = membersOf(visit);
    if (members.empty()) return;
    robot = members[static_cast<size_t>(visit.roll(1, static_cast<int>(members.size()))) - 1];
    const bool justCalled = spoken && last->message["_content_type"].integer() == qv::lineWithLink;
    // A call is made neither in answer to the player nor right after another line with a link, so
    // calls do not follow each other. If the throw or the call fails, the member says the line
    // chosen above.
    if (!asked && !justCalled && visit.chance(callsAmongTalk) && callToMine(visit, robot)) return;
    if (asked && visit.chance(25)) {
      line["_target_uid"] = visit.account.userId();
      post(visit, qv::personalChannel, {robot.uid, robot.summary()}, line);
      return;
    }
  }
  post(visit, channel, {robot.uid, robot.summary()}, line);
}

std::string channelOf(const Visit& visit, const Request& request) {
  const std::string channel = request.text("_channel");
  // The name is compared with the three known channels before it is used to look up lines.
  visit.need(channel == qv::worldChannel || channel == qv::guildChannel || channel == qv::personalChannel,
             "no_such_channel");
  return channel;
}

void fresh(Visit& visit, const Request& request) {
  const std::string channel = channelOf(visit, request);
  // Outside a guild the robots keep silent on its channel, but the request is still answered. They
  // speak before hear, so that a new line is in this very reply.
  if (channel != qv::guildChannel || qv::getGuildId(visit.player) != 0) letRobotsSpeak(visit, channel);
  hear(visit, channel, visit.reply["_chat_reply"]["_fresh"].makeRecord());
}

// What a link of the player leads to.
Message accessoryOf(Visit& visit, const Request& told) {
  Message attached = qv::downmsg("chat_accessory");
  if (told.has("_type")) attached["_type"] = told.text("_type");
  if (told.has("_record_id")) attached["_record_id"] = told.id("_record_id");
  if (told.has("_binary")) attached["_binary"] = told.text("_binary", longestLine);
  const std::int64_t wanted = attached["_record_id"].integer();
  if (attached["_type"] == qv::arenaReplay) {
    for (const std::string& packed : visit.account.stored["_arena"]["_replays"].texts()) {
      Message replay = Message::parse("down", "battle_record", packed).value();
      // A replay that is not found is simply not attached, and the line still goes out. The branch
      // below refuses the request instead.
      if (replay["_checkid"].integer() == wanted) attached["_replay"] = replay;
    }
  } else if (attached["_type"] == qv::carriedReplay) {
    // The last fight in the crusade or the mines, which goes by its stage.
    Message replay = Message::parse("down", "battle_record", visit.account.stored["_shown"].text()).value();
    visit.need(visit.account.stored.has("_shown") && replay["_param1"].integer() == wanted,
               "excav_def_record_not_found");
    // He may have named himself only now, to show it.
    replay["_username"] = qv::getName(visit.player);
    attached["_replay"] = replay;
  }
  return attached;
}

void speak(Visit& visit, const Request& request, std::int64_t target, Message reply) {
  const std::string channel = channelOf(visit, request);
  visit.need(channel != qv::guildChannel || qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  // Zero stands for no addressee. Anybody else must be a robot or have an account.
  visit.need(target == 0 || isRobot(target) || visit.accounts.find(target));
  Message line = qv::downmsg("chat_message");
  line["_content"] = request.text("_content", longestLine);
  line["_content_type"] = std::max<std::int64_t>(request.id("_content_type"), qv::plainLine);
  if (target != 0) line["_target_uid"] = target;
  const bool isKept = post(visit, channel, {visit.account.userId(), summaryOf(visit.player)}, line,
                           accessoryOf(visit, request.part("_accessory")));
  // Nobody learns who has blocked him.
  if (!isKept) reply["_contents"].add(line);
  // The answer comes after the call has been posted, so the two stand in that order.
  if (request.has("_accessory")) answerCall(visit, channel, target, request.part("_accessory"));
}

bool justToldTheWorld(Visit& visit) {
  const Chat::Lines& lines = linesFor(visit, qv::worldChannel);
  // All kept lines are searched, since others may have spoken after the player.
  return std::any_of(lines.begin(), lines.end(), [&](const Chat::Line& line) {
    return line.message["_speaker_uid"].integer() == visit.account.userId() &&
           ageOf(visit, line) < qv::worldPause;
  });
}

void say(Visit& visit, const Request& request) {
  const std::string channel = channelOf(visit, request);
  if (channel == qv::worldChannel) {
    visit.need(qv::mayTellWorld(visit.player));
    // The pause is checked before a free line or diamonds are used, so a line refused for coming
    // too soon costs nothing.
    visit.need(!justToldTheWorld(visit), "chat_in_cd_now");
    // Free lines are used up first, and diamonds are asked for when none is left.
    if (qv::getChatFreeTime(visit.player) > 0) {
      qv::subChatFreeTime(visit.player);
    } else {
      visit.need(visit.player.rmb() >= qv::worldCost, "chat_not_enough_money");
      visit.payDiamonds(qv::worldCost);
    }
  }
  visit.need(channel != qv::personalChannel || request.id("_target_id") != 0);
  Message reply = visit.reply["_chat_reply"]["_say"].makeRecord();
  // A target sent along with a world or guild line is ignored.
  speak(visit, request, channel == qv::personalChannel ? request.id("_target_id") : 0, reply);
  reply["_result"] = "success";
  hear(visit, channel, reply);
}

// One writes to several of one's guild. Made-up people elsewhere would never read it.
void needReaders(Visit& visit, std::vector<std::int64_t> targets) {
  if (qv::getGuildId(visit.player) != 0) {
    // The list is a copy, so the guild's members can be struck from it. What remains may hold real
    // accounts but no robot: a single one from elsewhere refuses the whole request.
    for (const Robot& mate : membersOf(visit)) std::erase(targets, mate.uid);
  }
  visit.need(std::ranges::none_of(targets, isRobot));
}

void sayToSeveral(Visit& visit, const Request& request) {
  visit.need(request.text("_channel") == qv::personalChannel, "no_such_channel");
  needReaders(visit, request.ids("_target_ids"));
  constexpr size_t wholeGuild = 100;
  const std::vector<std::int64_t> named = request.ids("_target_ids", wholeGuild);
  Message reply = visit.reply["_chat_reply"]["_chat_borad_say"].makeRecord();
  // The set drops repeated names, so nobody gets the line twice, and it goes out in the order of
  // the uids. Each target gets a line of his own.
  for (std::int64_t target : std::set(named.begin(), named.end())) speak(visit, request, target, reply);
  reply["_result"] = "success";
  hear(visit, qv::personalChannel, reply);
}

void fetch(Visit& visit, const Request& request) {
  const std::string channel = channelOf(visit, request);
  for (const Chat::Line& line : linesFor(visit, channel)) {
    if (line.id() != request.id("_chat_id")) continue;
    Message reply = visit.reply["_chat_reply"]["_fetch"].makeRecord();
    reply.assign(line.message);
    reply["_accessory"] = line.accessory;
  }
  // The reply is filled in the loop alone, so its absence means that no line had this id.
  visit.need(visit.reply.has("_chat_reply"));
}

// Blocked players

void blocked(Visit& visit, const Request&) {
  Message reply = visit.reply["_chat_reply"]["_chat_blacklist"].makeRecord();
  for (std::int64_t uid : qv::getBlacklistData(visit.player)) {
    Message user = reply["_chat_blacklist_user"].add();
    user["_userid"] = uid;
    user["_user_summary"] = summaryOfAnybody(visit, uid);
  }
}

void block(Visit& visit, const Request& request) {
  constexpr size_t mostBlocked = 200;
  const std::int64_t uid = request.number("_uid", 1, 2 * firstRobot);  // nobody has a higher one
  visit.need(uid != visit.account.userId());
  // The size is checked before adding: with 199 names one more is taken, with 200 it is refused.
  visit.need(qv::getBlacklistData(visit.player).size() < mostBlocked, "blacklist_full");
  qv::addBlacklist(visit.player, uid);
  visit.reply["_chat_reply"]["_chat_add_bl"]["_ret"] = "success";
}

// Whether the uid was on the list is not checked here.
void unblock(Visit& visit, const Request& request) {
  qv::deleteBlacklist(visit.player, request.id("_uid"));
  visit.reply["_chat_reply"]["_chat_del_bl"]["_ret"] = "success";
}

}  // namespace

std::span<const RequestKind> chatRequests() {
  // The span that is returned points into this table, which therefore has to be static.
  static constexpr RequestKind requests[] = {
      {"chat._fresh", fresh, everywhere},
      {"chat._say", say, everywhere},
      {"chat._chat_broad_say", sayToSeveral, everywhere},
      {"chat._fetch", fetch, everywhere},
      {"chat._chat_fetch_bl", blocked, everywhere},
      {"chat._chat_add_bl", block, everywhere},
      {"chat._chat_del_bl", unblock, everywhere},
  };
  return requests;
}

}  // namespace practice
