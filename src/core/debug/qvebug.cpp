#include "core/debug/qvebug.h"

#include <unistd.h>

#include <iostream>
#include <map>

#include "core/debug/commands.h"
#include "core/debug/dump.h"
#include "host/console.h"
#include "host/device.h"
#include "host/log.h"
#include "host/protect.h"
#include "host/settings.h"
#include "host/stacktrace.h"

namespace qv {

namespace {

void writeLine(const std::string& line) {
  host::KorvaxLog(line);
  const host::Device& device = host::device();
  const ErrorHandling& handling = errorHandling();
  if (handling.debug_mode && handling.showError && !device.QVFLAGWIN32 && !device.QVFLAGSVR) {
    handling.showError(line);
  }
}

std::string describe(const host::StackFrame& frame) {
  const std::string place = frame.source + ":" + std::to_string(frame.line);
  return place + ": in function " +
         (frame.function == "nil" ? "<" + place + ">" : "'" + frame.function + "'");
}

// Sends the report of the first error. Whatever goes wrong with it, it is tried once and the error is still
// logged.
void reportFirstError(const std::string& message, const std::vector<host::StackFrame>& stack) {
  ErrorHandling& handling = errorHandling();
  if (!handling.enable_dump) return;
  handling.enable_dump = false;
  if (!handling.senddumpfile) return;
  std::string report = message + "\nstack traceback:";
  for (const auto& frame : stack) report += "\n\t" + describe(frame);
  try {
    handling.senddumpfile(report);
  } catch (const std::exception& failure) {
    host::KorvaxLog(std::string("the crash report failed: ") + failure.what());
  }
}

// Lets a developer who sits at the terminal look around before the client goes on.
void openPrompt() {
  const host::Device& device = host::device();
  if (!device.QVFLAGWIN32 || device.QVFLAGSVR || !isatty(STDIN_FILENO)) return;
  host::QVConsoleEnable(0);
  std::string line;
  std::cout << "debug> " << std::flush;
  while (std::getline(std::cin, line) && line != "cont")
    std::cout << runCommand(line) << "\ndebug> " << std::flush;
  host::QVConsoleEnable(1);
}

// A failure in every frame would bury the log, so one that comes again and again is told of ever more seldom.
bool isWorthTelling(const std::string& message) {
  constexpr size_t mostMessages = 200;
  static std::map<std::string, long> times;
  if (times.size() > mostMessages) times.clear();
  // The first nine times, then each tenth up to a hundred, each hundredth up to a thousand...
  long count = ++times[message];
  while (count % 10 == 0) count /= 10;
  return count < 10;
}

}  // namespace

ErrorHandling& errorHandling() {
  static ErrorHandling handling;
  return handling;
}

void QVDebug(const std::optional<std::string>& message) {
  // An error while one is being logged, such as in the error panel, must not start the log anew.
  static thread_local bool logging = false;
  if (logging) return host::KorvaxLog("ERROR while an error is logged: " + message.value_or("nil"));
  logging = true;
  struct Finished {
    ~Finished() { logging = false; }
  } finished;

  const void* const caller = __builtin_return_address(0);
  const std::vector<host::StackFrame> stack = host::stackTrace(caller);
  noteError(message.value_or("nil"), caller);
  reportFirstError(message.value_or("nil"), stack);
  try {
    writeLine("[QVDebug|QVDebug]--------------------start--------------------qvebug");
    if (message) writeLine("GAME ERROR: " + *message);
    writeLine("Stack traceback:");
    for (size_t i = 0; i < stack.size(); ++i) writeLine("[" + std::to_string(i) + "]\t" + describe(stack[i]));
    writeLine("[QVDebug|QVDebug]--------------------end--------------------qvebug");
  } catch (const std::exception& failure) {
    host::KorvaxLog(std::string("the error panel failed: ") + failure.what());
  }
  // An error stops the client only where that is wanted; without one, somebody has asked for the prompt.
  if (!message || host::setting("debug_prompt")) openPrompt();
}

void qvebug::load() {
  host::setFailureHandler([](const std::string& message) {
    if (isWorthTelling(message)) QVDebug(message);
  });
}

}  // namespace qv
