#pragma once

#include <deque>
#include <string>
#include <vector>

// Some calls mean something to a phone or a store alone. A desktop notes them and does nothing else; tests
// read the notes.
namespace host {

struct HostCall {
  std::string name;
  std::vector<std::string> arguments;
  bool operator==(const HostCall&) const = default;
};

void recordCall(std::string name, std::vector<std::string> arguments = {});

// The latest calls, the oldest first.
std::deque<HostCall>& recordedCalls();

}  // namespace host
