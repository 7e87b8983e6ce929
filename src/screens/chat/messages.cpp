/*
 * Polls the server for chat messages, holds them in one queue per channel and sends what the
 * player says. The poll timer and a change of channel merely set wanted; ask looks at it every
 * 0.01 s and turns it into a request once no other is open. Answers to polls and to sent messages
 * both pass through addMessage into the queues, from which take removes them one at a time. start
 * and stop bracket the polling, and an interval of 0 marks the stopped state.
 */
#include "screens/chat/messages.h"

#include <algorithm>

#include "core/time.h"
#include "net/request.h"
#include "player/blacklist.h"
#include "player/dailycounts.h"
#include "view/app.h"

namespace qv::ui::chat {

namespace {

constexpr double firstLook = 0.5;
constexpr double shortestInterval = 3, longestInterval = 15;
// The clock of the server may be a second behind.
constexpr int pauseBetweenMessages = worldPause + 1;
// The name lets setInterval close the running timer before it opens one with another pace.
constexpr const char* pollTimer = "refreshChat";
// Of a channel that nobody looks at; a list shows no more than 30.
constexpr size_t mostWaiting = 500;

// Free messages are used up before the world cost is taken. send calls this only after a success,
// so a refused message costs nothing.
void payForWorldMessage() {
  if (getChatFreeTime(player) == 0) {
    player.subrmb(worldCost);
  } else {
    subChatFreeTime(player);
  }
}

}  // namespace

void Messages::start() {
  // Keeps a second start from running two sets of timers. It also resets the interval to 0,
  // without which setInterval(3) below could find the pace unchanged and open no poll timer.
  stop();
  ListenTimer(
      Timer::Once(firstLook), [this] { reqChatMessage(); }, scope);
  ListenTimer(
      Timer::Always(0.01), [this] { ask(); }, scope);
  setInterval(shortestInterval);
}

void Messages::stop() {
  CloseScope(scope);
  interval = 0;
  wanted = false;
}

void Messages::setInterval(double seconds) {
  if (interval == seconds) return;
  interval = seconds;
  CloseTimer(pollTimer);
  ListenTimer(
      Timer::Always(seconds, pollTimer), [this] { reqChatMessage(); }, scope);
}

void Messages::selectChannel(const std::string& name) {
  channel = name;
  reqChatMessage();
}

// A question in between would make the wait for another answer begin anew, and take its place when the player
// tries again.
void Messages::ask() {
  if (!wanted || openRequests() > 0) return;
  // Spent before the scene is checked, so a wish made away from the hub is dropped, not saved up;
  // the next poll makes a new one.
  wanted = false;
  const auto scene = getCurrentScene();
  if (!scene || scene->identity != "main") return;
  Message message = upmsg("chat");
  message["_fresh"]["_channel"] = channel;
  qv::send(std::move(message), "chat", lifetime, [this](const Reply& reply) { onFresh(reply.record); });
}

void Messages::onFresh(const Message& reply) {
  // An answer may come after stop and must not open the poll timer again. In a silence the
  // interval grows 3, 6, 9, 12, 15 and stays there; an answer with content brings it back to 3.
  if (interval > 0) {
    const bool silence = reply["_contents"].size() == 0;
    setInterval(silence ? std::min(interval + shortestInterval, longestInterval) : shortestInterval);
  }
  addMessage(reply);
}

void Messages::addMessage(const Message& reply) {
  // The channel comes from the answer, as the player may have selected another one since the
  // question was sent.
  std::deque<Message>& queue = queues[reply["_channel"].text()];
  for (const Message& message : reply["_contents"].records()) {
    if (!isInBlacklist(player, message["_speaker_uid"].integer())) queue.push_back(message);
    if (queue.size() > mostWaiting) queue.pop_front();
  }
}

std::optional<Message> Messages::take() {
  std::deque<Message>& queue = queues[channel];
  if (queue.empty()) return std::nullopt;
  Message message = queue.front();
  queue.pop_front();
  return message;
}

void Messages::say(const std::string& content, std::int64_t target) {
  Message message = upmsg("chat");
  Field say = message["_say"];
  say["_content_type"] = plainLine;
  say["_channel"] = channel;
  say["_content"] = content;
  if (channel == personalChannel) say["_target_id"] = target;
  send(std::move(message));
}

void Messages::sendPvpLink(const std::string& markup, const SharedBattle& battle,
                           const std::string& toChannel, std::function<void()> said) {
  Message message = upmsg("chat");
  Field say = message["_say"];
  say["_content_type"] = lineWithLink;
  say["_channel"] = toChannel;
  say["_content"] = markup;
  say["_accessory"]["_type"] = battle.kind == SharedBattle::Kind::arena ? arenaReplay : carriedReplay;
  say["_accessory"]["_record_id"] = battle.id;
  send(std::move(message), [said = std::move(said)](bool isSuccess) {
    if (isSuccess && said) said();
  });
}

// Without targets this is an ordinary line in the guild channel; with them it goes out once as a
// broad message that carries all the ids in the private channel.
void Messages::sendExcavateDefendLink(const DefendInvitation& invitation) {
  Message message = upmsg("chat");
  const bool toAll = invitation.targets.empty();
  Field say = message[toAll ? FieldName("_say") : "_chat_broad_say"];
  if (!toAll) say["_target_ids"] = invitation.targets;
  say["_content_type"] = lineWithLink;
  say["_channel"] = toAll ? guildChannel : personalChannel;
  say["_content"] = invitation.content;
  say["_accessory"]["_type"] = defendCall;
  say["_accessory"]["_binary"] = formatDefendLink({getUserid(), invitation.excavateId});
  send(std::move(message), invitation.callback);
}

// The handler reports answered requests to ended, and the last hook only those without an answer,
// so a failure to reach the server counts as false. On success the reply is queued like a polled
// one.
void Messages::send(Message message, std::function<void(bool)> ended) {
  const bool toWorld = message["_say"]["_channel"].text() == worldChannel;
  Request request{.owner = lifetime, .pays = toWorld};
  request.apply = [toWorld](const Reply& reply) {
    if (toWorld && reply.result() == "success") payForWorldMessage();
  };
  request.handler = [this, toWorld, ended](const Reply& reply) {
    const bool isSuccess = reply.result() == "success";
    if (isSuccess) addMessage(reply.record);
    if (isSuccess && toWorld) lastWorldChatTime = getServerTime();
    if (ended) ended(isSuccess);
  };
  request.ended = [ended](bool answered) {
    if (!answered && ended) ended(false);
  };
  qv::send(std::move(message), "chat", std::move(request));
}

// False until a first message to the world has succeeded. If worldPause were 10, a message at 100
// would block others up to 110, and 111 would be free again.
bool Messages::speaksTooOften() const {
  return lastWorldChatTime && getServerTime() - *lastWorldChatTime < pauseBetweenMessages;
}

}  // namespace qv::ui::chat
