#pragma once

#include <cstdio>
#include <functional>
#include <string_view>

// The device's log. Lines go to standard output until somebody hands in another sink.
namespace host {

// Writes one line.
void KorvaxLog(std::string_view text);

// Sends every later line to the given sink instead; an empty one brings standard output back.
void setLogSink(std::function<void(std::string_view)> sink);

// While one lives, the log gets what libraries write to standard error. Looking for a sound card or a display
// makes some of them complain at length, which would alarm whoever plays.
class ErrorsToLog {
 public:
  ErrorsToLog();
  ~ErrorsToLog();
  ErrorsToLog(const ErrorsToLog&) = delete;
  ErrorsToLog& operator=(const ErrorsToLog&) = delete;

 private:
  std::FILE* said = nullptr;
  int terminal = -1;
};

}  // namespace host
