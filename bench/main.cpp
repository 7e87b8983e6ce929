/*
 * Runs the rooms named on the command line, or the whole table, and prints one line for each
 * measurement. The rooms call report for their results and expectReached for what must have
 * happened; the latter throws, and main turns that into a message and exit code 1.
 */
#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <string>
#include <vector>

#include "bench.h"
#include "check.h"
#include "host/log.h"

namespace bench {

void report(std::string_view name, double value, std::string_view unit) {
  std::printf("%s %.4g %s\n", std::string(name).c_str(), value, std::string(unit).c_str());
  // Each line leaves at once, so a reader at the other end of a pipe has it even if a later
  // measurement ends the process.
  std::fflush(stdout);
}

void expectReached(bool reached, const std::string& what) {
  if (!reached) throw std::runtime_error(what + " was not reached");
}

}  // namespace bench

namespace {

struct Room {
  std::string_view name;
  void (*measure)();
};

// Without names on the command line, the rooms run in the order of this table.
constexpr Room rooms[] = {
    {"start", bench::start},  // first, before anything is painted
    {"memory", bench::memory},
    {"core", bench::core},
    {"battle", bench::battle},
    {"worker", bench::worker},
    {"engine", bench::engine},
    {"drawing", bench::drawing},
    {"sound", bench::sound},
    {"ui", bench::ui},
    {"battle_screen", bench::battleScreen},
    {"hub", bench::hub},
    {"campaign", bench::campaign},
    {"town", bench::town},
    {"mines", bench::mines},
    {"mail", bench::mail},
    {"heroes", bench::heroes},
    {"bag", bench::bag},
    {"tasks", bench::tasks},
    {"practice", bench::practice},
};

}  // namespace

// Measures all rooms, or those that are named. With --check it holds them to their limits instead.
int main(int count, char** words) {
  host::setLogSink([](std::string_view) {});
  std::vector<std::string> wanted(words + 1, words + count);
  // The flag may stand anywhere among the names. It is taken out here, so it is not looked up as a
  // room and does not keep the list from being empty.
  const bool checks = std::erase(wanted, "--check") > 0;
  if (wanted.empty()) {
    for (const Room& room : rooms) wanted.emplace_back(room.name);
  }
  try {
    if (checks) return bench::check(words[0], wanted) ? 0 : 1;
    for (const std::string& name : wanted) {
      const auto room = std::ranges::find(rooms, name, &Room::name);
      // An unknown name ends the run here, after the rooms named before it have been measured.
      bench::expectReached(room != std::end(rooms), "a room " + name);
      room->measure();
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
