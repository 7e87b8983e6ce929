#pragma once

#include <functional>
#include <optional>
#include <string>

// The error handler of the client: failures are logged with the calls that led to them, and the client goes
// on.
namespace qv {

// Logs a failure. With no message it logs where it was called, and a developer may look around there.
void QVDebug(const std::optional<std::string>& message = std::nullopt);

// What the error handler works with. `load` of this module fills it in; others may change it later.
struct ErrorHandling {
  // Players never see errors; in debug mode every line goes to the error panel as well, when there is one.
  bool debug_mode = false;
  std::function<void(const std::string& line)> showError;

  // The report of the first error of a run, sent once when `enable_dump` is set.
  bool enable_dump = false;
  std::function<void(const std::string& report)> senddumpfile;
};
ErrorHandling& errorHandling();

namespace qvebug {
// Makes QVDebug the handler of every failure that `host::protect` catches.
void load();
}  // namespace qvebug

}  // namespace qv
