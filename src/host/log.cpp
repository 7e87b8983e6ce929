#include "host/log.h"

#include <cstdio>

namespace host {

namespace {
std::function<void(std::string_view)> logSink;
}

void KorvaxLog(std::string_view text) {
  if (logSink) {
    logSink(text);
    return;
  }
  std::fwrite(text.data(), 1, text.size(), stdout);
  std::fputc('\n', stdout);
  // The last lines before a crash are the ones that count.
  std::fflush(stdout);
}

void setLogSink(std::function<void(std::string_view)> sink) {
  logSink = std::move(sink);
}

}  // namespace host
