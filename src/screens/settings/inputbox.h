#pragma once

#include <memory>
#include <string>

#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A line to type in, upon a background that the layout has. The keyboard opens with a tap on it and
// closes with one elsewhere.
std::shared_ptr<EditBox> addInputBox(TouchNode& touches, const NodeTable& ui, const std::string& background,
                                     int longestInput);
inline std::shared_ptr<EditBox> addInputBox(PopWindow& window, const std::string& background,
                                            int longestInput) {
  return addInputBox(window, window.ui, background, longestInput);
}

}  // namespace qv::ui
