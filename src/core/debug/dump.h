#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "core/value.h"

// The state of the client written to a file, for a developer to read later.
//
// A dump is a table: "what" is "dump", "stack" lists the calls that led to it, and "state" holds what every
// part of the client that has something to tell says of itself, under its name.
namespace qv {

// Lets a part of the client tell its state. A later one of the same name takes its place; an empty one ends
// it.
void provideState(const std::string& name, std::function<Value()> state);

// The state of one part, or nil.
Value stateOf(const std::string& name);
std::vector<std::string> stateNames();

Value DumpCreate();

namespace qvdebug {
// Writes a dump into the folder, the writable one by default, under "dump_" and the date. Answers the path,
// or "" when it could not be written.
std::filesystem::path dump(const std::filesystem::path& folder = {});

// Reads a dump back. Throws when the file is none.
Value loaddump(const std::filesystem::path& path);
}  // namespace qvdebug

}  // namespace qv
