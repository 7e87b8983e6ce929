#pragma once

#include <vector>

#include "core/text.h"

namespace qv::ui {

// What the later of two VIP levels brings, for each privilege that they hold differently.
using VipRow = std::vector<SentencePart>;
std::vector<VipRow> vipRows(int previousLevel, int level);

}  // namespace qv::ui
