#include <cstdlib>
#include <iostream>
#include <new>
#include <string_view>

#include "core/debug/dump.h"
#include "core/debug/qvebug.h"
#include "host/device.h"
#include "host/files.h"
#include "host/settings.h"
#include "host/signin.h"
#include "net/checkworker.h"
#include "player/battlecheck.h"

namespace {

// Fights a battle again that was kept because it had failed its check, and writes what happened in it to
// "log_bc.log".
int fightAgain(const char* path) {
  qv::KeptCheck check = qv::readKeptCheck(path);
  qv::battle::BattleEngine engine;
  engine.do_battle_log = true;
  const qv::BattleVerdict verdict = qv::checkBattle(engine, check.record, check.mode);
  std::cout << qv::checkLine(check.record, check.mode, verdict) << std::endl;
  return host::writeFile("log_bc.log", engine.battleLog) ? EXIT_SUCCESS : EXIT_FAILURE;
}

// Ends only when something is wrong. Whoever looks after the worker starts it again.
int work() {
  qv::CheckWorker::Options options;
  options.check_server_ip = host::setting("check_server_ip").value_or("127.0.0.1");
  options.print = [](const std::string& line) { std::cout << line << std::endl; };
  host::checkServerPort();  // throws at once when the setting is wrong
  qv::CheckWorker worker(options);
  try {
    while (true) {
      if (!worker.step()) worker.rest();
    }
  } catch (const std::bad_alloc&) {
    std::cout << "memory limit exceeded" << std::endl;
    qv::qvdebug::dump(options.folder);
  } catch (const std::exception& failure) {
    qv::QVDebug(failure.what());
    qv::qvdebug::dump(options.folder);
  }
  return EXIT_FAILURE;
}

}  // namespace

// The verification worker: fights the battles that the checking server hands out again, until it is stopped.
// The settings check_server_ip and check_server_port say where that server is.
//
//   build/worker [--check RECORD]
int main(int count, char** words) {
  host::device().QVFLAGSVR = true;
  if (count > 1 && (count != 3 || words[1] != std::string_view("--check"))) {
    std::cerr << "usage: worker [--check RECORD]" << std::endl;
    return EXIT_FAILURE;
  }
  try {
    return count > 1 ? fightAgain(words[2]) : work();
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << std::endl;
    return EXIT_FAILURE;
  }
}
