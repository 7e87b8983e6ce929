/*
 * Carries one request at a time to the account server and hands its reply to `dispatch`. `send`
 * packs the request and begins to connect; after that `proc_net` must run every frame to finish
 * connecting, send what is left, read the reply and count the time. `hasConnection` says that a
 * request holds the socket, `connected` that the socket has opened. The wait is kept apart from
 * both, so it can outlast a connection that broke.
 */
#include "net/accountclient.h"

#include "host/log.h"
#include "host/signin.h"
#include "net/shortframes.h"

namespace qv {

namespace {
constexpr double patience = 8;
constexpr double retryTime = 1;
}  // namespace

bool AccountClient::send(const Message& request, const std::string& type, bool isQuiet) {
  if (hasConnection) return false;
  host::KorvaxLog("<<< Sending msg: " + type);
  Message up("loginup", "up");
  up.at(type) = request;
  for (const auto& [name, rider] : parked) up.at(name) = rider.message;
  std::erase_if(parked, [](const auto& entry) { return entry.second.deleteOnSent; });
  outgoing = packShortFrame(up.serialize());
  incoming.clear();
  hasConnection = true;
  wait = {.running = true, .visible = !isQuiet};
  connect();
  return true;
}

void AccountClient::delaySend(const Message& message, const std::string& type, bool deleteOnSent) {
  parked.insert_or_assign(type, Parked{message.copy(), deleteOnSent});
}

void AccountClient::connect() {
  // Tries are spaced by the clock of the wait: one that fails after 0.4 seconds is repeated only
  // once a full second has passed since it began.
  lastTry = wait.elapsed;
  socket.connect(host::accountServerAddress(), host::accountServerPort());
  if (socket.state() == host::TcpSocket::State::Open) transmit();
}

void AccountClient::transmit() {
  connected = true;
  // The socket may take only a part; the rest stays in `outgoing` for the next frames.
  outgoing.erase(0, socket.send(outgoing));
  if (socket.state() == host::TcpSocket::State::Open) return;
  host::KorvaxLog("send error check network setting");
  close();
  if (sendingFailed) sendingFailed();
}

void AccountClient::proc_net(double dt) {
  if (hasConnection && !connected) {
    const auto state = socket.poll();
    if (state == host::TcpSocket::State::Open) {
      transmit();
    } else if (state == host::TcpSocket::State::Failed && wait.elapsed - lastTry >= retryTime) {
      connect();
    }
  } else if (hasConnection && !outgoing.empty()) {
    transmit();
  }
  if (hasConnection && connected) receive();
  if (!wait.running) return;
  wait.elapsed += dt;
  if (wait.elapsed <= patience) return;
  // Read before the next line resets the wait.
  const bool isQuiet = !wait.visible;
  wait = {};
  close();
  if (timedOut && !isQuiet) timedOut();
}

void AccountClient::receive() {
  const auto received = socket.receive(incoming);
  const auto frame = takeShortFrame(incoming);
  if (!frame) {
    // Half a reply is none; the player waits no longer than for a server that says nothing.
    if (received == host::TcpSocket::Received::Closed) close();
    return;
  }
  // Connection and wait end before any callback runs, so that `dispatch` can send the next request
  // at once. Closing afterwards would cut that one off.
  close();
  wait = {};
  const auto reply = Message::receive("logindown", "down", *frame);
  if (!reply || reply->fieldNames().empty()) {
    host::KorvaxLog("ERROR | Decode message failed");
    if (unreadable) unreadable();
  } else if (dispatch) {
    dispatch(*reply);
  }
}

// Leaves `wait` alone: whoever ends the request for good resets it, otherwise it runs on to the
// timeout.
void AccountClient::close() {
  socket.close();
  hasConnection = connected = false;
  outgoing.clear();
}

}  // namespace qv
