#pragma once

#include <string>
#include <variant>
#include <vector>

// What the device tells the client: signed in, paid, sent to the background. The news wait until the frame
// loop takes them, so they never reach the game in the middle of something.
namespace host {

using EventArgument = std::variant<std::monostate, double, std::string>;

struct HostEvent {
  std::string name;
  EventArgument argument;
};

void postEvent(std::string name, EventArgument argument = {});

// Everything posted since the last call, the oldest first.
std::vector<HostEvent> takeEvents();

}  // namespace host
