#include "practice/checkserver.h"

#include <algorithm>

#include "net/checkworker.h"

namespace practice {

namespace {

constexpr size_t recordsAtOnce = 8;

const char* listOf(qv::CheckMode mode) {
  switch (mode) {
    case qv::CheckMode::stage:
      return "_pve_msg";
    case qv::CheckMode::arena:
      return "_pvp_msg";
    case qv::CheckMode::tbc:
      return "_tbc_msg";
    case qv::CheckMode::guild:
      return "_guild_msg";
    case qv::CheckMode::excav:
      return "_excav_msg";
  }
  return "";
}

}  // namespace

bool CheckServer::start(int port) {
  return listener.listen(port);
}

std::int64_t CheckServer::add(qv::Message record, qv::CheckMode mode) {
  record["_checkid"] = ++lastId;
  jobs.push_back({std::move(record), mode});
  return lastId;
}

void CheckServer::poll() {
  while (true) {
    host::TcpSocket socket = listener.accept();
    if (socket.state() != host::TcpSocket::State::Open) break;
    connections.push_back(std::make_unique<Worker>());
    connections.back()->socket = std::move(socket);
  }
  for (auto& worker : connections) {
    auto received = worker->socket.receive(worker->incoming);
    while (auto message = qv::takeCheckFrame(worker->incoming)) hear(*worker, *message);
    if (!worker->outgoing.empty()) worker->outgoing.erase(0, worker->socket.send(worker->outgoing));
    if (received == host::TcpSocket::Received::Closed) worker->socket.close();
  }
  std::erase_if(connections, [&](const std::unique_ptr<Worker>& worker) {
    if (worker->socket.state() == host::TcpSocket::State::Open) return false;
    jobs.insert(jobs.begin(), worker->given.begin(), worker->given.end());
    return true;
  });
}

void CheckServer::hear(Worker& worker, const std::string& message) {
  auto reply = qv::Message::parse("bcup", "battlecheck_reply", message);
  if (!reply) return worker.socket.close();
  for (const qv::Message& verdict : (*reply)["_result"].records()) {
    std::int64_t id = verdict["_checkid"].integer();
    // Verdicts come in the order of the battles; one that got none could not be fought.
    auto judged = std::find_if(worker.given.begin(), worker.given.end(),
                               [&](const Job& job) { return job.record["_checkid"].integer() == id; });
    if (judged == worker.given.end()) continue;
    worker.given.erase(worker.given.begin(), judged + 1);
    if (onVerdict) onVerdict(verdict);
  }
  if ((*reply)["_result"].size() == 0) give(worker);
}

void CheckServer::give(Worker& worker) {
  if (jobs.empty()) return;
  qv::Message check("bcdown", "battlecheck");
  for (size_t i = 0; i < recordsAtOnce && !jobs.empty(); ++i) {
    check[listOf(jobs.front().mode)].add(jobs.front().record);
    worker.given.push_back(std::move(jobs.front()));
    jobs.pop_front();
  }
  worker.outgoing += qv::packCheckFrame(check.serialize());
}

}  // namespace practice
