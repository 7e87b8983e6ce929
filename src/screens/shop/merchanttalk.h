#pragma once

#include <string>

namespace qv::ui {

// What the merchant of a shop says on an event: "Welcome", "Purchase", "Expire", "Refresh", "Touch" or
// "Soldout". He does not say the same line twice in a row if he knows another; "" when he knows none.
std::string getTalkContent(int shop, const std::string& event);

}  // namespace qv::ui
