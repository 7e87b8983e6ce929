// Battles a second that the verification worker checks: the real program, over its real connection, with the
// fights that players have.
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "bench.h"
#include "host/files.h"
#include "practice/checkserver.h"
#include "support/checkrecords.h"

namespace bench {

namespace {

using qv::CheckMode;
using qv::Message;

// A worker that runs as long as this object lives.
class WorkerProcess {
 public:
  explicit WorkerProcess(const std::filesystem::path& folder) {
    // The worker is expected in the same folder as this program. The link resolves to an absolute
    // path, so the change of folder below does not affect where it is found.
    std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("worker");
    char* words[] = {program.data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    // The worker's own output is thrown away, so that it does not mix with the reports.
    posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    // The child gets the environment as it is at this moment. Whatever the worker reads from there
    // must be set before the object is made.
    bool started = posix_spawn(&process, words[0], &actions, nullptr, words, environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    // Throwing here means that the destructor never runs, so kill() is not called with the initial
    // 0, which would signal the whole process group.
    if (!started) throw std::runtime_error("cannot run " + program);
  }
  ~WorkerProcess() {
    kill(process, SIGTERM);
    // Waits until the worker has really ended, so no zombie is left and nobody uses its folder any
    // more.
    waitpid(process, nullptr, 0);
  }
  // A copy would stop and await the same process a second time.
  WorkerProcess(const WorkerProcess&) = delete;

 private:
  pid_t process = 0;
};

struct Check {
  Message record;
  CheckMode mode;
};

// Campaign, arena, crusade and raids, each with teams of five that fit.
std::vector<Check> honestChecks() {
  std::vector<Check> checks;
  for (int number = 0; number < 100; ++number) {
    constexpr std::pair<CheckMode, const char*> kinds[] = {{CheckMode::stage, "pve_check_msg"},
                                                           {CheckMode::arena, "pvp_check_msg"},
                                                           {CheckMode::tbc, "tbc_check_msg"},
                                                           {CheckMode::guild, "guild_check_msg"}};
    // The kinds take turns, so each gets 25 of the 100 checks.
    const auto [mode, type] = kinds[number % std::size(kinds)];
    Message record("bcdown", type);
    record["_userid"] = number;
    record["_rseed"] = number + 1;
    // Levels run from 10 for the first check to 79 for the last.
    const int level = 10 + number * 7 / 10;
    // Ten places give ten different heroes, because 11 shares no factor with 54. Check 0 has 1,
    // 12, 23, 34 and 45 against 2, 13, 24, 35 and 46.
    auto hero = [&](int place) { return 1 + (number * 7 + place * 11) % 54; };
    qv::addHeroes(record[mode == CheckMode::stage ? qv::FieldName("_heroes") : "_self_heroes"],
                  {hero(0), hero(1), hero(2), hero(3), hero(4)}, level);
    if (record.knows("_oppo_heroes")) {
      qv::addHeroes(record["_oppo_heroes"], {hero(5), hero(6), hero(7), hero(8), hero(9)}, level);
    }
    // Stage checks have the numbers 0, 4 and so on up to 96, which spreads them over stages 1 to
    // 250.
    if (mode == CheckMode::stage) record["_stageid"] = 1 + number * 13 / 5;
    if (mode == CheckMode::guild) record["_stageid"] = 40001 + number / 2;
    // Comes last, since the claimed end has to fit the seed, the heroes and the stage set above.
    qv::claimEnd(record, mode);
    checks.push_back({record, mode});
  }
  return checks;
}

// How many checks a second so many workers do, once they are warm.
double checksASecond(const std::vector<Check>& checks, int workers) {
  const auto folder =
      std::filesystem::temp_directory_path() / ("qv-bench-worker-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  // Where server and workers find their key.
  host::setWritableFolder(folder);
  setenv("QV_FOLDER", folder.c_str(), 1);
  practice::CheckServer server;
  server.start();
  int judged = 0, failed = 0;
  server.onVerdict = [&](const Message& verdict) {
    ++judged;
    if (verdict["_result"].integer() == qv::checkFail) ++failed;
  };
  // The port is known only once the server has started, and the workers inherit it, so this stands
  // between the two.
  setenv("QV_CHECK_SERVER_PORT", std::to_string(server.port()).c_str(), 1);
  std::vector<std::unique_ptr<WorkerProcess>> processes;
  for (int i = 0; i < workers; ++i) processes.push_back(std::make_unique<WorkerProcess>(folder));

  const int wanted = 3000 * workers;
  size_t next = 0;
  // As often as the local servers look after their connections.
  auto serveUntil = [&](int verdicts) {
    using Clock = std::chrono::steady_clock;
    const auto patience = Clock::now() + std::chrono::minutes(2);
    while (judged < verdicts) {
      expectReached(Clock::now() < patience, "the verdict on " + std::to_string(verdicts) + " battles");
      // Keeps 1000 battles waiting, so that the workers do not run dry while this thread sleeps.
      while (server.open() < 1000) {
        const Check& check = checks[next++ % checks.size()];
        // The same 100 records come round again and again, so each battle gets a copy of its own.
        server.add(check.record.copy(), check.mode);
      }
      server.poll();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  };
  serveUntil(500 * workers);
  // One poll can bring several verdicts, so the warm-up may overshoot. If it ends at 512 instead
  // of 500, one worker's measurement runs until 3512, and the rate counts only what came after
  // 512.
  const int before = judged;
  const double seconds = secondsOf([&] { serveUntil(before + wanted); });
  // The workers run inside the folder, so they must be gone before it is removed.
  processes.clear();
  std::filesystem::remove_all(folder);
  if (failed > 0) throw std::runtime_error(std::to_string(failed) + " honest battles failed their check");
  return (judged - before) / seconds;
}

}  // namespace

// Both runs use the same fights, so the two rates show how much four workers gain over one.
void worker() {
  const std::vector<Check> checks = honestChecks();
  report("worker.checks", checksASecond(checks, 1), "checks/s");
  report("worker.four_workers", checksASecond(checks, 4), "checks/s");
}

}  // namespace bench
