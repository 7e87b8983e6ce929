#include "practice/pace.h"

#include <algorithm>

#include "host/device.h"

namespace practice {

bool Pace::allows(const std::string& address) {
  const double now = host::KorvaxTime().million;
  forgetRested(now);
  double& until = tired[address];
  const double after = std::max(until, now) + seconds;
  if (after > now + atOnce * seconds) return false;
  until = after;
  return true;
}

// Not at every call: somebody may come from a new address each time.
void Pace::forgetRested(double now) {
  if (now < nextLook) return;
  nextLook = now + seconds;
  std::erase_if(tired, [now](const auto& entry) { return entry.second <= now; });
}

}  // namespace practice
