#pragma once

#include <functional>
#include <vector>

#include "core/packing.h"
#include "net/request.h"

namespace qv::ui {

// Sells to the merchant what the player has chosen. `request` says what happens on the answer.
void sellItems(std::vector<ItemAmount> items, Request request);

}  // namespace qv::ui
