#pragma once

#include <filesystem>
#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "core/value.h"

// What happened, written to a file for a developer to read later.
//
// A dump is a table: "what" is "dump", "stack" lists the calls that led to it, the innermost first, and
// "state" holds what every part of the program that has something to tell says of itself, under its name.
// Each call is a table, too: "what" is "frame", "func" names the function, "source" and "currentline" say
// where it was, and "locals" holds what it worked on, for calls that tell (see `core/debug/framelocals.h`).
namespace qv {

// Lets a part of the program tell its state. A later one of the same name takes its place; an empty one ends
// it.
void provideState(const std::string& name, std::function<Value()> state);

// The state of one part, or nil. The parts "stack" and "errors" are always there.
Value stateOf(const std::string& name);
std::vector<std::string> stateNames();

// Keeps an error with its time and stack for the part "errors", which tells the last ten, the oldest first.
// The address is where the calls begin, see `host::stackTrace`.
void noteError(const std::string& message, const void* from);

// Tables that lie deeper than `maxLv` in the state of a part read "#no_data".
constexpr int everyLevel = std::numeric_limits<int>::max();
Value DumpCreate(int maxLv = everyLevel);

// The calls of a dump, or one call with what it worked on, as a developer reads them. "" for other values.
std::string printedDump(const Value& value);

namespace qvdebug {
// Writes a dump into the folder, the writable one by default, under "dump_" and the date. Answers the path,
// or "" when it could not be written.
std::filesystem::path dump(const std::filesystem::path& folder = {}, int maxLv = everyLevel);

// Reads a dump back. Throws when the file is none.
Value loaddump(const std::filesystem::path& path);
}  // namespace qvdebug

}  // namespace qv
