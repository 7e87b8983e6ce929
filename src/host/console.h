#pragma once

#include <optional>
#include <string>

namespace host {

// The next whole line that a developer typed at the terminal, or nothing. Never waits. Players' builds have
// no console and answer nothing.
std::optional<std::string> KorvaxGetScriptString();

// Switches the console off (0) and on (1), so that somebody else can read the terminal.
void QVConsoleEnable(int enabled);

}  // namespace host
