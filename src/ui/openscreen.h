#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/value.h"

// Screens and windows by name, so that a button can open one without knowing its class.
namespace qv::ui {

using OpenFunction = std::function<void(const Value& arguments)>;

// Files a screen under its name. Each screen's `load` does it once.
void registerScreen(const std::string& name, OpenFunction open);

// Opens it; a toast tells the player when there is none of that name yet.
void openScreen(const std::string& name, const Value& arguments = {});
bool hasScreen(const std::string& name);
// All that are filed.
std::vector<std::string> screenNames();

}  // namespace qv::ui
