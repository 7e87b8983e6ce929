#pragma once

#include <string>
#include <vector>

namespace qv::ui {

// A privilege that two VIP levels hold differently: the texts around the value, and the value at the later
// level, or the name of what is switched on.
struct VipRow {
  std::string preText;
  std::string midText;
  std::string sufText;
};
std::vector<VipRow> vipRows(int previousLevel, int level);

}  // namespace qv::ui
