/*
 * Holds the one Identity that all callers share, and picks its device id: the one set, else the
 * host's, else "visitor".
 */
#include "core/identity.h"

#include "host/device.h"

namespace qv {

std::string Identity::getDeviceId() const {
  if (!deviceId.empty()) return deviceId;
  std::string own = host::KorvaxGetDeviceID();
  return own.empty() ? "visitor" : own;
}

Identity& identity() {
  static Identity known;
  return known;
}

}  // namespace qv
