#pragma once

#include <functional>
#include <string_view>

namespace qv::ui {

// The way from a daily job to the place where it is done.
bool hasFastEntry(std::string_view type);
// The function runs when something was done there without leaving the screen.
void openFastEntry(std::string_view type, int id, std::function<void()> refresh);

}  // namespace qv::ui
