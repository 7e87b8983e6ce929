#pragma once

#include <vector>

#include "screens/recharge/products.h"

// The way of a purchase: the player taps a product and agrees, the store takes the payment, the server tells
// of the charge, the store reports, and the client asks for the new balance.
namespace qv::ui::recharge {

// The products that the screen showed last. A charge for any other is not answered.
std::vector<Product>& shownItems();

void clickProduct(const Product& product);

// Asks for the balance after each payment, as long as the client runs.
void listenToStore();

}  // namespace qv::ui::recharge
