#pragma once

#include <cstdint>
#include <string>

#include "view/resources.h"

namespace qv::ui {

// Words, a coin and an amount in one row, which begins at the given point.
struct PriceLine {
  NodePtr row;
  std::shared_ptr<Label> amount;

  void set(std::int64_t price) { setString(amount, std::to_string(price)); }
};
inline constexpr const char* goldPicture = "UI/alpha/HVGA/goldicon_small.png";
PriceLine addPriceLine(const NodePtr& parent, const std::string& words, std::int64_t price, Point left,
                       const std::string& coin = goldPicture);

}  // namespace qv::ui
