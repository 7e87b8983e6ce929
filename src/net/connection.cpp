/*
 * Carries packets from `send` to the socket and frames from the socket to the callbacks, moved on
 * by `poll`. A packet waits in `outgoing` while the state goes from Closed through Connecting to
 * Open, and the login is then put in front of all that waits. Arriving bytes collect in
 * `incoming`, from which each poll takes at most one frame. A broken line, a bad frame or a long
 * silence ends in `close`, which empties both buffers.
 */
#include "net/connection.h"

#include "core/memory.h"
#include "core/time.h"
#include "host/log.h"

namespace qv {

namespace {
constexpr std::int64_t pingInterval = 60;
constexpr std::int64_t lostConnectInterval = 120;
}  // namespace

GameServer& gameServer() {
  return duringGame<GameServer>();
}

void Connection::send(std::string packet) {
  if (current == State::Closed) open();
  outgoing += packet;
  if (current == State::Open) flush();
}

void Connection::open() {
  socket.connect(gameServer().ip, gameServer().port);
  current = State::Connecting;
  lastTry = getSystemTime();
}

void Connection::poll() {
  if (current == State::Connecting) {
    // The server may be back before the request that waits for it has run into its time-out.
    bool refused = socket.poll() == host::TcpSocket::State::Failed;
    // The clock counts whole seconds, so a refused connect is tried again once the second has
    // changed and not in every frame.
    if (refused && getSystemTime() != lastTry) open();
    if (socket.state() != host::TcpSocket::State::Open) return;
    current = State::Open;
    lastReceipt = getSystemTime();
    if (!nextPing) nextPing = lastReceipt + pingInterval;
    // `login` must be set by now, since calling an empty function throws.
    outgoing.insert(0, login());
    if (connected) connected();
  }
  if (current == State::Open) flush();
  // The state is tested anew because `flush` may just have closed the connection.
  if (current == State::Open) receive();
  beat();
}

void Connection::flush() {
  while (!outgoing.empty()) {
    size_t sent = socket.send(outgoing);
    if (socket.state() != host::TcpSocket::State::Open) {
      close();
      if (sendingFailed) sendingFailed();
      return;
    }
    if (sent == 0) return;
    outgoing.erase(0, sent);
  }
}

void Connection::beat() {
  std::int64_t now = getSystemTime();
  if (!nextPing || now < *nextPing) return;
  nextPing = now + pingInterval;
  if (current != State::Open) return;
  // With the last frame at 1000 and beats at 1060 and 1120, the first beat sends a ping and the
  // second closes the connection.
  if (now - lastReceipt >= lostConnectInterval) {
    close();
    return;
  }
  outgoing += host::XPACKET_SendPing(static_cast<std::uint64_t>(now) * 1000);
  flush();
}

void Connection::receive() {
  std::optional<frames::FrameBuffer::Frame> frame = incoming.next();
  if (!frame && !incoming.broken()) {
    if (socket.receive(incoming.bytes()) == host::TcpSocket::Received::Closed) {
      close();
      return;
    }
    frame = incoming.next();
  }
  if (incoming.broken()) {
    host::KorvaxLog("[connection.cpp|receive]: a frame of impossible length");
    close();
    return;
  }
  if (!frame) return;
  lastReceipt = getSystemTime();
  if (frame->command == host::ProxyTimeout) {
    close();
    return;
  }
  // Other commands have served as a sign of life above and carry nothing for the callbacks.
  if (frame->command != host::ServerData) return;
  std::optional<frames::ServerData> data = frames::readServerData(frame->content());
  if (!data) {
    host::KorvaxLog("[connection.cpp|receive]: lengths of a frame contradict each other");
    close();
  } else if (data->error != 0) {
    close();
    if (refused) refused(data->error);
  } else if (received) {
    received(std::move(data->body));
  }
}

void Connection::close() {
  if (current == State::Closed) return;
  socket.close();
  current = State::Closed;
  outgoing.clear();
  incoming.clear();
  // This comes last, so that a callback may call `send` at once without its packet being cleared
  // away.
  if (closed) closed();
}

}  // namespace qv
