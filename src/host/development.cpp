/*
 * Answers no in players' builds and otherwise reads a setting, where unset counts as off.
 */
#include "host/development.h"

#include "host/settings.h"

namespace host {

bool isDevelopment() {
#ifdef FOR_PLAYERS
  return false;
#else
  return setting("development").value_or("0") != "0";
#endif
}

}  // namespace host
