#pragma once

#include <string>
#include <vector>

namespace qv::ui::recharge {

// A line about a VIP level: what stands before the value, the value, and what follows it.
struct PrivilegeLine {
  std::string pre, mid, post;
};

// What a VIP level brings that the one below it does not.
std::vector<PrivilegeLine> getDetail(int vip);

}  // namespace qv::ui::recharge
