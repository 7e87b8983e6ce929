#include "practice/serverlog.h"

#include <algorithm>
#include <iostream>
#include <mutex>
#include <string>

#include "host/device.h"

namespace practice {

void writeServerLog(std::string_view text) {
  // Copies of the players are made, and fail, on a thread of their own.
  static std::mutex turn;
  const std::lock_guard mine(turn);
  // A thousand lines at once, and then one a second.
  const double now = host::KorvaxTime().million;
  static double next = 0;
  if (next >= now + 1000) return;
  next = std::max(next, now) + 1;
  std::string line(text);
  std::ranges::replace_if(
      line, [](unsigned char letter) { return letter < ' ' || letter == 127; }, ' ');
  std::cout << line << std::endl;
}

}  // namespace practice
