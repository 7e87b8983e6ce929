#pragma once

#include <string>
#include <vector>

namespace host {

// One call on the stack. What is not known reads as "nil" and -1.
struct StackFrame {
  std::string function = "nil";
  std::string source = "nil";
  int line = -1;
};

// The calls that led to the error that is being handled or, when there is none, to this call, the innermost
// first.
std::vector<StackFrame> stackTrace();

}  // namespace host
