/*
 * Keeps the timed calls and runs those that are due in each update. Ending an entry only marks it;
 * marked ones are erased after the loop, or at once outside an update, so a function may end
 * itself or others while it runs.
 */
#include "engine/scheduler.h"

#include <cmath>
#include <utility>

#include "host/protect.h"

namespace engine {

Scheduler::Id Scheduler::schedule(std::function<void(double dt)> call, double interval) {
  entries.push_back(std::make_unique<Entry>(Entry{++lastId, std::move(call), interval, frame}));
  return lastId;
}

void Scheduler::unschedule(Id id) {
  for (const auto& entry : entries) {
    if (entry->id != id) continue;
    entry->ended = true;
    someEnded = true;
  }
  if (!updating) dropEnded();
}

void Scheduler::clear() {
  for (const auto& entry : entries) entry->ended = true;
  someEnded = true;
  if (!updating) dropEnded();
}

void Scheduler::update(double dt) {
  updating = true;
  size_t count = entries.size();
  for (size_t i = 0; i < count; i++) {
    Entry& entry = *entries[i];
    if (entry.ended || entry.addedIn >= frame) continue;
    entry.waited += dt;
    if (entry.waited + entry.late < entry.interval) continue;
    // Lateness is carried over: with interval 1 and 1.25 waited, `late` becomes 0.25 and the next
    // call is due after 0.75 more.
    entry.late = entry.interval > 0 ? std::fmod(entry.waited + entry.late, entry.interval) : 0;
    double waited = std::exchange(entry.waited, 0);
    host::protect([&] { entry.call(waited); });
  }
  updating = false;
  frame++;
  dropEnded();
}

void Scheduler::dropEnded() {
  if (!std::exchange(someEnded, false)) return;
  std::erase_if(entries, [](const auto& entry) { return entry->ended; });
}

}  // namespace engine
