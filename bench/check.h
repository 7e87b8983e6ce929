#pragma once

#include <string>
#include <vector>

namespace bench {

// Holds the measurements of these rooms to bench/limits.txt, and tells of each that is beyond its limit.
// Every room runs in a process of its own; `program` is this one.
bool check(const std::string& program, const std::vector<std::string>& rooms);

}  // namespace bench
