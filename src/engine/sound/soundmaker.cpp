/*
 * Hands orders to one worker thread and takes in its finished clips at the next find. The mutex
 * guards the two queues; clips and beingMade are touched by find and forget alone, not by the
 * worker.
 */
#include "engine/sound/soundmaker.h"

namespace engine::sound {

SoundMaker::~SoundMaker() {
  worker.request_stop();
}

const Clip* SoundMaker::find(const std::string& path) {
  {
    const std::lock_guard lock(mutex);
    for (; !made.empty(); made.pop_front()) {
      beingMade.erase(made.front().first);
      const auto wanted = clips.find(made.front().first);
      if (wanted != clips.end()) wanted->second = std::move(made.front().second);
    }
  }
  // A path without a maker keeps its place in beingMade, so it gives null from then on and is not
  // looked up again.
  const auto [entry, isNew] = clips.try_emplace(path);
  // One that was forgotten while it was being made comes all the same, and once is enough.
  if (isNew && beingMade.insert(path).second) {
    if (Maker maker = makerOf(path)) {
      const std::lock_guard lock(mutex);
      orders.emplace_back(path, std::move(maker));
      ordered.notify_one();
    }
    if (!worker.joinable()) worker = std::jthread([this](const std::stop_token& stopped) { work(stopped); });
  }
  return entry->second.samples.empty() ? nullptr : &entry->second;
}

void SoundMaker::forget(const std::string& path) {
  clips.erase(path);
}

void SoundMaker::work(const std::stop_token& stopped) {
  std::unique_lock lock(mutex);
  // With orders left the wait returns true even after a stop, hence the second check.
  while (ordered.wait(lock, stopped, [this] { return !orders.empty(); }) && !stopped.stop_requested()) {
    const auto [path, maker] = std::move(orders.front());
    orders.pop_front();
    // Open while the clip is made, or find would wait for it.
    lock.unlock();
    Clip clip = maker();
    lock.lock();
    made.emplace_back(path, std::move(clip));
  }
}

}  // namespace engine::sound
