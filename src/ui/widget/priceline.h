#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/writing.h"
#include "view/resources.h"

namespace qv::ui {

// Words, a coin and an amount in one row, which begins at the given point.
struct PriceLine {
  NodePtr row;
  std::shared_ptr<Label> amount;

  void set(std::int64_t price) { setString(amount, formatNumWithComma(price)); }
};
PriceLine addPriceLine(const NodePtr& parent, const std::string& words, std::int64_t price, Point left,
                       std::string_view payType = "gold");

// The picture of a shop's currency: "gold", "diamond", "crusadepoint", "arenapoint" or "guildpoint"; "" for
// any other.
std::string getCoinRes(std::string_view payType);

}  // namespace qv::ui
