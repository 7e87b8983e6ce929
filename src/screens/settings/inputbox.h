#pragma once

#include <memory>
#include <string>

#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A line to type in, upon a background that the layout has. Enter presses the button of that name.
std::shared_ptr<EditBox> addInputBox(TouchNode& touches, const NodeTable& ui, const std::string& background,
                                     int longestInput, const std::string& confirmedBy);
inline std::shared_ptr<EditBox> addInputBox(PopWindow& window, const std::string& background,
                                            int longestInput, const std::string& confirmedBy) {
  return addInputBox(window, window.ui, background, longestInput, confirmedBy);
}

}  // namespace qv::ui
