#pragma once

#include <functional>
#include <string>
#include <utility>

// The guard around every call from outside (frame, touch, timer, reply) into game code: a failure ends that
// handler alone, is reported once, and the client goes on.
namespace host {

// What hears of failures. The error handler of the runtime puts itself here; before that they go to the log.
void setFailureHandler(std::function<void(const std::string& message)> handler);

// Hands a failure to the handler above.
void reportFailure(const std::string& message);

// Runs the call; answers false when it failed.
template <typename Call>
bool protect(Call&& call) {
  try {
    std::forward<Call>(call)();
    return true;
  } catch (const std::exception& failure) {
    reportFailure(failure.what());
  } catch (...) {
    reportFailure("unknown failure");
  }
  return false;
}

}  // namespace host
