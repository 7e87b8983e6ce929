#pragma once

#include <poll.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// TCP connections that never make the caller wait, unless it says how long.
namespace host {

// One end of a TCP connection. Bytes come and go in whatever portions the network likes, so callers keep what
// is left over.
class TcpSocket {
 public:
  enum class State { Closed, Connecting, Open, Failed };

  TcpSocket() = default;
  ~TcpSocket() { close(); }
  TcpSocket(TcpSocket&& other) noexcept;
  TcpSocket& operator=(TcpSocket&& other) noexcept;

  // Starts to connect; a connection that stood before is closed. The address is a number or a name.
  void connect(const std::string& address, int port);

  // How the connection stands. While it is Connecting, waits up to `seconds` for the outcome.
  State poll(double seconds = 0);
  State state() const { return current; }

  // True when there is something to read or the peer has closed, within `seconds`.
  bool readable(double seconds = 0) const;

  // Adds what has arrived to the end of `buffer`, at most `limit` bytes.
  enum class Received { Bytes, Nothing, Closed };
  Received receive(std::string& buffer, size_t limit = 65536);

  // Sends as much as goes out now and says how much that was; a broken connection is closed and gives 0.
  size_t send(std::string_view bytes);

  void close();

 private:
  friend class TcpListener;
  friend class Waiting;
  struct Lookup;

  void open(const Lookup& found);
  bool wait(short events, double seconds) const;

  int handle = -1;
  State current = State::Closed;
  std::shared_ptr<Lookup> lookup;
};

// A door through which the local servers let their clients in: those of this machine, unless it opens at
// another of its addresses.
class TcpListener {
 public:
  TcpListener() = default;
  ~TcpListener() { close(); }
  TcpListener(const TcpListener&) = delete;
  TcpListener& operator=(const TcpListener&) = delete;

  // Opens the door; port 0 takes any that is free. False when the port is taken.
  bool listen(int port, const std::string& address = "127.0.0.1");
  int port() const { return openPort; }

  // The next client that waits, or a closed socket when there is none.
  TcpSocket accept();

  void close();

 private:
  friend class Waiting;

  int handle = -1;
  int openPort = 0;
  bool isStuck = false;  // the process has no handle left for another client
};

// A wait for several sockets at once, which ends with the first of them, with a signal, or when the time is
// up.
class Waiting {
 public:
  explicit Waiting(double seconds) : seconds(seconds) {}

  void noLongerThan(double limit);
  void forBytes(const TcpSocket& socket) { entries.push_back({socket.handle, POLLIN, 0}); }
  // To send more.
  void forRoom(const TcpSocket& socket) { entries.push_back({socket.handle, POLLOUT, 0}); }
  void forClients(const TcpListener& door);
  // False when nothing has come.
  bool wait();

 private:
  double seconds;
  std::vector<pollfd> entries;
};

}  // namespace host
