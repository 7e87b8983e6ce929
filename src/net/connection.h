#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "host/socket.h"
#include "net/frames.h"

namespace qv {

// The game server that the sign-in screen has chosen. The one on which the player is signed in is
// `session().server`.
struct GameServer {
  std::string ip;  // "" until one is chosen
  int port = 0;
  std::string id;
};
GameServer& gameServer();

// The client's one connection to the game server: frames, the login at the proxy that opens it, and the
// heartbeat that keeps it. It opens by itself when something is sent. Nothing here waits; `poll` moves it on
// once a frame. What the frames mean is the business of whoever set the callbacks.
class Connection {
 public:
  enum class State { Closed, Connecting, Open };

  // Queues a packet. The connection opens when it is closed, and everything goes out in order after the login
  // at the proxy.
  void send(std::string packet);

  // Moves sending and receiving on and reads at most one frame.
  void poll();

  // Drops the connection and all that waits to go out. The next `send` opens a new one.
  void close();

  State state() const { return current; }
  bool hasSentAll() const { return current == State::Open && outgoing.empty(); }

  // Gives the packet that logs in at the proxy, when it goes out.
  std::function<std::string()> login;
  std::function<void()> connected;            // a connect completed
  std::function<void(std::string)> received;  // the enciphered body of a server-data frame
  std::function<void(int code)> refused;      // the server closed the connection with an error code
  std::function<void()> sendingFailed;        // the connection broke under something that was sent
  std::function<void()> closed;               // after every close

 private:
  void open();
  void flush();
  void beat();
  void receive();

  host::TcpSocket socket;
  State current = State::Closed;
  std::string outgoing;
  frames::FrameBuffer incoming;
  std::int64_t lastTry = 0;  // to connect; a refused one is repeated every second
  std::int64_t lastReceipt = 0;
  // The heartbeat runs from the first login at a proxy on, through every later connection.
  std::optional<std::int64_t> nextPing;
};

}  // namespace qv
