#include <cstdio>
#include <string>

#include "bench.h"
#include "host/log.h"

namespace bench {

void report(std::string_view name, double value, std::string_view unit) {
  std::printf("%s %.4g %s\n", std::string(name).c_str(), value, std::string(unit).c_str());
  std::fflush(stdout);
}

}  // namespace bench

namespace {

struct Room {
  std::string_view name;
  void (*measure)();
};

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

// Measures all rooms, or those that are named.
int main(int count, char** names) {
  host::setLogSink([](std::string_view) {});
  for (const Room& room : rooms) {
    bool wanted = count < 2;
    for (int i = 1; i < count; i++) wanted = wanted || room.name == names[i];
    if (wanted) room.measure();
  }
}
