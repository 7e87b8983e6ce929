#pragma once

#include <string>
#include <unordered_map>

namespace practice {

// How often each address may do something: so many times at once, since many people may be behind one, and
// then once in so many seconds.
class Pace {
 public:
  Pace(int atOnce, double seconds) : atOnce(atOnce), seconds(seconds) {}

  // Whether that address may do it now; if so, it counts.
  bool allows(const std::string& address);

 private:
  void forgetRested(double now);

  int atOnce;
  double seconds;
  std::unordered_map<std::string, double> tired;  // until when each address has something to wait for
  double nextLook = 0;
};

}  // namespace practice
