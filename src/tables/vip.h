#pragma once

namespace qv {

// The VIP level that a player's total recharge gives, what is still missing for the next one, and where that
// begins.
struct VipLevel {
  int level = 0;
  double missing = 0;
  double nextRecharge = 0;
};
VipLevel getVipLevel(double recharge = 0);

}  // namespace qv
