#include "practice/checkserver.h"

#include <algorithm>
#include <utility>

#include "host/log.h"
#include "host/protect.h"
#include "host/secrets.h"
#include "net/shortframes.h"
#include "player/battlecheck.h"

namespace practice {

namespace {

constexpr size_t recordsAtOnce = 64;
constexpr int mostTries = 3;
// A full batch takes a few seconds. Whoever is this long without a verdict hangs, or could not fight the last
// ones.
constexpr double mostSecondsWithoutVerdict = 60;
// Workers ask for work at once, and then every half second.
constexpr double longestSilence = 10;
constexpr size_t mostWorkers = 64;
// Around each record in a message: its field and its length.
constexpr size_t wrapping = 6;

qv::FieldName listOf(qv::CheckMode mode) {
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
      break;
  }
  return "_excav_msg";
}

}  // namespace

bool CheckServer::start(int port, const std::string& address) {
  return listener.listen(port, address);
}

size_t CheckServer::workers() const {
  return static_cast<size_t>(std::ranges::count(connections, Connection::Standing::Known, &Worker::standing));
}

std::int64_t CheckServer::add(qv::Message record, qv::CheckMode mode) {
  record["_checkid"] = ++lastId;
  size_t size = record.serialize().size() + wrapping;
  jobs.insert({lastId, {std::move(record), mode, size}});
  // No honest fight comes near that length.
  (size > qv::shortFrameRoom ? forged : queue).push_back(lastId);
  return lastId;
}

void CheckServer::poll() {
  for (std::int64_t id : std::exchange(forged, {})) {
    qv::Message verdict("bcup", "check_result");
    verdict["_checkid"] = id;
    verdict["_result"] = qv::checkFail;
    judge(verdict);
  }
  serveClients(
      connections, [this](Worker& worker) { serve(worker); },
      [this](Worker& worker) {
        for (std::int64_t id : worker.given) takeBack(id);
      });
  letIn(listener, connections, mostWorkers);
}

void CheckServer::expect(host::Waiting& waiting) const {
  practice::expect(listener, connections, mostWorkers, waiting);
}

void CheckServer::serve(Worker& worker) {
  worker.socket.receive(worker.incoming);
  while (auto message = worker.isOpen() ? qv::takeShortFrame(worker.incoming) : std::nullopt)
    hear(worker, *message);
  if (!worker.isOpen()) return;
  if (!worker.given.empty() && secondsSince(worker.lastProgress) > mostSecondsWithoutVerdict)
    return worker.socket.close();
  if (worker.given.empty() && worker.isSilentFor(longestSilence)) return worker.socket.close();
  if (worker.asks) give(worker);
  if (!worker.outgoing.empty()) worker.outgoing.erase(0, worker.socket.send(worker.outgoing));
}

void CheckServer::hear(Worker& worker, const std::string& message) {
  auto reply = qv::Message::receive("bcup", "battlecheck_reply", message);
  const auto hasKey = [&] {
    return host::isSameSecret((*reply)["_key"].text(), host::sharedSecret("worker.key"));
  };
  // The key lies on the disk, so it is asked for once.
  if (!reply || (worker.standing == Connection::Standing::Stranger && !hasKey()))
    return worker.socket.close();
  worker.standing = Connection::Standing::Known;
  worker.lastHeard = host::KorvaxTime().million;
  const std::vector<qv::Message> verdicts = (*reply)["_result"].records();
  if (verdicts.empty()) worker.asks = true;
  if (!verdicts.empty()) worker.lastProgress = worker.lastHeard;
  for (const qv::Message& verdict : verdicts) {
    judge(verdict);
    // Verdicts come in the order of the battles: those before it could not be fought.
    auto judged = std::find(worker.given.begin(), worker.given.end(), verdict["_checkid"].integer());
    if (judged == worker.given.end()) continue;
    std::for_each(worker.given.begin(), judged, [&](std::int64_t id) { takeBack(id); });
    worker.given.erase(worker.given.begin(), judged + 1);
  }
}

// A worker that lost its connection goes on with what it has, so a battle may be judged twice; the first
// verdict counts.
void CheckServer::judge(qv::Message verdict) {
  const auto job = jobs.find(verdict["_checkid"].integer());
  if (job == jobs.end()) return;
  verdict["_userid"] = job->second.record["_userid"].integer();
  jobs.erase(job);
  if (onVerdict) host::protect([&] { onVerdict(verdict); });
}

void CheckServer::takeBack(std::int64_t id) {
  auto job = jobs.find(id);
  if (job == jobs.end()) return;
  if (job->second.timesGiven < mostTries) {
    queue.push_back(id);
  } else {
    host::KorvaxLog("check " + std::to_string(id) + " got no verdict");
    jobs.erase(job);
  }
}

// Each worker gets its share of what waits, as much as fits into one message. A battle that came back without
// a verdict goes out alone: if it ends this worker, too, no other battle is blamed for it.
void CheckServer::give(Worker& worker) {
  const size_t share = std::clamp<size_t>(queue.size() / workers(), 1, recordsAtOnce);
  qv::Message check("bcdown", "battlecheck");
  std::vector<std::pair<qv::CheckMode, std::int64_t>> batch;
  for (size_t room = qv::shortFrameRoom; !queue.empty() && batch.size() < share; queue.pop_front()) {
    auto found = jobs.find(queue.front());
    if (found == jobs.end()) continue;
    Job& job = found->second;
    if (job.size > room || (job.timesGiven > 0 && !batch.empty())) break;
    room -= job.size;
    ++job.timesGiven;
    check[listOf(job.mode)].add(job.record);
    batch.emplace_back(job.mode, found->first);
    if (job.timesGiven > 1) room = 0;
  }
  if (batch.empty()) return;
  // The worker fights them mode by mode.
  std::stable_sort(batch.begin(), batch.end(), [](auto& a, auto& b) { return a.first < b.first; });
  if (worker.given.empty()) worker.lastProgress = host::KorvaxTime().million;
  for (const auto& [mode, id] : batch) worker.given.push_back(id);
  worker.asks = false;
  worker.outgoing += qv::packShortFrame(check.serialize());
}

}  // namespace practice
