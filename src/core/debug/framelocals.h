#pragma once

#include <functional>
#include <vector>

#include "core/value.h"
#include "host/stacktrace.h"

namespace qv {

// What a call works on, for whoever looks at the stack while the call lasts or after an error has ended it:
//
//   const FrameLocals locals([&] { return Value::record({{"event", name}}); });
//
// The function runs only when somebody looks, or when an error passes through.
class FrameLocals {
 public:
  using Tell = std::function<Value()>;
  explicit FrameLocals(Tell tell, const char* function = __builtin_FUNCTION(),
                       const char* file = __builtin_FILE(), int line = __builtin_LINE());
  ~FrameLocals();
  FrameLocals(const FrameLocals&) = delete;

  // What one call has told.
  struct Told {
    host::StackFrame call;
    Value values;
  };
  // The innermost call first. While an error is being handled, the calls that it ended come before the
  // others.
  static std::vector<Told> all();

 private:
  Told told() const;

  const Tell tell;
  const char* const function;
  const char* const file;
  const int line;
  void* const address;
  const int errors;  // under way when the call began
  FrameLocals* const outer;
};

}  // namespace qv
