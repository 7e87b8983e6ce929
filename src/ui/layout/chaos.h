#pragma once

#include "ui/layout/element.h"

namespace qv::ui {

// The lines of a "ChaosNode": its members poured into rows no wider than its width, labels cut where a row
// ends. Each line is an element of type "HorizontalNode". Widths of labels are estimated by their characters.
std::vector<Element> wrapLines(const Element& element);

}  // namespace qv::ui
