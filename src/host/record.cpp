/*
 * Keeps the latest 100 calls in one shared queue; the 101st pushes out the oldest.
 */
#include "host/record.h"

#include <utility>

namespace host {

void recordCall(std::string name, std::vector<std::string> arguments) {
  constexpr size_t longest = 100;
  recordedCalls().push_back({std::move(name), std::move(arguments)});
  if (recordedCalls().size() > longest) recordedCalls().pop_front();
}

std::deque<HostCall>& recordedCalls() {
  static std::deque<HostCall> calls;
  return calls;
}

}  // namespace host
