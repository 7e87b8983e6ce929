#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// Shares work out among the cores of the machine.
class Workers {
 public:
  Workers();

  // Runs the function for each number below the count, several at a time, and returns when all have ended.
  // The function must not throw.
  void share(int count, const std::function<void(int)>& work);

 private:
  void help(const std::stop_token& stopped);
  void run();

  std::mutex mutex;
  std::condition_variable_any begun;
  std::condition_variable ended;
  const std::function<void(int)>* work = nullptr;
  int count = 0;
  std::atomic<int> next = 0;
  long round = 0;   // grows with each call
  size_t busy = 0;  // helpers that have not ended this round
  std::vector<std::jthread> helpers;
};

}  // namespace engine
