/*
 * Gathers terminal input across calls and hands out one whole line at a time.
 */
#include "host/console.h"

#include <poll.h>
#include <unistd.h>

#include "host/device.h"

namespace host {

namespace {
bool consoleEnabled = true;
bool inputEnded = false;
std::string typed;  // what came after the last whole line
}  // namespace

std::optional<std::string> KorvaxGetScriptString() {
  if (!consoleEnabled || !device().QVFLAGWIN32) return std::nullopt;
  pollfd terminal{STDIN_FILENO, POLLIN, 0};
  // A timeout of 0 makes poll answer at once, and reading only after it reports input keeps the
  // frame from waiting.
  if (!inputEnded && ::poll(&terminal, 1, 0) > 0 && (terminal.revents & POLLIN)) {
    char part[1024];
    ssize_t count = ::read(STDIN_FILENO, part, sizeof part);
    if (count > 0) typed.append(part, static_cast<size_t>(count));
    // Reading 0 bytes means the input has ended, so it is not asked again.
    if (count == 0) inputEnded = true;
  }
  // Lines left from earlier reads still come out, one a call: "a\nb\n" gives "a", then "b".
  size_t end = typed.find('\n');
  if (end == std::string::npos) return std::nullopt;
  std::string line = typed.substr(0, end);
  typed.erase(0, end + 1);
  return line;
}

void QVConsoleEnable(int enabled) {
  consoleEnabled = enabled != 0;
}

}  // namespace host
