#pragma once

#include <vector>

#include "core/datatable.h"
#include "core/text.h"

namespace qv {

// The VIP level that a player's total recharge gives, what is still missing for the next one, and where that
// begins.
struct VipLevel {
  int level = 0;
  double missing = 0;
  double nextRecharge = 0;
};
VipLevel getVipLevel(double recharge = 0);

// What a VIP level brings, in words: a row of the table "Privilege" with the level's value for it.
std::vector<SentencePart> privilegeSentence(const DataRow& privilege, const Value& value);

}  // namespace qv
