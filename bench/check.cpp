#include "check.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace bench {

namespace {

// `NAME < VALUE` or `NAME > VALUE`; a name that begins with "*" stands for all that end like it.
struct Limit {
  std::string name;
  char sign = '<';
  double value = 0;

  bool isFor(const std::string& measured) const {
    return name.starts_with('*') ? measured.ends_with(name.substr(1)) : measured == name;
  }
  bool holds(double measured) const { return sign == '<' ? measured < value : measured > value; }
};

std::vector<Limit> readLimits() {
  std::ifstream file("bench/limits.txt");
  std::vector<Limit> limits;
  for (std::string line; std::getline(file, line);) {
    if (line.empty() || line.starts_with('#')) continue;
    Limit limit;
    std::istringstream words(line);
    if (!(words >> limit.name >> limit.sign >> limit.value)) throw std::runtime_error("no limit: " + line);
    limits.push_back(limit);
  }
  if (limits.empty()) throw std::runtime_error("no bench/limits.txt here");
  return limits;
}

// What a room has measured, by name. Throws when it did not come to its end.
std::map<std::string, double> runRoom(const std::string& program, const std::string& room) {
  setenv("BENCH", program.c_str(), 1);
  setenv("ROOM", room.c_str(), 1);
  FILE* output = popen("exec \"$BENCH\" \"$ROOM\"", "r");
  if (!output) throw std::runtime_error("cannot run " + program);
  std::map<std::string, double> measured;
  char name[100];
  double value;
  while (std::fscanf(output, "%99s %lf %*s", name, &value) == 2) measured[name] = value;
  if (pclose(output) != 0) throw std::runtime_error(room + " was not measured");
  return measured;
}

// What is wrong with each measurement of a room. Others use the machine as well, so only what is beyond its
// limit every time is wrong.
std::map<std::string, std::string> faultsOf(const std::string& program, const std::string& room,
                                            const std::vector<Limit>& limits) {
  constexpr int tries = 5;
  std::map<std::string, std::string> faults;
  for (int i = 0; i < tries; ++i) {
    const auto before = std::exchange(faults, {});
    const std::map<std::string, double> measured = runRoom(program, room);
    for (const Limit& limit : limits) {
      if (limit.name.starts_with(room + ".") && !measured.contains(limit.name))
        faults[limit.name] = "has a limit, but was not measured";
    }
    for (const auto& [name, value] : measured) {
      if (i > 0 && !before.contains(name)) continue;
      for (const Limit& limit : limits) {
        if (!limit.isFor(name) || limit.holds(value)) continue;
        std::ostringstream fault;
        fault << "is " << value << " and should be " << limit.sign << " " << limit.value;
        faults[name] = fault.str();
      }
    }
    if (faults.empty()) break;
  }
  return faults;
}

}  // namespace

bool check(const std::string& program, const std::vector<std::string>& rooms) {
  const std::vector<Limit> limits = readLimits();
  bool good = true;
  for (const std::string& room : rooms) {
    const std::map<std::string, std::string> faults = faultsOf(program, room, limits);
    std::printf("%s: %s\n", room.c_str(), faults.empty() ? "good" : "BEYOND ITS LIMITS");
    for (const auto& [name, fault] : faults) std::printf("  %s %s\n", name.c_str(), fault.c_str());
    std::fflush(stdout);
    good = good && faults.empty();
  }
  return good;
}

}  // namespace bench
