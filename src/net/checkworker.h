#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "battle/engine.h"
#include "core/message.h"
#include "host/socket.h"
#include "player/battlerecords.h"

namespace qv {

// Takes battles from the checking server, fights them again and answers with a verdict on each. It keeps one
// connection and opens it anew when it breaks; verdicts wait meanwhile. A message without
// verdicts asks for work, and goes out while a few battles are still left, so that more of them arrive in
// time. A dump tells of its queues, of the battle as it stands, and of the record whose check has failed it.
//
// Of a battle that failed its check, the record and the battle log are kept in a folder, and of one that
// cannot be fought the record; that one gets no verdict. The newest hundred stay.
class CheckWorker {
 public:
  struct Options {
    std::string check_server_ip = "127.0.0.1";
    int check_server_port = 0;  // 0 for wherever the local one is
    std::filesystem::path folder = "bclog";
    std::function<void(const std::string& line)> print;
    // In kilobytes, what the battles may hold beyond what the worker held at its start.
    long memoryLimit = 30720;
  };
  explicit CheckWorker(Options options);
  ~CheckWorker();

  // One round: reads what has come, fights one battle, sends verdicts, asks for work. False when there was
  // nothing to do. Throws when the battles hold too much memory.
  bool step();

  // Waits for half a second, or until the server sends something.
  void rest() const;

 private:
  struct Job {
    Message record;
    CheckMode mode;
  };

  bool connect();
  void disconnect(const std::string& why);
  // Answers how many records came.
  int receive();
  int takeRecords(const Message& check);
  void doJob(Job& job);
  void makeRoom() const;
  void keep(const Job& job, bool withLog);
  void report(const Job& job, int result, bool tooFast);
  static Message greeting();
  void sendReports();
  void askForWork();
  void flush();
  // Answers how many kilobytes the battles hold.
  long checkMemoryUsage() const;
  void print(const std::string& line) const;

  Options options;
  host::TcpSocket socket;
  std::string incoming, outgoing;
  std::deque<Job> jobs;
  std::deque<Message> reports;
  std::vector<Message> travelling;  // verdicts in `outgoing`
  battle::BattleEngine engine;
  long memoryAtStart;
  bool request_sent = false;
  bool isKnown = false;  // to the server, which has given him work
};

}  // namespace qv
