#pragma once

#include <string>

#include "host/files.h"

namespace qv {

// Whether this very program holds the text, be it code or data. Give the text in two halves, or the test
// itself brings it along.
inline bool programHolds(const std::string& firstHalf, const std::string& secondHalf) {
  return host::readFile("/proc/self/exe").value_or("").find(firstHalf + secondHalf) != std::string::npos;
}

}  // namespace qv
