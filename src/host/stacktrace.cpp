#include "host/stacktrace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <unwind.h>

#include <cstdlib>
#include <exception>
#include <filesystem>
#include <memory>

#include "host/symbols.h"

namespace host {

namespace {

constexpr int longestStack = 64;

// Where an error was thrown is forgotten by the time it is caught, so every throw notes its calls here.
thread_local void* thrownCalls[longestStack];
thread_local int thrownCount = 0;
thread_local long thrownErrors = 0;

}  // namespace

StackFrame frameAt(void* returnAddress) {
  StackFrame frame;
  // A call may be the last thing in its function.
  void* address = static_cast<char*>(returnAddress) - 1;
  frame.start = _Unwind_FindEnclosingFunction(address);
  Dl_info info{};
  if (!dladdr(address, &info)) return frame;
  if (info.dli_fname) frame.source = std::filesystem::path(info.dli_fname).filename();
  const std::string name = info.dli_sname ? info.dli_sname : functionInProgram(address);
  if (!name.empty()) {
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> plain(
        abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status), &std::free);
    frame.function = plain ? plain.get() : name;
  }
  return frame;
}

long lastError() {
  return thrownErrors;
}

std::vector<StackFrame> stackTrace(const void* from) {
  void* here[longestStack];
  void** calls = here;
  int count;
  if (std::current_exception() && thrownCount > 0) {
    calls = thrownCalls;
    count = thrownCount;
  } else {
    count = backtrace(here, longestStack);
  }
  // The first is the function that looks.
  int first = 1;
  while (first < count && calls[first] != from) ++first;
  std::vector<StackFrame> frames;
  for (int i = first < count ? first : 1; i < count; ++i) frames.push_back(frameAt(calls[i]));
  return frames;
}

}  // namespace host

// Takes the place of the runtime's own function, notes the calls and passes the error on.
void abi::__cxa_throw(void* thrown, std::type_info* type, void (*destructor)(void*)) {
  using Throw = decltype(&abi::__cxa_throw);
  static const auto original = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  host::thrownCount = backtrace(host::thrownCalls, host::longestStack);
  ++host::thrownErrors;
  original(thrown, type, destructor);
  std::abort();
}
