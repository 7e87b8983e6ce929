#pragma once

#include "core/datatable.h"

namespace qv {

// Puts a small table in the place of the packaged one, until clearDataTable.
inline void provideTable(const char* name, const char* content) {
  provideDataTable(DataTable::parse(name, name, content));
}

}  // namespace qv
