#pragma once

#include "view/resources.h"

namespace qv::ui {

// The lock at the upper left corner of a button: it tells before the tap which VIP level opens the button.
// Empty when the player's level does.
NodePtr addVipLock(const NodePtr& button, std::string_view area);

}  // namespace qv::ui
