#pragma once

#include "screens/recharge/products.h"

namespace qv::ui::recharge {

// Shows what a product brings, and sells it.
void openBuyConfirm(const Product& product);

}  // namespace qv::ui::recharge
