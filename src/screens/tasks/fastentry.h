#pragma once

#include <string_view>

namespace qv::ui {

// The way from a daily job to the place where it is done.
bool hasFastEntry(std::string_view type);
void openFastEntry(std::string_view type, int id);

}  // namespace qv::ui
