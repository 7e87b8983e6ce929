/*
 * Runs TCP connections over sockets that do not block. `connect` opens a numeric address at once
 * and gives a name to a `Lookup` thread; `poll` then collects the address, opens the socket and
 * waits for the outcome. `send` and `receive` work only while the state is Open, and close the
 * socket on errors that are more than "not now". `TcpListener` hands out sockets that are already
 * Open, and `Waiting` gathers handles for one system call.
 */
#include "host/socket.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <thread>
#include <utility>

namespace host {

// The address behind a name, looked up on a thread of its own, since the system's look-up makes its caller
// wait. The thread may outlive the socket that asked.
struct TcpSocket::Lookup {
  // Guards the fields below, which the thread writes and `TcpSocket::poll` reads.
  std::mutex guard;
  std::condition_variable finished;
  bool done = false;
  bool found = false;
  sockaddr_storage address{};
  socklen_t length = 0;

  void run(const std::string& name, int port, int flags) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = flags;
    addrinfo* answer = nullptr;
    bool success = getaddrinfo(name.c_str(), std::to_string(port).c_str(), &wanted, &answer) == 0;
    // Taken only after the look-up: if it were held during `getaddrinfo`, `poll` could not return
    // when its time is up.
    std::lock_guard lock(guard);
    if (success) {
      std::memcpy(&address, answer->ai_addr, answer->ai_addrlen);
      length = answer->ai_addrlen;
      freeaddrinfo(answer);
    }
    found = success;
    done = true;
    finished.notify_all();
  }
};

// The other socket is left with -1 and Closed, so its destructor does not close the handle that
// moved here.
TcpSocket::TcpSocket(TcpSocket&& other) noexcept
    : handle(std::exchange(other.handle, -1)),
      current(std::exchange(other.current, State::Closed)),
      lookup(std::move(other.lookup)) {}

TcpSocket& TcpSocket::operator=(TcpSocket&& other) noexcept {
  if (this == &other) return *this;
  close();
  handle = std::exchange(other.handle, -1);
  current = std::exchange(other.current, State::Closed);
  lookup = std::move(other.lookup);
  return *this;
}

void TcpSocket::connect(const std::string& address, int port) {
  close();
  current = State::Connecting;
  auto search = std::make_shared<Lookup>();
  // With AI_NUMERICHOST a name fails at once and no name server is asked, so this may run on the
  // caller's thread.
  search->run(address, port, AI_NUMERICHOST | AI_NUMERICSERV);
  if (search->found) {
    open(*search);
    return;
  }
  // The first try has set this to true. It must be undone before the thread starts, or `poll`
  // would take that failure for the answer.
  search->done = false;
  lookup = search;
  // The thread has its own share of the look-up and copies of the arguments, so the socket may be
  // closed or destroyed meanwhile.
  std::thread([search, address, port] { search->run(address, port, AI_NUMERICSERV); }).detach();
}

