#include "net/errorinfo.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/files.h"

namespace qv {

std::string errorText(std::string_view code) {
  static const std::shared_ptr<const DataTable> errors =
      DataTable::parse("errorinfo", "gametable/errorinfo.csv",
                       host::KorvaxGetFileData("gametable/errorinfo.csv").value_or("KS,S\ncode,text\n"));
  const DataRow* row = errors->row(code);
  return row ? T(LSTR(row->text("text"))) : std::string(code);
}

}  // namespace qv
