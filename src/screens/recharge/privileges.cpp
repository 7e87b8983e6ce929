/*
 * Works out which privileges to tell for a VIP level by comparing its row of the VIP table with
 * the row below. The Privilege table supplies the names of the columns to compare, the order and
 * the sentences.
 */
#include "screens/recharge/privileges.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "tables/vip.h"

namespace qv::ui::recharge {

namespace {

// A number counts as new when it is above zero and differs from the one below: 3 after 2 is told,
// 3 after 3 and 0 after 2 are not. Any other value counts only when its flag turns from off to on.
bool isNew(const Value& now, const Value& before) {
  if (now.isNumber()) return now.number() > 0 && !(now == before);
  return now.flag() && !before.flag();
}

}  // namespace

std::vector<PrivilegeLine> getDetail(int vip) {
  std::vector<PrivilegeLine> lines;
  const auto levels = getDataTable("VIP");
  const DataRow* now = levels->row(vip);
  const DataRow* below = levels->row(vip - 1);
  if (!now) return lines;
  // The table has them in the order in which they are told.
  for (const DataRow* privilege : getDataTable("Privilege")->rows()) {
    const std::string& name = privilege->text("Name");
    const Value& value = (*now)[name];
    // Without a row below, an empty value takes its place.
    if (!privilege->flag("Display") || !isNew(value, below ? (*below)[name] : Value())) continue;
    lines.push_back(privilegeSentence(*privilege, value));
  }
  // The sentence about the lower level's privileges goes second, after the first new one.
  // Inserting at begin() + 1 needs at least one line, hence the check for an empty list.
  if (vip > 1 && !lines.empty()) {
    lines.insert(lines.begin() + 1, sentenceParts(LSTR("RECHARGE.INCLUDE"), {vip - 1}));
  }
  return lines;
}

}  // namespace qv::ui::recharge
