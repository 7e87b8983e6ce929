#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "core/datatable.h"
#include "core/time.h"
#include "host/development.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "host/log.h"
#include "host/settings.h"
#include "host/signin.h"
#include "host/socket.h"
#include "host/typed.h"
#include "player/battlecheck.h"
#include "practice/accountserver.h"
#include "practice/checkserver.h"
#include "practice/gameserver.h"
#include "practice/serverlog.h"

// The local servers as a program of their own: one thread for all of them, since each has little to do and
// the game server asks the account server who has signed in. With `--run` they serve as long as that program
// runs, and end with its status.
namespace {

constexpr const char* usage =
    "usage: practice [--port PORT] [--folder FOLDER] [--delay SECONDS] [--run PROGRAM [ARGUMENT...]]\n";

// Seconds between two looks at what the time alone brings, or a signal that came just before a wait.
constexpr double betweenLooks = 0.5;
// And at the port of another server.
constexpr double betweenLooksAtOther = 0.1;

volatile std::sig_atomic_t stopped = 0;

struct Options {
  practice::GameServer::Options server;
  int accountPort = host::accountServerPort();
  bool anyPorts = false;  // when those are taken: the program that it runs is told which
  double delay = 0;
  std::vector<char*> program;
};

Options readOptions(int count, char** words) {
  Options options;
  options.server.folder = host::writableFolder() / "practice";
  options.server.port = host::localGamePort;
  options.server.key = host::setting("session_id").value_or("0");
  bool hasPort = false;
  for (int index = 1; index < count; ++index) {
    const std::string word = words[index];
    if (index + 1 == count) throw std::invalid_argument(word + " needs a value");
    ++index;
    if (word == "--port") {
      options.server.port = host::typedNumber<int>(word, words[index], 1, host::mostPort - 1);
      options.accountPort = options.server.port + 1;
      hasPort = true;
    } else if (word == "--folder") {
      options.server.folder = words[index];
    } else if (word == "--delay") {
      options.delay = host::typedNumber<double>(word, words[index], 0, 3600);
    } else if (word == "--run") {
      options.program.assign(words + index, words + count);
      options.program.push_back(nullptr);
      options.anyPorts = !hasPort;
      break;
    } else {
      throw std::invalid_argument("unknown option " + word);
    }
  }
  return options;
}

// Won battles go to the verification workers, when any is there; a player whose battle fails is told.
void letWorkersCheck(practice::GameServer& server, practice::CheckServer& checks) {
  server.accounts.fought = [&checks](qv::CheckMode mode, const qv::Message& record) {
    if (checks.workers() > 0) checks.add(record.copy(), mode);
  };
  checks.onVerdict = [&server](const qv::Message& verdict) {
    std::int64_t id = verdict["_checkid"].integer();
    bool failed = verdict["_result"].integer() == qv::checkFail;
    host::KorvaxLog("check " + std::to_string(id) + (failed ? ": failed" : ": passed"));
    practice::Account* account = server.accounts.find(verdict["_userid"].integer());
    if (!failed || !account) return;
    qv::Message notice("down", "down_msg");
    notice["_battle_check_fail"]["_checkid"] = id;
    server.push(account->puid(), notice);
  };
}

// Tells whoever plays with the same players where their servers are.
std::filesystem::path portsFile(const Options& options) {
  return options.server.folder / "ports";
}

bool readPorts(Options& options) {
  std::ifstream file(portsFile(options));
  return bool(file >> options.server.port >> options.accountPort);
}

// The servers, once no other program has their players.
struct Servers {
  explicit Servers(Options& options)
      : game(options.server), logins({options.server.folder}), ports(portsFile(options)) {
    game.mischief.delay = options.delay;
    open(game, options.server.port, options.anyPorts);
    open(logins, options.accountPort, options.anyPorts);
    host::writeFile(ports, std::to_string(game.port()) + " " + std::to_string(logins.port()));
    game.isProven = [this](const std::string& name, const std::string& token) {
      return logins.book.isProven(name, token);
    };
    logins.passwordChanged = [this](const std::string& name) { game.signOut(name); };
    logins.isPlaying = [this](const std::string& name) { return game.accounts.find(name) != nullptr; };
    const std::string address = host::setting("check_server_address").value_or("127.0.0.1");
    const int port = host::checkServerPort();
    const bool isNamed = host::setting("check_server_address") || host::setting("check_server_port");
    if (checks.start(port, address) || (!isNamed && checks.start(0))) {
      host::keepCheckServerPort(checks.port());
      letWorkersCheck(game, checks);
    } else {
      std::cerr << "cannot wait for workers at " << address << ":" << port << ", which the settings name\n";
    }
  }
  ~Servers() {
    std::error_code ignored;
    std::filesystem::remove(ports, ignored);
  }
  template <typename Server>
  static void open(Server& server, int& port, bool orAnother) {
    if (!server.start(port) && !(orAnother && server.start(0))) {
      throw std::runtime_error("port " + std::to_string(port) + " is taken; --port takes another");
    }
    port = server.port();
  }
  void poll() {
    game.poll();
    logins.poll();
    checks.poll();
  }
  void expect(host::Waiting& waiting) const {
    game.expect(waiting);
    logins.expect(waiting);
    checks.expect(waiting);
  }

