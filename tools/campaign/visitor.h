#pragma once

#include <cstdint>
#include <optional>
#include <random>

#include "core/message.h"
#include "player/player.h"
#include "practice/gameserver.h"

namespace campaign {

// A new player at a game server of his own, without a line between them: he asks, and it is answered. His
// clock goes on with what he does.
class Visitor {
 public:
  explicit Visitor(std::int64_t seed);
  Visitor(const Visitor&) = delete;
  ~Visitor();

  // What he has, to look at: it changes by requests alone.
  qv::Player& player() const { return account.player; }

  // The reply, or nothing when the server refuses.
  std::optional<qv::Message> ask(const qv::Message& request);
  bool does(const qv::Message& request) { return ask(request).has_value(); }

  double now() const { return time; }
  void pass(double seconds) { time += seconds; }
  // Until that hour of the day, counted from 0 on.
  void passUntil(int day, int hour);

  // A whole number from 1 to 100 is at most that.
  bool chance(int percent) { return std::uniform_int_distribution(1, 100)(dice) <= percent; }

 private:
  double time;
  std::mt19937_64 dice;
  practice::GameServer server;
  practice::Account& account;
};

}  // namespace campaign
