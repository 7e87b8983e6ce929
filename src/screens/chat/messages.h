#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/lifetime.h"
#include "core/message.h"
#include "event/event.h"
#include "player/chat.h"

namespace qv::ui::chat {

// A stored battle that a link leads to: one of the arena by its number, or the speaker's last one in the
// crusade or the mines by its stage.
struct SharedBattle {
  enum class Kind { arena, carried } kind = Kind::arena;
  std::int64_t id = 0;
};

// Asks for help at a treasure: those players in private, or the whole guild when none is named.
struct DefendInvitation {
  std::string content;  // markup with the link that leads there
  std::int64_t excavateId = 0;
  std::vector<std::int64_t> targets;
  // Hears whether it was said.
  std::function<void(bool isSuccess)> callback;
};

// What is said in the channels. The server keeps the messages and tells the new ones of a channel when it is
// asked, which happens on the hub alone: every 3 s while people talk, and less and less often in a silence.
// What has come waits here until it is drawn.
class Messages {
 public:
  void start();
  void stop();

  const std::string& currentChannel() const { return channel; }
  void selectChannel(const std::string& name);

  // The oldest message of the current channel that was not drawn yet.
  std::optional<Message> take();

  // Says it in the current channel; in the private one, to that player.
  void say(const std::string& content, std::int64_t target);
  // Shows a stored battle to everybody in a channel. The function hears when it was said.
  void sendPvpLink(const std::string& markup, const SharedBattle& battle, const std::string& toChannel,
                   std::function<void()> said);
  void sendExcavateDefendLink(const DefendInvitation& invitation);
  // Whether it is too early for another message to the world.
  bool speaksTooOften() const;

  // Asks for what is new, as soon as no other request waits for its answer.
  void reqChatMessage() { wanted = true; }

 private:
  void ask();
  void setInterval(double seconds);
  void onFresh(const Message& reply);
  void addMessage(const Message& reply);
  void send(Message message, std::function<void(bool)> ended = {});

  std::string channel = worldChannel;
  std::map<std::string, std::deque<Message>> queues;
  std::optional<std::int64_t> lastWorldChatTime;
  double interval = 0;  // 0 while nobody looks
  bool wanted = false;
  EventScope scope;
  Lifetime lifetime;
};

}  // namespace qv::ui::chat
