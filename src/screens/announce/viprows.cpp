/*
 * Compares two rows of the VIP table, privilege by privilege, and makes a sentence of the later
 * value where they differ. A level without a row gives an empty list.
 */
#include "screens/announce/viprows.h"

#include "core/datatable.h"
#include "tables/vip.h"

namespace qv::ui {

std::vector<VipRow> vipRows(int previousLevel, int level) {
  std::vector<VipRow> rows;
  auto levels = getDataTable("VIP");
  const DataRow* before = levels->row(previousLevel);
  const DataRow* now = levels->row(level);
  if (!before || !now) return rows;
  auto privileges = getDataTable("Privilege");
  // A gap in the numbers ends the list.
  for (int id = 1; const DataRow* privilege = privileges->row(id); ++id) {
    const std::string& name = privilege->text("Name");
    // The name of the privilege is also the column to read in both VIP rows.
    const Value& value = (*now)[name];
    if (!privilege->flag("Tutorial Display") || value == (*before)[name]) continue;
    rows.push_back(privilegeSentence(*privilege, value));
  }
  return rows;
}

}  // namespace qv::ui
