/*
 * Decides whether a sound may begin by counting those let in during the last half second; refused
 * ones leave no trace.
 */
#include "engine/sound/crowd.h"

#include <algorithm>

namespace engine::sound {

bool Crowd::admit(const std::string& path, double now) {
  constexpr double moment = 0.5;  // about as long as most of them last
  constexpr double between = 0.14;
  constexpr long most = 6;
  constexpr long mostBlows = 4;
  while (!heard.empty() && now - heard.front().at >= moment) heard.pop_front();
  const auto isCall = [](const std::string& name) { return name.find("voice_") != std::string::npos; };
  const bool call = isCall(path);
  long same = 0;
  long alike = 0;
  for (const Heard& one : heard) {
    if (one.path == path && now - one.at < between) return false;
    same += one.path == path;
    alike += isCall(one.path) == call;
  }
  // A path passes at most twice in that time. Calls have 2 places and other sounds 4, so neither
  // kind takes the other's room.
  if (same >= 2 || alike >= (call ? most - mostBlows : mostBlows)) return false;
  heard.push_back({path, now});
  return true;
}

}  // namespace engine::sound
