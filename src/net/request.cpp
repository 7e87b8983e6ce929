#include "net/request.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <functional>
#include <map>
#include <optional>

#include "core/debug/dump.h"
#include "core/debug/framelocals.h"
#include "core/memory.h"
#include "event/event.h"
#include "host/cipher.h"
#include "host/device.h"
#include "host/log.h"
#include "host/protect.h"
#include "host/settings.h"
#include "net/connection.h"
#include "net/networkhooks.h"
#include "net/replykeys.h"
#include "net/requestentry.h"
#include "player/player.h"
#include "player/session.h"

namespace qv {

namespace {

constexpr double replyTimeout = 16;
constexpr int mostFailures = 8;
constexpr double lateAnswer = 2;
// Before a lost connection is opened again without anybody asking for it.
constexpr double catchUpDelay = 3;

// A message that rides on the envelopes of requests.
struct Delayed {
  std::function<void(Message& envelope)> put;
  bool once = false;
  bool sent = false;
};

// The last request sent, kept for a re-send. Its entry stays with it when the connection breaks.
struct Current {
  Message envelope;
  std::string type;
  RequestEntryPtr entry;
};

struct Network {
  Network();
  Message wrap(const Message& request, const std::string& type);
  void transmit(const Message& envelope, const std::string& type);
  void catchUp();
  void giveUp(const RequestEntryPtr& entry);
  void onReceived(const std::string& body);
  void onClosed();
  void dropAll();
  void forgetPlayer();

