#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/message.h"
#include "host/device.h"
#include "host/socket.h"
#include "player/battlerecords.h"
#include "practice/clients.h"

namespace practice {

// The checking server of this machine: shares the battles that are to be checked among the verification
// workers that connect, and hears their verdicts. A battle that was lost with its worker is handed out again;
// one that never gets a verdict is given up after a few tries, as it may be what ends the workers.
//
// Workers see what others fight, and say who has cheated: they show the key "worker.key" of the writable
// folder.
class CheckServer {
 public:
  // Opens the door; port 0 takes any that is free. False when the port is taken.
  bool start(int port = 0, const std::string& address = "127.0.0.1");
  int port() const { return listener.port(); }
  void poll();
  // Says what the next call of it waits for.
  void expect(host::Waiting& waiting) const;

  // A battle to be checked; it gets a number.
  std::int64_t add(qv::Message record, qv::CheckMode mode);
  // How many battles have no verdict yet.
  size_t open() const { return jobs.size(); }
  size_t workers() const;

  // Hears every verdict, a `check_result`.
  std::function<void(const qv::Message& verdict)> onVerdict;

 private:
  struct Job {
    qv::Message record;
    qv::CheckMode mode;
    size_t size;  // in bytes
    int timesGiven = 0;
  };
  struct Worker : Connection {
    std::string incoming;
    std::deque<std::int64_t> given;  // in the order in which the worker fights them
    double lastProgress = 0;         // when it last sent a verdict, or began with what it has
    bool asks = false;
  };
  void serve(Worker& worker);
  void hear(Worker& worker, const std::string& message);
  void judge(qv::Message verdict);
  void takeBack(std::int64_t id);
  void give(Worker& worker);

  host::TcpListener listener;
  std::vector<std::unique_ptr<Worker>> connections;
  std::map<std::int64_t, Job> jobs;  // all without a verdict
  std::deque<std::int64_t> queue;    // those that no worker has, and a few that were judged late
  std::deque<std::int64_t> forged;   // too long to be handed out
  // Workers outlive a server: what they still tell of its battles must not count for those of the next one.
  std::int64_t lastId = host::KorvaxTime().time;
};

}  // namespace practice
