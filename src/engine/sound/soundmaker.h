#pragma once

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "engine/sound/soundbook.h"

namespace engine::sound {

// Makes sounds on a thread of its own, so that no frame waits for one.
class SoundMaker {
 public:
  ~SoundMaker();

  // The sound of that path, as soon as it is made. The first call orders it.
  const Clip* find(const std::string& path);
  // Drops a long one that is not needed any more.
  void forget(const std::string& path);

 private:
  void work(const std::stop_token& stopped);

  std::mutex mutex;  // of what both threads touch
  std::condition_variable_any ordered;
  std::deque<std::pair<std::string, Maker>> orders;
  std::deque<std::pair<std::string, Clip>> made;

  std::map<std::string, Clip> clips;  // empty while they are being made
  std::set<std::string> beingMade;
  std::jthread worker;
};

}  // namespace engine::sound
