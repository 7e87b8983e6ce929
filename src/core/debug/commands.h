#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

// What a developer can type at the console: named commands with words and numbers, and nothing else.
namespace qv {

using CommandArguments = std::vector<std::string>;

// Adds a command, or replaces the one of that name. Its answer is shown to the developer.
void addCommand(const std::string& name, const std::string& help,
                std::function<std::string(const CommandArguments& arguments)> command);

// Runs a line such as `give 101 20` or `say "two words"`, and gives the answer.
std::string runCommand(std::string_view line);

// A line for each entry of a table, sorted by key: kind, key and value. A dump gives its calls, any other
// value one line.
std::string p(const Value& value);

}  // namespace qv
