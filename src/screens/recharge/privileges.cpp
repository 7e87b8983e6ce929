#include "screens/recharge/privileges.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/writing.h"

namespace qv::ui::recharge {

namespace {

std::string shown(const std::string& key) {
  return key.empty() ? "" : LSTR(key);
}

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
    if (!privilege->flag("Display") || !isNew(value, below ? (*below)[name] : Value())) continue;
    lines.push_back(
        {shown(privilege->text("Pre Display")),
         value.isNumber() ? formatNumWithComma(value.integer()) : shown(privilege->text("Mid Display")),
         shown(privilege->text("Post Display"))});
  }
  if (vip > 1 && !lines.empty()) {
    lines.insert(lines.begin() + 1, {LSTR("RECHARGE.INCLUDE"), "VIP" + std::to_string(vip - 1),
                                     LSTR("RECHARGE.ALL_LEVEL_PRIVILEGES")});
  }
  return lines;
}

}  // namespace qv::ui::recharge
