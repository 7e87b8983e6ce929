/*
 * Keeps a game server in this process on a clock of its own, which starts at a fixed midnight and
 * moves only when told to. The device's clock and zone are shared by the whole process, so one
 * visitor at a time can own them, from its constructor to its destructor.
 */
#include "tools/campaign/visitor.h"

#include "host/device.h"

namespace campaign {

namespace {

constexpr double firstMidnight = 1767916800;  // 2026-01-09 00:00 UTC
constexpr double secondsForARequest = 5;  // with the way to its button

}  // namespace

Visitor::Visitor(std::int64_t seed)
    : time(firstMidnight),
      dice(static_cast<std::uint64_t>(seed)),
      server({.folder = {},
              .clock = [this] { return static_cast<std::int64_t>(time); },
              .dice = static_cast<std::uint64_t>(seed)}),
      account(server.accounts.create("visitor")) {
  host::device().clock = [this] { return time; };
  host::device().zone = 0;
}

Visitor::~Visitor() {
  host::device().clock = nullptr;
  host::device().zone.reset();
}

void Visitor::passUntil(int day, int hour) {
  // Never goes back: an hour that is already over changes nothing. Day 1, hour 8 is 32 hours after
  // the first midnight.
  time = std::max(time, firstMidnight + (day * 24 + hour) * 3600);
}

std::optional<qv::Message> Visitor::ask(const qv::Message& request) {
  // The time passes first, so the server answers at the later time.
  pass(secondsForARequest);
  qv::Message reply = server.answer(account, request);
  if (reply.has("_error_info")) return std::nullopt;
  return reply;
}

}  // namespace campaign
