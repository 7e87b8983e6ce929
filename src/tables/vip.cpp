#include "tables/vip.h"

#include <algorithm>

#include "core/datatable.h"

namespace qv {

VipLevel getVipLevel(double recharge) {
  auto table = getDataTable("VIP");
  VipLevel result;
  for (int level = 0; const DataRow* row = table->row(level); ++level) {
    double threshold = row->number("Recharge");
    result = {std::max(level - 1, 0), std::max(threshold - recharge, 0.0), threshold};
    if (recharge < threshold) return result;
    result.level = level;
  }
  return result;
}

}  // namespace qv
