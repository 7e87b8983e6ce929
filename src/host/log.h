#pragma once

#include <functional>
#include <string_view>

// The device's log. Lines go to standard output until somebody hands in another sink.
namespace host {

// Writes one line.
void KorvaxLog(std::string_view text);

// Sends every later line to the given sink instead; an empty one brings standard output back.
void setLogSink(std::function<void(std::string_view)> sink);

}  // namespace host
