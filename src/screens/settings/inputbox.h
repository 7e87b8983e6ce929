#pragma once

#include <memory>
#include <string>

#include "ui/basetouchnode.h"
#include "ui/controllers/editbox.h"
#include "ui/nodetable.h"

namespace qv::ui {

// A line to type in, upon a background that the layout has. The keyboard opens with a tap on it and
// closes with one elsewhere.
std::shared_ptr<EditBox> addInputBox(TouchNode& touches, const NodeTable& ui, const std::string& background,
                                     int longestInput);

}  // namespace qv::ui
