/*
 * Finds the VIP level for a recharge by climbing the table's thresholds, and puts a privilege into
 * the parts of a sentence.
 */
#include "tables/vip.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/writing.h"

namespace qv {

VipLevel getVipLevel(double recharge) {
  auto table = getDataTable("VIP");
  VipLevel result;
  for (int level = 0; const DataRow* row = table->row(level); ++level) {
    double threshold = row->number("Recharge");
    // With thresholds 0, 10 and 50, a recharge of 30 passes rows 0 and 1 and stops at row 2: level
    // 1, 20 missing, next at 50. Beyond the last row nothing is missing.
    result = {std::max(level - 1, 0), std::max(threshold - recharge, 0.0), threshold};
    if (recharge < threshold) return result;
    result.level = level;
  }
  return result;
}

std::vector<SentencePart> privilegeSentence(const DataRow& privilege, const Value& value) {
  const std::string before = LSTR(privilege.text("Pre Display")),
                    after = LSTR(privilege.text("Post Display"));
  if (!value.isNumber()) return sentenceParts(before + "%s" + after, {LSTR(privilege.text("Mid Display"))});
  // A lone percent sign is left to percentText and stays out of the format string.
  if (after == "%") return sentenceParts(before + "%s", {percentText(value.number())});
  return sentenceParts(before + "%d" + after, {value});
}

}  // namespace qv