void TcpSocket::open(const Lookup& found) {
  handle = ::socket(found.address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (handle < 0) {
    current = State::Failed;
    return;
  }
  int on = 1;
  setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  // EINPROGRESS is the usual answer of a socket that does not block, and after EINTR the
  // connection is still being made. In both cases the state stays Connecting.
  if (::connect(handle, reinterpret_cast<const sockaddr*>(&found.address), found.length) == 0) {
    current = State::Open;
  } else if (errno != EINPROGRESS && errno != EINTR) {
    close();
    current = State::Failed;
  }
}

TcpSocket::State TcpSocket::poll(double seconds) {
  if (current != State::Connecting) return current;
  if (lookup) {
    auto start = std::chrono::steady_clock::now();
    {
      std::unique_lock lock(lookup->guard);
      if (!lookup->finished.wait_for(lock, std::chrono::duration<double>(seconds),
                                     [&] { return lookup->done; })) {
        return current;
      }
    }
    // Taken out of the member, so that the next `poll` does not wait for it again, and so that it
    // survives `open`, which may call `close`.
    auto search = std::move(lookup);
    if (!search->found) return current = State::Failed;
    open(*search);
    // Both waits share one limit: of 2 seconds, a look-up of 0.5 leaves 1.5. A result below zero
    // counts as 0 in `Waiting::wait`.
    seconds -= std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    if (current != State::Connecting) return current;
  }
  if (!wait(POLLOUT, seconds)) return current;
  // The socket can be written to as soon as the attempt has ended, well or badly; SO_ERROR tells
  // which.
  int problem = 0;
  socklen_t size = sizeof problem;
  getsockopt(handle, SOL_SOCKET, SO_ERROR, &problem, &size);
  if (problem == 0) return current = State::Open;
  close();
  return current = State::Failed;
}

bool TcpSocket::wait(short events, double seconds) const {
  if (handle < 0) return false;
  Waiting waiting(seconds);
  events == POLLIN ? waiting.forBytes(*this) : waiting.forRoom(*this);
  return waiting.wait();
}

bool TcpSocket::readable(double seconds) const {
  return current == State::Open && wait(POLLIN, seconds);
}

TcpSocket::Received TcpSocket::receive(std::string& buffer, size_t limit) {
  if (current != State::Open) return current == State::Connecting ? Received::Nothing : Received::Closed;
  size_t before = buffer.size();
  // `recv` writes straight into the buffer, which is then cut to what came: with 10 bytes held, a
  // limit of 100 and 30 received, it grows to 110 and shrinks to 40.
  buffer.resize(before + limit);
  ssize_t count = ::recv(handle, buffer.data() + before, limit, 0);
  // Kept at once, since later calls may change errno.
  int problem = errno;
  buffer.resize(before + static_cast<size_t>(std::max<ssize_t>(count, 0)));
  if (count > 0) return Received::Bytes;
  if (count < 0 && (problem == EAGAIN || problem == EWOULDBLOCK || problem == EINTR))
    return Received::Nothing;
  // Reached when the peer has ended the connection (a count of 0) or on a real error.
  close();
  return Received::Closed;
}

size_t TcpSocket::send(std::string_view bytes) {
  if (current != State::Open || bytes.empty()) return 0;
  // Without MSG_NOSIGNAL, writing to a connection that the peer has closed would raise SIGPIPE,
  // which by default ends the process.
  ssize_t count = ::send(handle, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  if (count >= 0) return static_cast<size_t>(count);
  if (errno != EAGAIN && errno != EWOULDBLOCK && errno != EINTR) close();
  return 0;
}

void TcpSocket::close() {
  if (handle >= 0) ::close(handle);
  handle = -1;
  lookup.reset();
  current = State::Closed;
}

bool TcpListener::listen(int port, const std::string& at) {
  close();
  handle = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  int on = 1;
  setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(port));
  socklen_t length = sizeof address;
  auto* where = reinterpret_cast<sockaddr*>(&address);
  if (handle < 0 || inet_pton(AF_INET, at.c_str(), &address.sin_addr) != 1 ||
      ::bind(handle, where, length) != 0 || ::listen(handle, SOMAXCONN) != 0) {
    close();
    return false;
  }
  // For port 0 the system has chosen one, and this is how it becomes known.
  getsockname(handle, where, &length);
  openPort = ntohs(address.sin_port);
  return true;
}

TcpSocket TcpListener::accept() {
  TcpSocket client;
  if (handle < 0) return client;
  client.handle = ::accept4(handle, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  // Such a client stays in the queue. Only another `accept` clears the mark, so callers must keep
  // trying even though `forClients` leaves the door out.
  isStuck = client.handle < 0 && (errno == EMFILE || errno == ENFILE);
  if (client.handle < 0) return client;
  int on = 1;
  setsockopt(client.handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  client.current = TcpSocket::State::Open;
  return client;
}

void TcpListener::close() {
  if (handle >= 0) ::close(handle);
  handle = -1;
  openPort = 0;
}

void Waiting::noLongerThan(double limit) {
  seconds = std::min(seconds, limit);
}

void Waiting::forClients(const TcpListener& door) {
  // Somebody may stand at a door that nobody can pass: that would end every wait at once.
  if (!door.isStuck) entries.push_back({door.handle, POLLIN, 0});
}

bool Waiting::wait() {
  // Rounded up, so that 0.0004 seconds wait 1 millisecond and not none. A negative time becomes 0,
  // since the system would wait for ever. A signal gives -1, hence false.
  return ::poll(entries.data(), entries.size(), static_cast<int>(std::ceil(std::max(seconds, 0.0) * 1000))) >
         0;
}

}  // namespace host
