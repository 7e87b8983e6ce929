/*
 * Fires each waiting device event under its name, with at most one value.
 */
#include "event/hostevents.h"

#include "event/event.h"
#include "host/hostevents.h"
#include "host/protect.h"

namespace qv {

void deliverHostEvents() {
  for (const host::HostEvent& event : host::takeEvents()) {
    std::vector<Value> arguments;
    // An argument that is neither a number nor a text leaves the list empty, and listeners then
    // read nil.
    if (const double* number = std::get_if<double>(&event.argument)) arguments.push_back(*number);
    if (const std::string* text = std::get_if<std::string>(&event.argument)) arguments.push_back(*text);
    host::protect([&] { FireEvent(event.name, arguments); });
  }
}

}  // namespace qv
