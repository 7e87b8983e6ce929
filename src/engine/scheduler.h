#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace engine {

// Calls functions every frame or every so many seconds. Entries outlive nodes and scenes: whoever schedules
// one ends it, from inside the function if need be.
class Scheduler {
 public:
  using Id = long;

  // Interval 0 means every frame. An entry is first called in the frame after this one; `dt` is the time
  // since its last call.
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
    long addedIn;       // the frame of `schedule`
    double waited = 0;  // since the last call
    double late = 0;    // by how much the last call came late
    bool ended = false;
  };
  void dropEnded();

  // Entries stay in place while their function runs, whatever it schedules.
  std::vector<std::unique_ptr<Entry>> entries;
  Id lastId = 0;
  long frame = 0;
  bool updating = false;
  bool someEnded = false;
};

}  // namespace engine
