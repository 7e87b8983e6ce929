#pragma once

#include <string>

// The panel on which builds in debug mode show errors, one row a line. It covers the screen until it is
// closed; the next line opens a new, empty one.
namespace qv::debugError {

void showError(const std::string& line);

// Lets the error handler write to the panel.
void load();

}  // namespace qv::debugError
