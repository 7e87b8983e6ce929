#pragma once

#include <deque>
#include <string>

namespace engine::sound {

// Ten heroes at double speed strike thirty times a second. This lets through what ears can tell apart, and
// keeps room for calls, which tell more than blows.
class Crowd {
 public:
  // Whether a sound may begin now; it counts as heard then. Seconds only grow.
  bool admit(const std::string& path, double now);

 private:
  struct Heard {
    std::string path;
    double at;
  };
  std::deque<Heard> heard;
};

}  // namespace engine::sound
