/*
 * Passes failure messages to one replaceable handler, or to the log while none is set; an empty
 * handler brings the log back.
 */
#include "host/protect.h"

#include "host/log.h"

namespace host {

namespace {
std::function<void(const std::string&)> failureHandler;
}

void setFailureHandler(std::function<void(const std::string& message)> handler) {
  failureHandler = std::move(handler);
}

void reportFailure(const std::string& message) {
  if (failureHandler) {
    failureHandler(message);
  } else {
    KorvaxLog("ERROR: " + message);
  }
}

}  // namespace host
