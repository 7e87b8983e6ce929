#pragma once

#include <optional>
#include <string>
#include <string_view>

// What whoever runs the client may set: addresses, accounts, development mode. A setting comes from the
// environment variable QV_NAME (in capitals), or from a line `name = value` of the file "settings" in the
// writable folder. Settings may be secret, so they are never logged.
namespace host {

// The setting, or nothing when it is unset or empty.
std::optional<std::string> setting(std::string_view name);

// Puts a value in place of the one above, or with nothing takes it back, for tests.
void provideSetting(std::string_view name, std::optional<std::string> value);

}  // namespace host
