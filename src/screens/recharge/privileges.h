#pragma once

#include <vector>

#include "core/text.h"

namespace qv::ui::recharge {

using PrivilegeLine = std::vector<SentencePart>;

// What a VIP level brings that the one below it does not.
std::vector<PrivilegeLine> getDetail(int vip);

}  // namespace qv::ui::recharge
