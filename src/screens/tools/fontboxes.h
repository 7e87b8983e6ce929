#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/gametable.h"

// The boxes of the style editor: what a developer types into them, and the label style that this makes.
namespace qv::ui {

// By the name of each box; empty ones hold nothing.
using FontBoxes = std::map<std::string, std::string>;

// The style without its name, or nothing while its size or a part of its colour is missing or no number. A
// shadow or an outline with a part missing counts as none.
std::optional<LabelStyle> styleOf(const FontBoxes& boxes);

// Every box as it is filled for a style.
FontBoxes boxesOf(const LabelStyle& style);

}  // namespace qv::ui
