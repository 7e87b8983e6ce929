/*
 * Queues events in one list; taking them swaps in an empty list, so each is delivered once.
 */
#include "host/hostevents.h"

#include <utility>

namespace host {

namespace {
std::vector<HostEvent> waiting;
}

void postEvent(std::string name, EventArgument argument) {
  waiting.push_back({std::move(name), std::move(argument)});
}

std::vector<HostEvent> takeEvents() {
  return std::exchange(waiting, {});
}

}  // namespace host
