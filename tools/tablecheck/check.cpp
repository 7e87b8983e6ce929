#include "check.h"

#include <cstdio>

#include "tables/items.h"

void Report::mistake(const std::string& table, const std::string& place, const std::string& what) {
  tables.insert(table);
  if (++mistakes <= 200) std::printf("%s [%s]: %s\n", table.c_str(), place.c_str(), what.c_str());
}

void Report::references(qv::TableName table, qv::ColumnName column, qv::TableName other) {
  auto target = qv::getDataTable(other);
  for (const qv::DataRow* row : qv::getDataTable(table)->rows()) {
    const qv::Value& cell = (*row)[column];
    std::vector<int> ids = cell.isTable() ? row->integers(column) : std::vector<int>{cell.integer()};
    for (int id : ids) {
      expect(id == 0 || target->row(id) || target->level(id), std::string(table), std::string(column),
             "no " + std::string(other) + " " + std::to_string(id));
    }
  }
}

bool isOfUse(int item) {
  const auto profile = qv::itemProfile(item);
  return profile && profile->isOfUse();
}

std::string keyOf(const qv::DataRow& row, const std::vector<std::string>& keyColumns) {
  std::string text;
  for (const std::string& column : keyColumns) {
    if (!text.empty()) text += ", ";
    text += qv::textOf(row[column]);
  }
  return text;
}
