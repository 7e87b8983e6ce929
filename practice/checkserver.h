#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/message.h"
#include "host/socket.h"
#include "player/battlerecords.h"

namespace practice {

// The checking server of this machine: hands battles to the verification workers that connect, a few at a
// time, and hears their verdicts. A battle that was handed out and lost with its worker is handed out again.
class CheckServer {
 public:
  // Opens the door; port 0 takes any that is free. False when the port is taken.
  bool start(int port = 0);
  int port() const { return listener.port(); }
  void poll();

  // A battle to be checked; it gets a number.
  std::int64_t add(qv::Message record, qv::CheckMode mode);
  size_t waiting() const { return jobs.size(); }
  size_t workers() const { return connections.size(); }

  // Hears every verdict, a `check_result`.
  std::function<void(const qv::Message& verdict)> onVerdict;

 private:
  struct Job {
    qv::Message record;
    qv::CheckMode mode;
  };
  struct Worker {
    host::TcpSocket socket;
    std::string incoming, outgoing;
    std::vector<Job> given;
  };
  void hear(Worker& worker, const std::string& message);
  void give(Worker& worker);

  host::TcpListener listener;
  std::vector<std::unique_ptr<Worker>> connections;
  std::deque<Job> jobs;
  std::int64_t lastId = 0;
};

}  // namespace practice
