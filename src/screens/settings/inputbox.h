#pragma once

#include <memory>
#include <string>

#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A line to type in, upon a background that the window's layout has. The keyboard opens with a tap on it and
// closes with one elsewhere.
std::shared_ptr<EditBox> addInputBox(PopWindow& window, const std::string& background, int longestInput);

}  // namespace qv::ui
