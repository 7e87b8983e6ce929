#include "core/debug/framelocals.h"

#include <exception>
#include <filesystem>

namespace qv {

namespace {

thread_local FrameLocals* innermost = nullptr;

// What the calls told that the last error has ended.
struct Ended {
  long error = 0;
  std::vector<FrameLocals::Told> calls;
};
thread_local Ended ended;

}  // namespace

FrameLocals::FrameLocals(Tell tell, const char* function, const char* file, int line)
    : tell(std::move(tell)),
      function(function),
      file(file),
      line(line),
      address(__builtin_return_address(0)),
      errors(std::uncaught_exceptions()),
      outer(innermost) {
  innermost = this;
}

FrameLocals::~FrameLocals() {
  innermost = outer;
  if (std::uncaught_exceptions() == errors) return;
  // Memory may be what ran out.
  try {
    if (ended.error != host::lastError()) ended.calls.clear();
    ended.calls.push_back(told());
    ended.error = host::lastError();
  } catch (...) {
    ended.calls.clear();
  }
}

FrameLocals::Told FrameLocals::told() const {
  Told result{host::frameAt(address), {}};
  if (result.call.function == "nil") result.call.function = function;
  result.call.source = std::filesystem::path(file).filename();
  result.call.line = line;
  // An error here must not hide the one that somebody is looking for.
  try {
    result.values = tell();
  } catch (const std::exception& failure) {
    result.values = Value::record({{"failed", failure.what()}});
  }
  return result;
}

std::vector<FrameLocals::Told> FrameLocals::all() {
  std::vector<Told> result;
  if (std::current_exception() && ended.error == host::lastError()) result = ended.calls;
  for (const FrameLocals* call = innermost; call; call = call->outer) result.push_back(call->told());
  return result;
}

}  // namespace qv
