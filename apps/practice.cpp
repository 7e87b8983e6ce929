#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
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
#include "host/settings.h"
#include "host/signin.h"
#include "host/socket.h"
#include "player/battlecheck.h"
#include "practice/accountserver.h"
#include "practice/checkserver.h"
#include "practice/gameserver.h"

// The local servers as a program of their own: one thread for all of them, since each has little to do and
// the game server asks the account server who has signed in. With `--run` they serve as long as that program
// runs, and end with its status.
namespace {

constexpr const char* usage =
    "usage: practice [--port PORT] [--folder FOLDER] [--delay SECONDS] [--run PROGRAM [ARGUMENT...]]\n";

volatile std::sig_atomic_t stopped = 0;

struct Options {
  practice::GameServer::Options server;
  int accountPort = host::accountServerPort();
  double delay = 0;
  std::vector<char*> program;
};

Options readOptions(int count, char** words) {
  Options options;
  options.server.folder = host::writableFolder() / "practice";
  options.server.port = host::localGamePort;
  options.server.key = host::setting("session_id").value_or("0");
  for (int index = 1; index < count; ++index) {
    const std::string word = words[index];
    if (index + 1 == count) throw std::invalid_argument(word + " needs a value");
    ++index;
    if (word == "--port") {
      options.server.port = std::stoi(words[index]);
      options.accountPort = options.server.port + 1;
    } else if (word == "--folder") {
      options.server.folder = words[index];
    } else if (word == "--delay") {
      options.delay = std::stod(words[index]);
    } else if (word == "--run") {
      options.program.assign(words + index, words + count);
      options.program.push_back(nullptr);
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
    std::cout << "check " << id << ": " << (failed ? "failed" : "passed") << std::endl;
    practice::Account* account = server.accounts.find(verdict["_userid"].integer());
    if (!failed || !account) return;
    qv::Message notice("down", "down_msg");
    notice["_battle_check_fail"]["_checkid"] = id;
    server.push(account->puid(), notice);
  };
}

// The servers, once no other program serves behind that port.
struct Servers {
  explicit Servers(const Options& options) : game(options.server), logins({options.server.folder}) {
    game.mischief.delay = options.delay;
    open(options.server.port, game.start());
    open(options.accountPort, logins.start(options.accountPort));
    game.isProven = [this](const std::string& name, const std::string& token) {
      return logins.book.isProven(name, token);
    };
    const std::string address = host::setting("check_server_address").value_or("127.0.0.1");
    if (checks.start(host::checkServerPort(), address)) letWorkersCheck(game, checks);
  }
  static void open(int port, bool isOpen) {
    if (!isOpen) throw std::runtime_error("port " + std::to_string(port) + " is taken");
  }
  void poll() {
    game.poll();
    logins.poll();
    checks.poll();
  }

  practice::GameServer game;
  practice::AccountServer logins;
  practice::CheckServer checks;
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

// Opens the servers, unless another program serves already. One that starts at the same moment may be half
// way: it holds the players or a port, and soon it serves.
void openServers(std::optional<Servers>& servers, const Options& options) {
  for (int tries = 100; !servers && isFree(options.server.port); --tries) {
    try {
      servers.emplace(options);
    } catch (const std::runtime_error&) {
      if (tries == 0) throw;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
}

pid_t startProgram(const Options& options) {
  if (options.server.port != host::localGamePort) {
    // The program finds the servers behind their other doors, too.
    const std::string address = "1_Local_127.0.0.1_" + std::to_string(options.server.port) + "_1_1";
    setenv("QV_SERVERS", address.c_str(), 0);
    setenv("QV_ACCOUNT_SERVER_PORT", std::to_string(options.accountPort).c_str(), 0);
  }
  pid_t child = 0;
  if (posix_spawnp(&child, options.program[0], nullptr, nullptr, options.program.data(), environ) != 0) {
    throw std::runtime_error(std::string("cannot run ") + options.program[0]);
  }
  return child;
}

int serve(const Options& options) {
  qv::serverClock().serverTimeZone = host::zoneOffset();
  std::optional<Servers> servers;
  openServers(servers, options);
  if (!servers) {
    const std::string port = "port " + std::to_string(options.server.port) + " is taken";
    if (options.program.empty()) throw std::runtime_error(port);
    std::cerr << port << ", so the game uses the server that is there, such as that of another ./play.\n";
  }
  const pid_t child = options.program.empty() ? 0 : startProgram(options);
  DataWatch data;
  std::string trouble;
  int status = 0;
  while (!stopped) {
    data.poll();
    if (servers) {
      servers->poll();
    } else {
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
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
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
  try {
    Options options = readOptions(count, words);
    return serve(options);
  } catch (const std::invalid_argument& mistake) {
    std::cerr << mistake.what() << "\n" << usage;
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << "\n";
  }
  return EXIT_FAILURE;
}
