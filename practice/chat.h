#pragma once

#include <cstdint>
#include <string>

#include "core/message.h"
#include "practice/robots.h"
#include "practice/visit.h"

// What is said in the channels, by players and by robots.
namespace practice {

// What the player can read of a channel.
const Chat::Lines& linesFor(const Visit& visit, const std::string& channel);
// Gives him what was said since he last heard of the channel, by himself too.
void hear(Visit& visit, const std::string& channel, Message reply);
// Whoever signs in hears the last lines of the chat again, and learns that somebody has written to him alone.
void beginChat(Visit& visit);

// One of the lines that people have for an occasion of `talk.txt`, in the language that the player reads.
// Nobody repeats what the player has just read, in whichever channel, while there is something else to say.
std::string talk(Visit& visit, const std::string& occasion);
// These words as a line.
Message lineOf(const std::string& words);

struct Speaker {
  std::int64_t uid = 0;
  Message summary;
};
// The card of a player or robot, as far as anybody knows him.
Message summaryOfAnybody(Visit& visit, std::int64_t uid);
// Puts a line into its channel. False for one to somebody who has blocked the speaker: nobody keeps it.
bool post(Visit& visit, const std::string& channel, const Speaker& speaker, Message line,
          Message accessory = qv::downmsg("chat_accessory"));
// A robot says something in the channel of the player's guild, for one of those occasions.
void sayToGuild(Visit& visit, const Robot& speaker, const std::string& occasion);

}  // namespace practice
