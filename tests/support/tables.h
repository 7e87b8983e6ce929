#pragma once

#include <string>

#include "core/datatable.h"

namespace qv {

// Puts a small table in the place of the packaged one, until clearDataTable. The columns that it leaves out
// are there, and empty.
inline void provideTable(const std::string& name, std::string content) {
  const size_t codes = content.find('\n'), names = content.find('\n', codes + 1);
  const auto given = DataTable::parse(name, name, content.substr(0, names + 1));
  std::string moreCodes, moreNames;
  for (const std::string& column : getDataTable(name)->columns().names) {
    if (given->columns().places.contains(column)) continue;
    moreCodes += ",S";
    moreNames += "," + column;
  }
  content.insert(names, moreNames).insert(codes, moreCodes);
  provideDataTable(DataTable::parse(name, name, content));
}

}  // namespace qv
