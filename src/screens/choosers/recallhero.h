#pragma once

#include <functional>

#include "net/request.h"

namespace qv::ui {

// Asks whether a hero who digs in the mines should come back. The function runs once he is free, while the
// owner lives.
void askToRecall(int hero, const Owner& owner, std::function<void()> recalled);

}  // namespace qv::ui
