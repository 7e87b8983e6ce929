/*
 * Passes lines to the sink or to standard output, and can catch standard error in a temporary
 * file, whose lines go to the log when the catcher is destroyed.
 */
#include "host/log.h"

#include <unistd.h>

#include <cstdio>
#include <string>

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

ErrorsToLog::ErrorsToLog() : said(std::tmpfile()) {
  // Without a temporary file nothing is redirected, and the destructor has nothing to undo.
  if (!said) return;
  terminal = dup(STDERR_FILENO);
  dup2(fileno(said), STDERR_FILENO);
}

ErrorsToLog::~ErrorsToLog() {
  if (!said) return;
  // Standard error is restored first, so that a sink writing there does not add to the file being
  // read.
  dup2(terminal, STDERR_FILENO);
  close(terminal);
  std::rewind(said);
  std::string line;
  for (int letter = std::fgetc(said); letter != EOF; letter = std::fgetc(said)) {
    if (letter != '\n') {
      line += char(letter);
      continue;
    }
    KorvaxLog(line);
    line.clear();
  }
  std::fclose(said);
}

}  // namespace host
