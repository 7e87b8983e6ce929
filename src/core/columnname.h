#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <string_view>

namespace qv {

// The tables in data/tables and the columns of all of them, sorted. The build writes these lists.
inline constexpr std::string_view tableNames[] = {
#include "core/tablenames.inc"
};
inline constexpr std::string_view tableColumns[] = {
#include "core/tablecolumns.inc"
};

// The name of a data table. One that is written in the code and that data/tables lacks does not compile; one
// that is made at run time is a std::string, and getDataTable refuses it.
class TableName {
 public:
  consteval TableName(const char* name) : name(name) {
    if (!std::ranges::binary_search(tableNames, this->name)) throw "data/tables has no such table";
  }
  TableName(const std::string& name) : name(name) {}
  constexpr operator std::string_view() const { return name; }

 private:
  std::string_view name;
};

// The name of a column, likewise: one that no table has does not compile, and a row refuses one that its own
// table lacks.
class ColumnName {
 public:
  consteval ColumnName(const char* name) : name(name) {
    if (!std::ranges::binary_search(tableColumns, this->name))
      throw "no table in data/tables has this column";
  }
  ColumnName(const std::string& name) : name(name) {}
  constexpr operator std::string_view() const { return name; }

 private:
  std::string_view name;
};

// Several of them, as in: for (const ColumnName drop : ColumnNames{"Drop 1", "Drop 2"})
using ColumnNames = std::initializer_list<ColumnName>;

}  // namespace qv
