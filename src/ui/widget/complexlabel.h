#pragma once

#include <string>
#include <string_view>

#include "view/resources.h"

namespace qv::ui {

// True for a text that holds icon tags such as "<icon:diamond>".
bool isComplexText(std::string_view text);

// A row of labels and small icons from such a text, or a plain label for any other.
NodePtr createComplexLabel(const std::string& text, double size = 20, const std::string& font = "");

}  // namespace qv::ui
