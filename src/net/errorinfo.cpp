#include "net/errorinfo.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/files.h"
#include "host/fromfiles.h"

namespace qv {

namespace {
std::shared_ptr<const DataTable> readErrors() {
  const std::string path = "gametable/errorinfo.csv";
  return DataTable::parse("errorinfo", path, host::KorvaxGetFileData(path).value_or("KS,S\ncode,text\n"));
}
}  // namespace

std::string errorText(std::string_view code) {
  static host::FromFiles errors(readErrors);
  const DataRow* row = errors.get()->row(code);
  return row ? T(LSTR(row->text("text"))) : std::string(code);
}

}  // namespace qv
