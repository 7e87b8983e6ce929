#include "practice/gameserver.h"

#include <algorithm>

#include "host/cipher.h"
#include "host/device.h"
#include "host/log.h"
#include "net/replykeys.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/digest.h"
#include "practice/guilds.h"
#include "practice/ladder.h"
#include "practice/visit.h"

namespace practice {

using qv::Message;
namespace frames = qv::frames;

namespace {

constexpr int errorPlayerData = 5;
constexpr int errorKicked = 255;
// Who says nothing for so long is gone; clients send a heartbeat every minute.
constexpr double silence = 180;
// Whoever comes has something to ask.
constexpr double patienceWithStrangers = 5;
// The rest is room for strangers.
constexpr size_t mostPlayers = 384, mostClients = 512;
// The longest request is the log of a fight. Whoever was cut off tells of it before anybody knows him again.
constexpr std::uint32_t longestRequest = 256 << 10, longestOfStranger = 64 << 10;
// Who reads nothing is told no more.
constexpr size_t mostUnread = 256 << 10;
// What a newcomer counts as having taken: those who are there and ask for little come first.
constexpr double takenByNewcomer = 0.001;
// Whoever asks seldom may ask for so much at once before others have their turn.
constexpr double mostSavedUp = 0.01;

double seconds() {
  return host::KorvaxTime().million;
}

Message refusalWith(const std::string& code) {
  Message refusal("down", "down_msg");
  refusal["_error_info"]["_info"] = code;
  return refusal;
}

// An answer as it is kept for when its request is repeated. Everybody has one, so there is no room for long
// ones, such as what was said while somebody was away: in their place he is refused, and his client then asks
// for the whole record.
std::string keptForm(const std::string& answer) {
  constexpr size_t longest = 16 << 10;
  return answer.size() > longest ? refusalWith("operation_not_permit").serialize() : answer;
}

// The type of the request that an envelope carries; "" for none. One that carries two is nobody's.
std::optional<std::string> requestType(const Message& envelope) {
  static const std::vector<std::string> others = {
      "_repeat", "_user_id", "_sdk_login", "_tutorial", "_sync_vitality", "_serial", "_important_data_md5"};
  std::string riding, type;
  for (const std::string& field : envelope.fieldNames()) {
    if (std::find(others.begin(), others.end(), field) == others.end()) {
      if (!type.empty()) return std::nullopt;
      type = field.substr(1);
    }
    // These two may also be sent by themselves.
    if (field == "_tutorial" || field == "_sync_vitality") riding = field.substr(1);
  }
  return type.empty() ? riding : type;
}

void handle(Visit& visit, const std::string& type, const Message& message) {
  const RequestKind* kind = findRequest(type);
  std::vector<std::string> parts = message.fieldNames();
  bool isPart = !kind && parts.size() == 1;
  if (isPart) kind = findRequest(type + "." + parts.front());
  visit.need(kind != nullptr);
  if (*kind->area) visit.needArea(kind->area);
  const Request request(visit.player, message);
  const int vitality = visit.player.getVitality();
  kind->handle(visit, isPart ? Request(visit.player, message.at(parts.front()).record()) : request);
  creditGuild(visit, vitality - visit.player.getVitality());
}

// Everything that an envelope asks for.
void perform(Visit& visit, const std::string& type, const Message& envelope) {
  std::string digest = envelope["_important_data_md5"].text();
  const bool differs = !digest.empty() && digest != qv::tomd5(visit.player);
  for (const char* riding : {"tutorial", "sync_vitality"}) {
    std::string field = std::string("_") + riding;
    if (type != riding && envelope.at(field).present()) handle(visit, riding, envelope.at(field).record());
  }
  // The client takes the whole record, so what it has just told must be in it.
  if (differs) {
    host::KorvaxLog("the client of " + visit.account.puid() + " counts otherwise than the server");
    visit.reply["_reset"]["_user"] = visit.player.record();
  }
  if (!type.empty()) handle(visit, type, envelope.at("_" + type).record());
  // A client that signs in would forget what it is told before.
  if (type != "login") {
    letRivalsAttack(visit);
    tellOfAttack(visit);
  }
  // A notice that is silent about mail would say that there is none.
  if (visit.reply.has("_notify_msg")) addNews(visit.account, visit.reply["_notify_msg"].record());
}

}  // namespace

GameServer::GameServer(Options wanted)
    : accounts(
          wanted.folder, wanted.clock ? wanted.clock : [] { return host::KorvaxTime().time; }),
      options(std::move(wanted)),
      dice(options.dice.value_or(std::random_device()())) {
  options.key = options.key.substr(0, 16);
}

void GameServer::poll() {
  for (const std::unique_ptr<Client>& client : connections) {
    if (client->taken == 0) client->taken = turn + takenByNewcomer;
  }
  // When there is no time for all, whoever has taken least of it goes first.
  std::ranges::stable_sort(connections, {}, [](const auto& client) { return client->taken; });
  const std::int64_t last = lastToLeave();
  // Who can't be served loses his connection: what failed to be kept has not happened, and he tries again.
  const bool hadTime = serveClients(connections, [&](Client& client) {
    serve(client);
    if (!client.puid.empty() && client.asked <= last) client.socket.close();
  });
  // Whoever comes when nobody waits comes after all who were here, whatever they have taken.
  if (hadTime) turn = std::max(turn, mostTaken);
  letIn(listener, connections, mostClients);
}

void GameServer::expect(host::Waiting& waiting) const {
  practice::expect(listener, connections, mostClients, waiting);
  const auto isPutOff = [](const std::unique_ptr<Client>& client) { return client->isPutOff; };
  if (std::ranges::any_of(connections, isPutOff)) waiting.noLongerThan(0);
}

void GameServer::serve(Client& client) {
  if (seconds() >= client.readyAt && !client.outgoing.empty()) {
    client.outgoing.erase(0, client.socket.send(client.outgoing));
  }
  const bool isStranger = client.standing == Connection::Standing::Stranger;
  const auto isGone = [&] { return client.isSilentFor(isStranger ? patienceWithStrangers : silence); };
  const bool readsNothing = !client.outgoing.empty() && seconds() >= client.readyAt && isGone();
  if (readsNothing || (client.closing && client.outgoing.empty())) return client.socket.close();
  if (!client.outgoing.empty()) return;

  const std::uint32_t longest = isStranger ? longestOfStranger : longestRequest;
  // Takes in nothing new while a request waits.
  std::optional<frames::FrameBuffer::Frame> frame = client.incoming.next(longest);
  if (!frame && client.socket.receive(client.incoming.bytes()) == host::TcpSocket::Received::Bytes &&
      !isStranger)
    client.lastHeard = seconds();
  if (isGone()) {
    client.outgoing = frames::packPlain(host::ProxyTimeout);
    client.closing = true;
    return;
  }
  if (!frame) frame = client.incoming.next(longest);
  constexpr int mostWithoutAnswer = 8;  // a greeting is one
  for (int count = 0; frame; frame = client.incoming.next(longest)) {
    const double begin = steadySeconds();
    turn = std::max(turn, client.taken);
    onFrame(client, *frame);
    client.taken = std::max(client.taken, turn - mostSavedUp) + steadySeconds() - begin;
    mostTaken = std::max(mostTaken, client.taken);
    if (Account* account = accounts.find(client.puid)) account->taken = client.taken;
    const bool goesOn = client.isOpen() && !client.closing && !client.isPutOff && client.outgoing.empty();
    if (!goesOn || ++count == mostWithoutAnswer) return;
  }
  if (client.incoming.broken()) client.socket.close();
}

void GameServer::onFrame(Client& client, const frames::FrameBuffer::Frame& frame) {
  if (frame.command == host::ProxyLogin) {
    client.greeted = host::readProxyLogin(frame.packet).has_value();
    if (!client.greeted) client.socket.close();
  } else if (!client.greeted) {
    client.socket.close();
  } else if (frame.command == host::ProxyPing) {
    client.outgoing += frames::packPlain(host::ProxyPong);
  } else if (frame.command == host::ClientData) {
    std::optional<frames::ClientData> data = frames::readClientData(frame.content());
    if (!data) return client.socket.close();
    client.isPutOff = false;
    onRequest(client, *data);
    if (client.isPutOff) client.incoming.putBack(frame);
  }
}

void GameServer::onRequest(Client& client, const frames::ClientData& data) {
  std::optional<std::string> bytes = host::mycrypto::decrypt(data.body, options.key);
  std::optional<Message> envelope = bytes ? Message::receive("up", "up_msg", *bytes) : std::nullopt;
  if (!envelope || data.puid.empty() || data.puid.size() > longestName) return client.socket.close();
  if (mischief.lose > 0) {
    --mischief.lose;
    return client.socket.close();
  }

  std::optional<std::string> type = requestType(*envelope);
  if (!type) return client.socket.close();
  Account* account = accounts.find(data.puid);
  const bool login = data.login && *type == "login";
  const std::string key = (*envelope)["_sdk_login"]["_session_key"].text();
  // Whoever signed in last owns the session; the others are signed out.
  const std::int64_t session = account ? account->player.record()["_sessionid"].integer() : 0;
  const bool known = session != 0 && key == std::to_string(session);
  if (!known && !(login && isProven && isProven(data.puid, key))) {
    const int error = account && !login ? errorKicked : errorPlayerData;
    client.outgoing += frames::pack(frames::ServerData{error, ""});
    client.closing = true;
    return;
  }
  if (!account) {
    accounts.forgetBeginners([this](const Account& beginner) {
      return std::ranges::any_of(connections, [&](const auto& one) { return one->puid == beginner.puid(); });
    });
    account = &accounts.create(data.puid);
  }
  client.asked = ++requests;
  const bool hasCome = client.puid != data.puid;
  connectPlayer(client, data.puid);
  // Coming again is no way past the others: his turn comes when it would have come.
  if (hasCome && account->taken > client.taken) {
    client.taken = account->taken;
    client.isPutOff = true;
    return;
  }
  if (mischief.errorCode != 0) {
    client.outgoing += frames::pack(frames::ServerData{std::exchange(mischief.errorCode, 0), ""});
    client.closing = true;
    return;
  }
  std::vector<std::pair<std::string, Message>> news;
  std::optional<std::string> message = answer(*account, *type, *envelope, news);
  message ? reply(client, *message) : client.socket.close();
  for (const auto& [listener, notice] : news) push(listener, notice);
}

// A player has one connection. An earlier one was given up, or belongs to a device that is signed out.
void GameServer::connectPlayer(Client& client, const std::string& puid) {
  client.standing = Connection::Standing::Known;
  if (client.puid == puid) return;
  for (const std::unique_ptr<Client>& other : connections) {
    if (other->puid == puid) other->socket.close();
  }
  client.puid = puid;
  client.lastHeard = seconds();
}

// When too many players are here, those leave who have asked for nothing the longest; pings ask for nothing.
// They do not notice: a client comes again when its player wants something.
std::int64_t GameServer::lastToLeave() const {
  std::vector<std::int64_t> asked;
  for (const std::unique_ptr<Client>& client : connections) {
    if (!client->puid.empty()) asked.push_back(client->asked);
  }
  if (asked.size() <= mostPlayers) return 0;
  const auto last = asked.end() - mostPlayers - 1;
  std::ranges::nth_element(asked, last);
  return *last;
}

void GameServer::signOut(const std::string& puid) {
  Account* account = accounts.find(puid);
  if (!account) return;
  account->player.record()["_sessionid"] = 0;
  for (const std::unique_ptr<Client>& client : connections) {
    if (client->puid == puid) client->socket.close();
  }
  accounts.save(*account);
}

// Does what the envelope asks for and gives the bytes of the answer.
std::optional<std::string> GameServer::answer(Account& account, const std::string& type,
                                              const Message& envelope,
                                              std::vector<std::pair<std::string, Message>>& news) {
  const Account::Answer last = account.answered;
  std::int64_t serial = envelope["_serial"].integer();
  if (serial != 0 && serial == last.serial) return last.reply;
  // Only a login may begin lower: another device counts by its own clock.
  if (serial != 0 && serial < last.serial && type != "login") return std::nullopt;
  if (overheard && !type.empty()) overheard(account, envelope.at("_" + type).record());
  account.returnFromFuture();
  account.playOn();
  qv::growWithTime(account.player);
  // A client takes the counts of a whole record for those of today.
  qv::odRefreshDailyjob(account.player);
  Visit visit(account, accounts, dice);
  // Nobody waits for the answer to a report: the client would take a refusal for that of its next request.
  const bool reports = !type.empty() && qv::replyKeyOf(type, envelope.at("_" + type).record()).empty();
  auto refuse = [&](const std::string& code) {
    visit.takeBack();
    visit.reply = reports ? Message("down", "down_msg") : refusalWith(code);
  };
  try {
    if (!mischief.refusal.empty() && !reports) throw Refusal{std::exchange(mischief.refusal, "")};
    perform(visit, type, envelope);
  } catch (const Refusal& refusal) {
    refuse(refusal.code);
  } catch (const std::exception& failure) {
    host::reportFailure("request " + type + ": " + failure.what());
    refuse("operation_not_permit");
  }
  std::string answer = visit.reply.serialize();
  // A report may overtake a request that waits, which is then sent again.
  visit.keep(reports ? last : Account::Answer{serial, keptForm(answer)});
  news = std::move(visit.news);
  return answer;
}

Message GameServer::answer(Account& account, const Message& request) {
  Message envelope("up", "up_msg");
  envelope.at("_" + request.type()) = request;
  std::vector<std::pair<std::string, Message>> news;
  return Message::parse("down", "down_msg", answer(account, request.type(), envelope, news).value()).value();
}

void GameServer::reply(Client& client, const std::string& message) {
  if (mischief.drop > 0) {
    --mischief.drop;
    return client.socket.close();
  }
  std::string frame = frames::pack(frames::ServerData{0, host::mycrypto::encrypt(message, options.key)});
  if (mischief.cut > 0) {
    --mischief.cut;
    frame.resize(frame.size() / 2);
    client.closing = true;
  }
  client.outgoing += frame;
  if (mischief.delay > 0) client.readyAt = seconds() + mischief.delay;
}

bool GameServer::push(const std::string& puid, const Message& message) {
  for (const std::unique_ptr<Client>& client : connections) {
    if (client->puid != puid || client->outgoing.size() > mostUnread) continue;
    client->outgoing +=
        frames::pack(frames::ServerData{0, host::mycrypto::encrypt(message.serialize(), options.key)});
    return true;
  }
  return false;
}

}  // namespace practice
