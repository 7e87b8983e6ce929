#pragma once

#include <functional>
#include <vector>

namespace engine {

// Calls functions every frame or every so many seconds. Entries outlive nodes and scenes: whoever schedules
// one ends it, from inside the function if need be.
class Scheduler {
 public:
  using Id = long;

  // Interval 0 means every frame. An entry is first called in the frame after this one.
  Id schedule(std::function<void(double dt)> call, double interval = 0);
  // Harmless for an id that is gone.
  void unschedule(Id id);
  // Calls what is due.
  void update(double dt);
  void clear();

 private:
  struct Entry {
    Id id;
    std::function<void(double)> call;
    double interval;
    double gathered = 0;
  };
  std::vector<Entry> entries;
  Id lastId = 0;
};

}  // namespace engine
