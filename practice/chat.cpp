/*
 * Picks the lines that a player may read, hands him the new ones and puts lines of players and
 * robots into the channels. `_heard` in his account keeps, for each channel, the number up to
 * which he has heard: hear gives what lies above it and moves it, and beginChat counts waiting
 * private lines with it before clearing it. Lines enter through post, which completes them and may
 * refuse them; sayToGuild feeds it with what talk has chosen.
 */
#include "practice/chat.h"

#include <algorithm>

#include "core/languagetexts.h"
#include "core/localstring.h"
#include "player/account.h"
#include "player/blacklist.h"
#include "player/chat.h"
#include "practice/guilds.h"

namespace practice {

namespace {

constexpr size_t remembered = 2;  // lines of each channel that nobody repeats

// The last line of the channel that the player got.
Field lastHeard(Visit& visit, const std::string& channel) {
  for (const Message& heard : visit.account.stored["_heard"].records()) {
    // The copy is needed because `heard` is const; it still refers to the stored record, so hear
    // can move the number through the field.
    if (heard["_channel"] == channel) return Message(heard)["_line"];
  }
  Message heard = visit.account.stored["_heard"].add();
  heard["_channel"] = channel;
  return heard["_line"];
}

// Tells a player that private lines wait for him.
void announce(Visit& visit, const Account& listener) {
  Message news = qv::downmsg("down_msg");
  // The player who is being served gets the notice in the reply to his request, anybody else in a
  // message of its own.
  const bool isHimself = &listener == &visit.account;
  Message notice = (isHimself ? visit.reply : news)["_notify_msg"].makeRecord();
  notice["_personal_chat"] = 1;
  addNews(listener, notice);
  if (!isHimself) visit.tell(listener, news);
}

}  // namespace

const Chat::Lines& linesFor(const Visit& visit, const std::string& channel) {
  std::int64_t whose = 0;
  if (channel == qv::guildChannel) whose = qv::getGuildId(visit.player);
  // Every other channel keeps 0 and so is the same for all players.
  if (channel == qv::personalChannel) whose = visit.account.userId();
  return visit.chat.linesOf(channel, whose);
}

std::string talk(Visit& visit, const std::string& occasion) {
  std::vector<std::string> choice;
  for (int line = 1; qv::hasText(occasion + std::to_string(line)); ++line) {
    choice.push_back(qv::textIn(visit.account.stored["_language"].text(), occasion + std::to_string(line)));
  }
  // The newest line of each channel is struck out before the second newest of any, so the freshest
  // words go first when there are few to choose from. With distinct texts the check of the size
  // leaves at least one for the roll. Texts are compared as the player reads them, so the same
  // line in another language strikes nothing.
  for (size_t back = 1; back <= remembered; ++back) {
    for (const char* channel : {qv::guildChannel, qv::personalChannel, qv::worldChannel}) {
      const Chat::Lines& said = linesFor(visit, channel);
      if (back <= said.size() && choice.size() > 1)
        std::erase(choice, said[said.size() - back].message["_content"].text());
    }
  }
  return choice[static_cast<size_t>(visit.roll(1, static_cast<int>(choice.size()))) - 1];
}

void hear(Visit& visit, const std::string& channel, Message reply) {
  reply["_channel"] = channel;
  Field last = lastHeard(visit, channel);
  const std::int64_t before = last.integer();
  for (const Chat::Line& line : linesFor(visit, channel)) {
    if (line.id() > before) reply["_contents"].add(line.message);
  }
  // This number belongs to the whole chat, not to the channel, so numbers must grow across all
  // channels. It moves even when nothing was new.
  last = visit.chat.lastLine();
}

// Robots outside the player's guild are who they were when they last spoke. Of the others only the number is
// known, and the face that goes with it.
Message summaryOfAnybody(Visit& visit, std::int64_t uid) {
  if (const Account* account = visit.accounts.find(uid)) return summaryOf(account->player);
  if (qv::getGuildId(visit.player) != 0) {
    for (const Robot& member : membersOf(visit)) {
      if (member.uid == uid) return member.summary();
    }
  }
  for (const char* channel : {qv::guildChannel, qv::personalChannel, qv::worldChannel}) {
    const Chat::Lines& lines = linesFor(visit, channel);
    const auto last = std::find_if(lines.rbegin(), lines.rend(), [uid](const Chat::Line& line) {
      return line.message["_speaker_uid"].integer() == uid;
    });
    // The search runs backwards, so this is the card from the newest line, and only among lines
    // that the player can read.
    if (last != lines.rend()) return last->message["_speaker_summary"].record();
  }
  return makeRobot(static_cast<std::uint64_t>(uid % 1000000), 1, 1).summary();
}

bool post(Visit& visit, const std::string& channel, const Speaker& speaker, Message line, Message accessory) {
  line["_speaker_uid"] = speaker.uid;
  line["_speaker_summary"] = speaker.summary;
  line["_speak_time"] = visit.now();
  if (const std::int64_t target = line["_target_uid"].integer()) {
    line["_target_summary"] = summaryOfAnybody(visit, target);
    const Account* listener = visit.accounts.find(target);
    // Comes before the notice and the line, so a refused line leaves no trace. Only accounts can
    // block; a robot has none and refuses nobody.
    if (listener && qv::isInBlacklist(listener->player, speaker.uid)) return false;
    if (listener && target != speaker.uid) announce(visit, *listener);
  }
  // The guild is that of the player being served, even when a robot speaks, which is how
  // sayToGuild reaches the right one.
  visit.say(channel, {line, std::move(accessory), qv::getGuildId(visit.player)});
  return true;
}

Message lineOf(const std::string& words) {
  Message line = qv::downmsg("chat_message");
  line["_content_type"] = qv::plainLine;
  line["_content"] = words;
  return line;
}

void beginChat(Visit& visit) {
  // Must be read before `_heard` is cleared below, or every old line would count as waiting.
  const std::int64_t heard = lastHeard(visit, qv::personalChannel).integer();
  const Chat::Lines& lines = linesFor(visit, qv::personalChannel);
  const auto waits = std::count_if(lines.begin(), lines.end(), [&](const Chat::Line& line) {
    // Blocked speakers are checked again, since he may have blocked them after post took the line.
    return line.id() > heard && line.message["_target_uid"].integer() == visit.account.userId() &&
           !qv::isInBlacklist(visit.player, line.message["_speaker_uid"].integer());
  });
  visit.account.stored.clear("_heard");
  if (waits == 0) return;
  Message news = qv::downmsg("down_msg");
  Message notice = news["_notify_msg"].makeRecord();
  notice["_personal_chat"] = static_cast<int>(waits);
  addNews(visit.account, notice);
  visit.tell(visit.account, news);
}

void sayToGuild(Visit& visit, const Robot& speaker, const std::string& occasion) {
  post(visit, qv::guildChannel, {speaker.uid, speaker.summary()}, lineOf(talk(visit, occasion)));
}

}  // namespace practice