  practice::GameServer game;
  practice::AccountServer logins;
  practice::CheckServer checks;
  const std::filesystem::path ports;
};

// Developers change tables while the game runs. Prices and loot must follow here, too.
class DataWatch {
 public:
  void poll() {
    const auto now = std::chrono::steady_clock::now();
    if (now < next) return;
    next = now + std::chrono::seconds(1);
    if (!host::isDevelopment()) return;
    if (const auto latest = lastChange(); latest != known) {
      known = latest;
      qv::clearDataTable();
      host::readFilesAgain();
    }
  }

 private:
  static std::filesystem::file_time_type lastChange() {
    auto latest = std::filesystem::file_time_type::min();
    std::error_code ignored;
    // A folder may go while it is looked through.
    for (std::filesystem::recursive_directory_iterator file(host::packagedFolder(), ignored), end;
         file != end; file.increment(ignored)) {
      latest = std::max(latest, file->last_write_time(ignored));
    }
    return latest;
  }

  std::filesystem::file_time_type known = lastChange();
  std::chrono::steady_clock::time_point next;
};

bool isFree(int port) {
  return host::TcpListener().listen(port);
}

// Opens the servers, unless another program serves these players already; then the options tell where. One
// that starts at the same moment may be half way, and soon it serves.
void openServers(std::optional<Servers>& servers, Options& options) {
  for (int tries = 100; !servers; --tries) {
    try {
      servers.emplace(options);
    } catch (const practice::PlayersTaken&) {
      if (!options.program.empty() && readPorts(options) && !isFree(options.server.port)) return;
      if (tries == 0) throw;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
}

pid_t startProgram(Options& options) {
  // The program finds the servers behind whatever doors, unless a setting leads it elsewhere.
  if (!host::setting("servers")) {
    const std::string address = "1_Local_127.0.0.1_" + std::to_string(options.server.port) + "_1_1";
    setenv("QV_SERVERS", address.c_str(), 1);
  }
  if (!host::setting("account_server_ip") && !host::setting("account_server_port")) {
    setenv("QV_ACCOUNT_SERVER_PORT", std::to_string(options.accountPort).c_str(), 1);
  }
  options.anyPorts = false;
  pid_t child = 0;
  if (posix_spawnp(&child, options.program[0], nullptr, nullptr, options.program.data(), environ) != 0) {
    throw std::runtime_error(std::string("cannot run ") + options.program[0]);
  }
  return child;
}

int serve(Options options) {
  qv::serverClock().serverTimeZone = host::zoneOffset();
  std::optional<Servers> servers;
  openServers(servers, options);
  if (!servers) {
    std::cerr << "Another ./play has these players, so the game uses its server, even when that is older.\n"
                 "For a server and players of its own: QV_FOLDER=FOLDER ./play\n";
  }
  const pid_t child = options.program.empty() ? 0 : startProgram(options);
  DataWatch data;
  std::string trouble;
  int status = 0;
  while (!stopped) {
    data.poll();
    if (servers) {
      servers->poll();
    } else if (isFree(options.server.port)) {
      // When the program with the other server has ended, this one goes on, with the players as they were
      // left.
      try {
        openServers(servers, options);
      } catch (const std::runtime_error& failure) {
        if (trouble != failure.what()) std::cerr << (trouble = failure.what()) << "\n";
      }
    }
    if (child != 0 && waitpid(child, &status, WNOHANG) == child) {
      return WIFEXITED(status) ? WEXITSTATUS(status) : EXIT_FAILURE;
    }
    host::Waiting waiting(servers ? betweenLooks : betweenLooksAtOther);
    if (servers) servers->expect(waiting);
    waiting.wait();
  }
  if (child != 0) {
    kill(child, SIGTERM);
    waitpid(child, &status, 0);
  }
  return EXIT_SUCCESS;
}

}  // namespace

int main(int count, char** words) {
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = 1; });
  // The end of the program that runs beside ends the wait.
  std::signal(SIGCHLD, [](int) {});
  host::setLogSink(practice::writeServerLog);
  try {
    return serve(readOptions(count, words));
  } catch (const std::invalid_argument& mistake) {
    std::cerr << mistake.what() << "\n" << usage;
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << "\n";
  }
  return EXIT_FAILURE;
}
