/*
 * Finds the code's row in the `errorinfo` table and translates its text; an unknown code comes
 * back as it is.
 */
#include "net/errorinfo.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"

namespace qv {

std::string errorText(std::string_view code) {
  const auto errors = getDataTable("errorinfo");
  const DataRow* row = errors->row(code);
  return row ? T(LSTR(row->text("text"))) : std::string(code);
}

}  // namespace qv
