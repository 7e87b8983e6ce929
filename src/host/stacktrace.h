#pragma once

#include <string>
#include <vector>

namespace host {

// One call on the stack. What is not known reads as "nil" and -1.
struct StackFrame {
  std::string function = "nil";
  std::string source = "nil";
  int line = -1;
  const void* start = nullptr;  // where the function begins, the same for all its calls
};

// The function that a call returns to.
StackFrame frameAt(void* returnAddress);

// The calls that led to the error that is being handled or, when there is none, to this call, the innermost
// first. Whoever looks for somebody else hands in his own return address, and his own calls are left out.
std::vector<StackFrame> stackTrace(const void* from = nullptr);

// The number of the last error that was thrown on this thread, from 1; 0 before the first.
long lastError();

}  // namespace host
