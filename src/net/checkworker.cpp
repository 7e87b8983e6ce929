/*
 * Fetches battle records over a socket, fights them again and sends verdicts back. Each `step`
 * moves the work along: `receive` fills `jobs`, `doJob` takes one and puts its verdict into
 * `reports`, and `sendReports` packs the verdicts into `outgoing`. Verdicts under way are also
 * kept in `travelling` until `outgoing` has been handed over completely, and `disconnect` puts
 * them back into `reports`. `rest` is for the pauses between steps.
 */
#include "net/checkworker.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <thread>
#include <utility>

#include "battle/battlestate.h"
#include "core/debug/dump.h"
#include "core/debug/framelocals.h"
#include "core/debug/qvebug.h"
#include "core/literal.h"
#include "host/application.h"
#include "host/secrets.h"
#include "host/signin.h"
#include "net/shortframes.h"
#include "player/battlecheck.h"

namespace qv {

namespace {

// Bounds the battles that wait and also the verdicts: with this many unsent, no further battle is
// fought.
constexpr size_t queueRoom = 4096;
constexpr size_t hungerSize = 3;
constexpr double idlePause = 0.5;
constexpr double connectTime = 5;
constexpr size_t verdictsAMessage = 1000;  // so that the length fits into its two bytes

struct RecordList {
  FieldName field;
  CheckMode mode;
};
// The field in which a record arrives decides how it is checked; nothing in the record itself is
// asked for its mode.
constexpr RecordList recordLists[] = {{"_pve_msg", CheckMode::stage},
                                      {"_pvp_msg", CheckMode::arena},
                                      {"_tbc_msg", CheckMode::tbc},
                                      {"_guild_msg", CheckMode::guild},
                                      {"_excav_msg", CheckMode::excav}};

}  // namespace

// Members are set up in the order of their declaration, so the memory is measured after `engine`
// exists and the engine's initial size does not count against the limit.
CheckWorker::CheckWorker(Options options) : options(std::move(options)), memoryAtStart(host::memoryUse()) {
  std::error_code ignored;
  std::filesystem::create_directories(this->options.folder, ignored);
  provideState("battle", [this] { return battle::battleState(engine); });
  provideState("worker", [this] {
    return Value::record({{"connected", socket.state() == host::TcpSocket::State::Open},
                          {"jobs", jobs.size()},
                          {"reports", reports.size() + travelling.size()},
                          {"memory", host::memoryUse() - memoryAtStart}});
  });
}

// Both providers hold `this`, so they have to be replaced before the worker is gone.
CheckWorker::~CheckWorker() {
  provideState("battle", {});
  provideState("worker", {});
}

void CheckWorker::print(const std::string& line) const {
  if (options.print) options.print(line);
}

bool CheckWorker::connect() {
  if (socket.state() == host::TcpSocket::State::Open) return true;
  print("trying to connect ... ");
  const int port = options.check_server_port;
  socket.connect(options.check_server_ip, port > 0 ? port : host::keptCheckServerPort());
  if (socket.poll(connectTime) != host::TcpSocket::State::Open) {
    // A try that is still pending is given up too, so that the next one starts afresh.
    socket.close();
    print("connect failed");
    return false;
  }
  print("connectted success");
  return true;
}

// What was on its way may not have arrived: those verdicts go out again.
void CheckWorker::disconnect(const std::string& why) {
  print(why);
  socket.close();
  incoming.clear();
  outgoing.clear();
  // They go in front, ahead of newer verdicts. The server may get one twice, but none is lost with
  // the connection.
  reports.insert(reports.begin(), travelling.begin(), travelling.end());
  travelling.clear();
  request_sent = false;
}

int CheckWorker::receive() {
  if (!connect()) return 0;
  int total = 0;
  while (jobs.size() < queueRoom) {
    auto received = socket.receive(incoming);
    // Whole messages are used up before more is read. When the queue is full, the rest stays in
    // `incoming` for a later step.
    while (jobs.size() < queueRoom) {
      auto frame = takeShortFrame(incoming);
      if (!frame) break;
      auto check = Message::receive("bcdown", "battlecheck", *frame);
      if (!check) {
        QVDebug("Pb parse failed. Proto mismatch?");
        disconnect("connection dropped");
        return total;
      }
      isKnown = true;
      total += takeRecords(*check);
    }
    if (received == host::TcpSocket::Received::Closed) {
      disconnect("connection closed");
      // `isKnown` is set by the first readable message, so a server that hangs up before it may
      // have refused the key.
      if (!isKnown) print("if this goes on, worker.key here is not that of the server");
      break;
    }
    if (received == host::TcpSocket::Received::Nothing) break;
  }
  return total;
}

// Counts the records that found no room as well, since the caller checks for room only before a
// message. If 4090 jobs wait and 10 records come, 6 are queued, 4 are dropped and the answer is
// 10.
int CheckWorker::takeRecords(const Message& check) {
  int count = 0;
  for (const RecordList& list : recordLists) {
    for (const Message& record : check[list.field].records()) {
      ++count;
      if (jobs.size() < queueRoom) {
        jobs.push_back({record.copy(), list.mode});
      } else {
        QVDebug("Push to full queue!");
      }
    }
  }
  return count;
}

long CheckWorker::checkMemoryUsage() const {
  long used = host::memoryUse() - memoryAtStart;
  if (used > options.memoryLimit) throw std::bad_alloc();
  return used;
}

void CheckWorker::doJob(Job& job) {
  const FrameLocals locals([&] {
    return Value::record({{"mode", checkModeName(job.mode)}, {"record", job.record.value()}});
  });
  BattleVerdict verdict;
  try {
    verdict = checkBattle(engine, job.record, job.mode, [this] { checkMemoryUsage(); });
  } catch (const std::bad_alloc&) {
    // `std::bad_alloc` is a `std::exception` too. Without this clause the next one would treat a
    // full memory as a battle that cannot be fought, and the worker would carry on.
    throw;
  } catch (const std::exception& failure) {
    QVDebug("check " + std::to_string(job.record["_checkid"].integer()) + ": " + failure.what());
    keep(job, false);
    // Returning here skips `report`, so the server hears nothing of this battle.
    return;
  }
  print(checkLine(job.record, job.mode, verdict));
  report(job, verdict.result, verdict.tooFast);
  if (verdict.result == checkFail) keep(job, true);
}

// Whoever cheats does so without end, and the newest checks tell as much as all.
void CheckWorker::makeRoom() const {
  constexpr size_t most = 200;  // files, two a check
  std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> kept;
  std::error_code ignored;
  for (const auto& file : std::filesystem::directory_iterator(options.folder, ignored)) {
    const std::string name = file.path().filename();
    if (name.ends_with("msg.txt") || name.ends_with(".bclog"))
      kept.emplace_back(file.last_write_time(ignored), file.path());
  }
  // The newest come first, and everything from index 200 on is deleted: of 203 files the three
  // oldest go. `keep` calls this before it writes, so its own files come on top until the next
  // call.
  std::ranges::sort(kept, std::greater());
  for (size_t oldest = most; oldest < kept.size(); ++oldest)
    std::filesystem::remove(kept[oldest].second, ignored);
}

void CheckWorker::keep(const Job& job, bool withLog) {
  makeRoom();
  std::string id = std::to_string(job.record["_checkid"].integer());
  std::string mode = checkModeName(job.mode);
  // `makeRoom` knows the files by their endings, so a new ending here has to be added there.
  std::ofstream(options.folder / (mode + id + "msg.txt")) << serialize(job.record.value());
  if (!withLog) return;
  // Battles run without their log, which is slow; this one is fought once more for it.
  battle::BattleEngine again(engine.tables);
  // A separate engine leaves the worker's own, which the "battle" dump shows, as the check left
  // it.
  again.do_battle_log = true;
  Message record = job.record.copy();
  checkBattle(again, record, job.mode);
  std::ofstream(options.folder / (mode + "_" + id + ".bclog")) << again.battleLog;
}

void CheckWorker::report(const Job& job, int result, bool tooFast) {
  Message verdict("bcup", "check_result");
  verdict["_checkid"] = job.record["_checkid"].integer();
  verdict["_userid"] = job.record["_userid"].integer();
  verdict["_result"] = result;
  verdict["_is_plugin"] = tooFast ? 1 : 0;
  reports.push_back(verdict);
}

// What every message to the server begins as.
Message CheckWorker::greeting() {
  Message reply("bcup", "battlecheck_reply");
  reply["_key"] = host::sharedSecret("worker.key");
  return reply;
}

// All verdicts that wait, in messages that are not too long.
void CheckWorker::sendReports() {
  if (reports.empty() || socket.state() != host::TcpSocket::State::Open) return;
  // 2500 verdicts become three messages of 1000, 1000 and 500, each with its own key.
  while (!reports.empty()) {
    Message reply = greeting();
    for (size_t i = 0; i < verdictsAMessage && !reports.empty(); ++i) {
      reply["_result"].add(reports.front());
      travelling.push_back(reports.front());
      reports.pop_front();
    }
    outgoing += packShortFrame(reply.serialize());
  }
  flush();
}

void CheckWorker::askForWork() {
  if (socket.state() != host::TcpSocket::State::Open) return;
  // A greeting without verdicts is what asks for work. `request_sent` then holds back further
  // requests until records arrive, unless the worker has run idle.
  outgoing += packShortFrame(greeting().serialize());
  request_sent = true;
  flush();
}

void CheckWorker::flush() {
  if (outgoing.empty()) return;
  outgoing.erase(0, socket.send(outgoing));
  if (socket.state() != host::TcpSocket::State::Open) return disconnect("Send report failed|connection lost");
  // Nothing notes which verdicts the sent bytes belong to, so they are let go only once all bytes
  // are out.
  if (outgoing.empty()) travelling.clear();
}

bool CheckWorker::step() {
  // The only place that connects: whoever is turned away rests before the next step.
  if (receive() > 0) request_sent = false;
  flush();
  // Judged before the battle below, so a step that fights the last job does not count as idle.
  bool idle = jobs.empty() && reports.empty();
  if (!jobs.empty() && reports.size() < queueRoom) {
    Job job = std::move(jobs.front());
    jobs.pop_front();
    doJob(job);
    print("Memory usage: " + std::to_string(checkMemoryUsage()) + " kb");
  }
  // With three jobs waiting, the battle above leaves two, and more work is asked for while those
  // are still to be fought.
  bool hungry = idle || (jobs.size() < hungerSize && !request_sent);
  // Verdicts gather while enough jobs are left. They go out before a request for work, after the
  // last battle, or when their queue is full.
  if (hungry || jobs.empty() || reports.size() >= queueRoom) sendReports();
  if (hungry) askForWork();
  // Without its server the worker has work only as long as battles are left.
  return !jobs.empty() || (!idle && socket.state() == host::TcpSocket::State::Open);
}

void CheckWorker::rest() const {
  if (socket.state() == host::TcpSocket::State::Open) {
    // Returns early when something arrives. Without a connection there is nothing to listen to,
    // and the plain sleep spaces out the attempts to connect.
    socket.readable(idlePause);
  } else {
    std::this_thread::sleep_for(std::chrono::duration<double>(idlePause));
  }
}

}  // namespace qv
