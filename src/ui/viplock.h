#pragma once

#include "view/resources.h"

namespace qv::ui {

// Puts a lock at the upper left corner of a button, which tells before the tap which VIP level opens it. The
// lock goes as soon as the player has that level.
void addVipLock(const NodePtr& button, const std::string& area);

}  // namespace qv::ui
