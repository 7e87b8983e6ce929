/*
 * Runs numbered pieces of work on the calling thread and its helpers, which wait between rounds
 * and draw their numbers from one shared counter.
 */
#include "engine/workers.h"

#include <algorithm>

namespace engine {

Workers::Workers() {
  // More than eight would wait for memory rather than work.
  const unsigned cores = std::clamp(std::thread::hardware_concurrency(), 1u, 8u);
  // Counts from 1 because the caller works too: four cores give three helpers.
  for (unsigned i = 1; i < cores; ++i) {
    helpers.emplace_back([this](const std::stop_token& stopped) { help(stopped); });
  }
}

void Workers::share(int wanted, const std::function<void(int)>& function) {
  {
    const std::lock_guard lock(mutex);
    work = &function;
    count = wanted;
    next = 0;
    busy = helpers.size();
    ++round;
  }
  begun.notify_all();
  run();
  std::unique_lock lock(mutex);
  // Even a helper that got no number must report back, since `work` points to the caller's
  // function.
  ended.wait(lock, [this] { return busy == 0; });
}

void Workers::run() {
  for (int number = next++; number < count; number = next++) (*work)(number);
}

void Workers::help(const std::stop_token& stopped) {
  long seen = 0;
  std::unique_lock lock(mutex);
  while (begun.wait(lock, stopped, [&] { return round != seen; })) {
    seen = round;
    lock.unlock();
    run();
    lock.lock();
    if (--busy == 0) ended.notify_one();
  }
}

}  // namespace engine
