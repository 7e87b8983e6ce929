#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/lifetime.h"
#include "core/message.h"

// How screens talk to the game server.
//
//   auto msg = upmsg("equip_synthesis");
//   msg["_equip_id"] = id;
//   send(std::move(msg), "equip_synthesis",
//        {.owner = owner,                                  // nothing below is called once it is gone
//         .data = EquipCraft{id, components, expense},     // what the reply changes in the player model
//         .handler = [this](const Reply& reply) { ... },   // the reply to this very request
//         .ended = [this](bool) { button.release(); }});   // exactly once, whatever happens
//
// The reply to `_equip_synthesis` of up.proto is `_equip_synthesis_reply` of down.proto, and finds its way by
// that name. When the server refuses, the player is told why.
//
// A request and all that belongs to it are one entry. Replies of one kind are matched first in, first out, so
// none is applied with the data of another request. When the connection breaks, the reply never comes or the
// server refuses, the entry is dropped as a whole and `ended` says so.
//
// An answer that is lost may have changed the player on the server all the same. Nobody needs to care: the
// client then asks for the whole record once the server answers again. So book what a reply brings at once,
// not after an animation, since a newer record may come in between.
namespace qv {

// Whom a handler belongs to: a screen, a window, a control. Without one it belongs to the process.
class Owner {
 public:
  Owner() = default;
  template <typename Type>
  Owner(const std::shared_ptr<Type>& object) : mark(object), bound(true) {}
  template <typename Type>
  Owner(const std::weak_ptr<Type>& object) : mark(object), bound(true) {}
  // Objects that nobody holds by shared_ptr have a Lifetime among their members.
  Owner(const Lifetime& lifetime) : mark(lifetime.watch()), bound(true) {}

  bool alive() const { return !bound || !mark.expired(); }

 private:
  std::weak_ptr<const void> mark;
  bool bound = false;
};

struct Reply {
  // The record of the reply; for the parts of `guild`, `chat`, `tbc`, `ladder` and `excavate` that of the
  // part.
  const Message& record;
  // True when the server did what was asked.
  bool success = true;

  // The word of its `_result`, such as "success" or "already_used".
  std::string result() const;
};

struct Request {
  Owner owner;
  // Costs, ids and amounts that the dispatcher applies to the player model; see `net/requestdata.h`.
  std::any data;
  // Further changes to the player model. Runs although the owner is gone.
  std::function<void(const Reply&)> apply;
  std::function<void(const Reply&)> handler;
  // The request is over, answered or not: locks and buttons come free here.
  std::function<void(bool answered)> ended;
  // The player pays for it. While the server owes the answer to such a request, another one is not sent and
  // ends at once, so that a second tap never buys twice.
  bool pays = false;
  // What it is for, such as "replay", when a second tap should not ask for it again: it is alone in the same
  // way among those for the same purpose.
  std::string purpose;
};

// Sends the message as a request of that type.
void send(Message message, std::string_view type, Request request = {});
void send(Message message, std::string_view type, Owner owner, std::function<void(const Reply&)> handler);
// Sends one part of a message that holds a whole feature, such as `_leave` of `guild`.
void sendPart(std::string_view type, FieldName part, const Value& fields = Value::table(),
              Request request = {});

// Lets a message ride on the next envelope, or with `deleteOnSent` false on every one until the reply that it
// asks for arrives. A later one of the same type takes its place.
void delaySend(Message message, std::string_view type, bool deleteOnSent = false);
void delaySend(std::string text, std::string_view type, bool deleteOnSent = false);

// Sends the last request again, as the player chose after it went unanswered.
void reSend();

// Who the client is, as the session has it. The user id is the game's, the user name the platform's.
std::int64_t getUserid();
void setUserid(std::int64_t id);
const std::string& getPuid();
// Somebody signs in at `gameServer()`. Whoever was there last goes on where he was; for anybody else a new
// session begins, so this comes before the rest is set.
void setPuid(std::string name);
std::string getDeviceId();
void setDeviceId(std::string id);
std::string getSessionKey();
void setSessionKey(std::string key);
// The first 16 bytes count.
void setCryptKey(std::string_view key);
const std::string& getAccessToken();
void setAccessToken(std::string token);

// The frame step of the connection: sends, receives one frame, and lets requests time out.
void proc_net(double dt);

void closeConnect();
// True while no connection stands or is being made.
bool isDisconnected();

// What the app's background and foreground hooks do to the connection. A request that was waiting when the
// app left counts as timed out when it comes back.
void pauseConnect();
void resumeConnect();
// Sends what was left to tell when the app went there, and hangs up.
void sendInBackground();

// The wait for a reply. The overlay on it is drawn by the UI, see `net/networkhooks.h`.
struct Waiting {
  bool running = false;
  bool visible = true;  // some requests wait without showing it
  double elapsed = 0;
};
const Waiting& waiting();

// Starts a wait that no request belongs to, such as for the server list, and ends whatever wait there is.
void loadBegin(bool noflower = false, bool timesOut = true);
void loadEnd();

// Whether the server still owes the answer to a request for which the player pays, or to one for that
// purpose.
bool isPaying();
bool isAsking(std::string_view purpose);

// How many requests the server still owes an answer, one that the player may send again included.
int openRequests();

// Forgets connection, requests and who plays, as at the start of the client.
void endSession();

namespace request {
// Answers "SendMsgFail" with the failure policy.
void load();
}  // namespace request

}  // namespace qv
