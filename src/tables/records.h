#pragma once

#include <map>
#include <memory>

#include "core/datatable.h"

namespace qv {

// The rows of a data table as typed records, made at the first look-up. When the table has been read again,
// so are they; a record that somebody holds stays as it is.
template <typename Key, typename Record>
class TableRecords {
 public:
  // `read` gives the record of a row its key and its values.
  TableRecords(TableName table, void (*read)(const DataRow& row, Key& key, Record& record))
      : name(table), read(read) {}

  // The record under the key, or nullptr.
  std::shared_ptr<const Record> find(const Key& key) {
    refresh();
    auto found = records->find(key);
    if (found == records->end()) return nullptr;
    return std::shared_ptr<const Record>(records, &found->second);
  }

  // The record under the key, or an empty one.
  std::shared_ptr<const Record> get(const Key& key) {
    static const auto empty = std::make_shared<const Record>();
    auto record = find(key);
    return record ? record : empty;
  }

  // All of them, by key.
  std::shared_ptr<const std::map<Key, Record>> all() {
    refresh();
    return records;
  }

 private:
  void refresh() {
    auto table = getDataTable(name);
    if (table == source) return;
    auto fresh = std::make_shared<std::map<Key, Record>>();
    for (const DataRow* row : table->rows()) {
      Key key{};
      Record record;
      read(*row, key, record);
      fresh->emplace(std::move(key), std::move(record));
    }
    source = std::move(table);
    records = std::move(fresh);
  }

  TableName name;
  void (*read)(const DataRow&, Key&, Record&);
  std::shared_ptr<const DataTable> source;
  std::shared_ptr<const std::map<Key, Record>> records;
};

}  // namespace qv