  Connection connection;
  std::deque<RequestEntryPtr> entries;  // sent on the connection that stands, oldest first
  std::optional<Current> current;
  std::map<std::string, Delayed, std::less<>> delayed;
  Waiting wait;
  bool waitTimesOut = true;
  int reConnectTimes = 0;
  bool waitedWhenPaused = false;
  // The server may have done something that the player model has not heard of.
  bool behind = false;
  double sinceClosed = 0;  // seconds since the connection was lost
  // Tells a repeated request from the next one like it. It goes on from the clock, so that no two runs of the
  // client use the same numbers.
  std::int64_t serial = static_cast<std::int64_t>(host::KorvaxTime().million * 1000);
};

std::unique_ptr<Network>& instance() {
  static std::unique_ptr<Network> current;
  return current;
}

Network& theNetwork() {
  if (!instance()) instance() = std::make_unique<Network>();
  return *instance();
}

// Calls one of the hooks, if the UI has set it.
template <typename... Arguments>
void show(const std::function<void(Arguments...)>& hook, const std::string& name,
          const Arguments&... arguments) {
  host::KorvaxLog("[request.cpp|show]: " + name);
  if (hook) host::protect([&] { hook(arguments...); });
}

// A request went unanswered. What the player sees grows with the number of failures in a row.
void OnSendMsgFail() {
  Network& net = theNetwork();
  int failures = ++net.reConnectTimes;
  if (failures < 2) {
    show(networkHooks().showNetworkError, "network error", std::function<void()>(reSend));
  } else if (failures < mostFailures) {
    show(networkHooks().showServerUpdate, "server update", std::function<void()>(reSend));
  } else {
    net.reConnectTimes = 0;
    net.dropAll();
    show(networkHooks().returnToLogo, "return to the logo");
  }
}

Network::Network() {
  connection.login = [] {
    int server = std::atoi(session().server.c_str());
    return host::XPACKET_DoLogin(static_cast<std::uint64_t>(session().userId),
                                 static_cast<std::uint32_t>(server));
  };
  connection.connected = [this] { reConnectTimes = 0; };
  connection.received = [this](const std::string& body) { onReceived(body); };
  connection.refused = [this](int code) {
    // Only another sign-in leads on from here, and brings the record.
    behind = false;
    show(networkHooks().showServerError, "server error " + std::to_string(code), code);
  };
  connection.sendingFailed = [] { show(networkHooks().showSendingFailed, "sending failed"); };
  connection.closed = [this] { onClosed(); };
}

void Network::transmit(const Message& envelope, const std::string& type) {
  frames::ClientData data;
  data.login = type == "login";
  data.puid = session().puid;
  data.body = host::mycrypto::encrypt(envelope.serialize(), session().cryptKey);
  connection.send(frames::pack(data));
}

// Asks for the server's whole record once nothing else is on its way. What a request books goes by what the
// model held when it was sent, so one that was sent meanwhile calls for another record. So does the turn of
// the day. Whoever is not signed in has no record, and would only be told that somebody else is.
void Network::catchUp() {
  if (!behind || !player.initialized || openRequests() > 0 ||
      connection.state() == Connection::State::Connecting)
    return;
  if (isDisconnected() && sinceClosed < catchUpDelay) return;
  Message envelope = wrap(upmsg("get_svr_time"), "get_svr_time");
  // No digest equals this, and whoever counts otherwise than the server gets its record.
  envelope["_important_data_md5"] = "behind";
  Request request{.apply = [this, sent = player.now()](const Reply& reply) {
    behind = !entries.empty() || player.dayTurned(sent);
    // The day may have turned since the server counted them.
    player.dailyJobClock = reply.record["_svr_time"].integer();
  }};
  entries.push_back(std::make_shared<RequestEntry>("get_svr_time", "_svr_time", std::move(request)));
  transmit(envelope, "get_svr_time");
}

// Nobody waits for the answer any longer, though the server may have done what was asked.
void Network::giveUp(const RequestEntryPtr& entry) {
  if (entry->isOver()) return;
  behind = true;
  entry->drop();
}

void Network::onReceived(const std::string& body) {
  Waiting before = wait;
  loadEnd();
  std::optional<std::string> bytes = host::mycrypto::decrypt(body, session().cryptKey);
  std::optional<Message> message = bytes ? Message::receive("down", "down_msg", *bytes) : std::nullopt;
  if (message) {
    dispatch(*message);
  } else {
    host::reportFailure("a server message cannot be read");
  }
  // The server may push a message, or answer an earlier request, while a later one still waits.
  if (before.running && !entries.empty() && !wait.running) wait = before;
}

// What was sent on the lost connection will not be answered. Only the last request can still be sent again.
void Network::onClosed() {
  sinceClosed = 0;
  std::deque<RequestEntryPtr> lost = std::move(entries);
  entries.clear();
  for (const RequestEntryPtr& entry : lost) {
    if (!current || current->entry != entry) giveUp(entry);
  }
}

void Network::dropAll() {
  std::deque<RequestEntryPtr> lost = std::move(entries);
  entries.clear();
  if (current) lost.push_back(current->entry);
  current.reset();
  for (const RequestEntryPtr& entry : lost) entry->drop();
  behind = false;
}

void Network::forgetPlayer() {
  delayed.clear();
  dropAll();
  connection.close();
  wait = {};
}

bool hidesWaiting(std::string_view type) {
  return type == "reset_elite" || type == "query_data";
}

bool isOpen(const std::deque<RequestEntryPtr>& entries, const RequestEntryPtr& entry) {
  return std::find(entries.begin(), entries.end(), entry) != entries.end();
}

// Whether an answer to such a request may still come. The last one can be sent again when its connection is
// lost, which the player is asked for at the end of the wait.
template <typename Condition>
bool isAwaited(Condition fits) {
  const Network& net = theNetwork();
  const bool lost = net.wait.running && net.current && !net.current->entry->isOver();
  return (lost && fits(*net.current->entry)) ||
         std::any_of(net.entries.begin(), net.entries.end(),
                     [&](const RequestEntryPtr& entry) { return fits(*entry); });
}

}  // namespace

NetworkHooks& networkHooks() {
  return duringGame<NetworkHooks>();
}

std::string Reply::result() const {
  return record.knows("_result") ? textOf(record["_result"].value()) : "";
}

// Entries

void RequestEntry::answer(const Reply& reply) {
  if (over) return;
  over = true;
  // Keys and tokens travel in replies, so what they hold is not told.
  const FrameLocals locals([&] {
    Value fields = Value::list();
    for (const std::string& field : reply.record.fieldNames()) fields.append(field);
    return Value::record({{"request", type}, {"reply", fields}});
  });
  // What grows with time, such as vitality, began to do so when the server answered, not now. And another day
  // has other prices than the request was sent with.
  const auto sent = player.now() - static_cast<std::int64_t>(std::ceil(age()));
  if (age() > lateAnswer || player.dayTurnedMeanwhile(sent)) theNetwork().behind = true;
  if (request.apply) host::protect([&] { request.apply(reply); });
  if (request.handler && request.owner.alive()) {
    host::protect([&] { request.handler(reply); });
  } else if (request.handler) {
    // It might have booked something.
    theNetwork().behind = true;
  }
  if (request.ended && request.owner.alive()) host::protect([&] { request.ended(true); });
}

void RequestEntry::drop() {
  if (over) return;
  over = true;
  if (request.ended && request.owner.alive()) host::protect([&] { request.ended(false); });
  // What was taken from the player in advance is his again.
  Player::markChanged();
}

RequestEntryPtr takeEntry(const std::string& key, const Message& envelope, bool answered) {
  std::deque<RequestEntryPtr>& entries = theNetwork().entries;
  bool mayRide = key == "_sync_vitality_reply" || key == "_tutorial_reply";
  if (mayRide && answered) return nullptr;
  for (auto place = entries.begin(); place != entries.end(); ++place) {
    if ((*place)->key == key) {
      RequestEntryPtr entry = *place;
      entries.erase(place);
      return entry;
    }
    // A delayed message is answered together with the older request on which it rode.
    std::string field = (*place)->key.substr(0, (*place)->key.find('.'));
    if (mayRide && envelope.at(field).present()) return nullptr;
  }
  return nullptr;
}

void dropOldestEntry() {
  std::deque<RequestEntryPtr>& entries = theNetwork().entries;
  if (entries.empty()) return;
  RequestEntryPtr entry = entries.front();
  entries.pop_front();
  entry->drop();
  // Whoever asks for what he may not have holds something else for true than the server.
  theNetwork().behind = true;
}

void endCatchUp() {
  theNetwork().behind = false;
}

void endDelayed(std::string_view type) {
  auto found = theNetwork().delayed.find(type);
  // One that was queued meanwhile has not been on its way yet.
  if (found == theNetwork().delayed.end() || found->second.once || !found->second.sent) return;
  theNetwork().delayed.erase(found);
}

bool isDelayed(std::string_view type) {
  return theNetwork().delayed.contains(type);
}

// Requests

Message Network::wrap(const Message& request, const std::string& type) {
  host::KorvaxLog("[request.cpp|send]: " + type);
  Message envelope = upmsg("up_msg");
  envelope["_repeat"] = 0;
  envelope["_serial"] = ++serial;
  envelope["_user_id"] = session().userId;
  envelope["_sdk_login"]["_session_key"] = getSessionKey();
  int platform = host::device().KorvaxPlatformFLAG;
  bool known = platform == PlatformCode::PLATFORM_IOS || platform == PlatformCode::PLATFORM_ANDROID;
  envelope["_sdk_login"]["_plat_id"] = known ? platform : 0;
  envelope.at("_" + type) = request;
  // An older message that waits to ride under the same name would take the request's place.
  if (const auto older = delayed.find(type); older != delayed.end())
    delaySend(request, type, older->second.once);
  for (auto place = delayed.begin(); place != delayed.end();) {
    place->second.put(envelope);
    place->second.sent = true;
    place = place->second.once ? delayed.erase(place) : std::next(place);
  }
  return envelope;
}

void send(Message message, std::string_view type, Request request) {
  Network& net = theNetwork();
  std::string name(type);
  if ((request.pays && isPaying()) || (!request.purpose.empty() && isAsking(request.purpose))) {
    return RequestEntry(name, "", std::move(request)).drop();
  }
  Message envelope = net.wrap(message, name);
  std::string key = replyKeyOf(type, message);
  // Nobody waits for the answer to a report, or would want it sent again in place of a request.
  if (key.empty()) return net.transmit(envelope, name);
  auto entry = std::make_shared<RequestEntry>(name, key, std::move(request));
  RequestEntryPtr replaced;
  if (net.current && !isOpen(net.entries, net.current->entry)) replaced = net.current->entry;
  net.current.emplace(Current{envelope, name, entry});
  // What it books may be out of date: answers that change the player are still to come.
  if (entry->books() && std::any_of(net.entries.begin(), net.entries.end(),
                                    [](const RequestEntryPtr& open) { return open->books(); })) {
    net.behind = true;
  }
  net.entries.push_back(entry);
  loadBegin(hidesWaiting(type));
  net.transmit(envelope, name);
  if (replaced) net.giveUp(replaced);
}

void send(Message message, std::string_view type, Owner owner, std::function<void(const Reply&)> handler) {
  send(std::move(message), type, Request{std::move(owner), {}, {}, std::move(handler), {}});
}

void sendPart(std::string_view type, FieldName part, const Value& fields, Request request) {
  Message message = upmsg(type);
  message[part].makeRecord().set(fields);
  send(std::move(message), type, std::move(request));
}

void delaySend(Message message, std::string_view type, bool deleteOnSent) {
  std::string field = "_" + std::string(type);
  theNetwork().delayed[std::string(type)] = {[=](Message& envelope) { envelope.at(field) = message; },
                                             deleteOnSent};
}

void delaySend(std::string text, std::string_view type, bool deleteOnSent) {
  std::string field = "_" + std::string(type);
  theNetwork().delayed[std::string(type)] = {[=](Message& envelope) { envelope.at(field) = text; },
                                             deleteOnSent};
}

void reSend() {
  Network& net = theNetwork();
  if (!net.current) return;
  RequestEntryPtr entry = net.current->entry;
  // An answered request is done, and one whose answer may still come would get two.
  if (entry->isOver() || isOpen(net.entries, entry)) return;
  net.current->envelope["_repeat"] = 1;
  net.entries.push_back(entry);
  loadBegin(hidesWaiting(net.current->type));
  net.transmit(net.current->envelope, net.current->type);
}

bool isPaying() {
  return isAwaited([](const RequestEntry& entry) { return entry.pays(); });
}

bool isAsking(std::string_view purpose) {
  return isAwaited([purpose](const RequestEntry& entry) { return entry.purpose() == purpose; });
}

int openRequests() {
  const Network& net = theNetwork();
  bool lost = net.current && !net.current->entry->isOver() && !isOpen(net.entries, net.current->entry);
  return static_cast<int>(net.entries.size()) + lost;
}

// Identity

std::int64_t getUserid() {
  return session().userId;
}
void setUserid(std::int64_t id) {
  session().userId = id;
}
const std::string& getPuid() {
  return session().puid;
}
void setPuid(std::string name) {
  if (name == session().puid && gameServer().id == session().server) return;
  // What was still to be told, asked or heard is about somebody else.
  theNetwork().forgetPlayer();
  beginSession(gameServer().id, std::move(name));
}
std::string getDeviceId() {
  return session().getDeviceId();
}
void setDeviceId(std::string id) {
  session().deviceId = std::move(id);
}
void setSessionKey(std::string key) {
  session().sessionKey = std::move(key);
}
void setCryptKey(std::string_view key) {
  session().cryptKey = key.substr(0, 16);
}
const std::string& getAccessToken() {
  return session().accessToken;
}
void setAccessToken(std::string token) {
  session().accessToken = std::move(token);
}

std::string getSessionKey() {
  std::string& key = session().sessionKey;
  if (key.empty()) key = host::setting("default_session_key").value_or("0");
  return key;
}

// Waiting

const Waiting& waiting() {
  return theNetwork().wait;
}

void loadBegin(bool noflower, bool timesOut) {
  theNetwork().wait = {true, !noflower, 0};
  theNetwork().waitTimesOut = timesOut;
}

void loadEnd() {
  theNetwork().wait = {};
}

void proc_net(double dt) {
  Network& net = theNetwork();
  net.connection.poll();
  net.sinceClosed += dt;
  net.catchUp();
  if (!net.wait.running) return;
  net.wait.elapsed += dt;
  if (net.wait.elapsed <= replyTimeout || !net.waitTimesOut) return;
  loadEnd();
  closeConnect();
  FireEvent("SendMsgFail");
}

void closeConnect() {
  theNetwork().connection.close();
}

bool isDisconnected() {
  return theNetwork().connection.state() == Connection::State::Closed;
}

void sendInBackground() {
  Connection& connection = theNetwork().connection;
  connection.poll();
  if (connection.hasSentAll()) connection.close();
}

void pauseConnect() {
  Network& net = theNetwork();
  net.waitedWhenPaused = net.wait.running && net.waitTimesOut;
  loadEnd();
  closeConnect();
}

void resumeConnect() {
  loadEnd();
  closeConnect();
  if (std::exchange(theNetwork().waitedWhenPaused, false)) FireEvent("SendMsgFail");
}

void endSession() {
  // Whoever waits for an answer hears that none will come.
  if (instance()) instance()->dropAll();
  instance().reset();
  beginSession();
}

namespace request {

namespace {
Value networkState() {
  const Network& net = theNetwork();
  Value open = Value::list();
  for (const RequestEntryPtr& entry : net.entries)
    open.append(Value::record({{"type", entry->type}, {"age", entry->age()}}));
  return Value::record({{"server", gameServer().ip + ":" + std::to_string(gameServer().port)},
                        {"connected", net.connection.state() == Connection::State::Open},
                        {"userid", session().userId},
                        {"entries", open},
                        {"waiting", net.wait.running},
                        {"behind", net.behind},
                        {"reConnectTimes", net.reConnectTimes}});
}
}  // namespace

void load() {
  ListenEvent("SendMsgFail", OnSendMsgFail);
  provideState("network", networkState);
}

}  // namespace request

}  // namespace qv
