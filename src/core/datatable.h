#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/columnname.h"
#include "core/value.h"

namespace qv {

// The header of a data table: column names with their place in a row.
struct DataColumns {
  std::string table;
  std::vector<std::string> names;
  std::vector<std::string> keys;  // the columns by which a row is found
  std::unordered_map<std::string_view, size_t> places;
};

// One row of a data table. Rows are shared and never change; a column that the row does not fill reads as
// nil. Whoever asks for one that the table lacks has made a mistake: std::runtime_error names both.
class DataRow {
 public:
  const Value& operator[](ColumnName column) const;
  bool has(ColumnName column) const { return !(*this)[column].isNil(); }
  double number(ColumnName column, double fallback = 0) const { return (*this)[column].number(fallback); }
  int integer(ColumnName column, int fallback = 0) const { return (*this)[column].integer(fallback); }
  const std::string& text(ColumnName column) const { return (*this)[column].text(); }
  bool flag(ColumnName column) const { return (*this)[column].flag(); }
  // The numbers of a list column without the zeros that pad it.
  std::vector<int> integers(ColumnName column) const;
  std::vector<std::string> texts(ColumnName column) const;
  // The cell of a column that only some tables or versions of them have; nil without it.
  const Value& optional(const std::string& column) const;

  const DataColumns& columns() const { return *header; }

 private:
  friend class DataTable;
  std::shared_ptr<const DataColumns> header;
  std::vector<Value> cells;
};

// A key of a row: a number or a text. Numbers come before texts in every walk.
class DataKey {
 public:
  template <typename Number>
  requires(std::integral<Number> || std::floating_point<Number>) DataKey(Number number)
      : number(static_cast<double>(number)), isText(false) {}
  DataKey(const char* text) : text(text), isText(true) {}
  DataKey(std::string text) : text(std::move(text)), isText(true) {}
  DataKey(std::string_view text) : text(text), isText(true) {}

  bool operator<(const DataKey& other) const {
    if (isText != other.isText) return other.isText;
    return isText ? text < other.text : number < other.number;
  }

  double number = 0;
  std::string text;
  bool isText;
};

// The rows that share the first keys of their key chain, by the next key.
struct DataLevel {
  struct Entry {
    const DataRow* row = nullptr;
    std::unique_ptr<DataLevel> level;
  };
  std::map<DataKey, Entry> entries;

  // The row under the chain of keys, or nullptr.
  template <typename... Keys>
  const DataRow* row(const DataKey& key, const Keys&... keys) const {
    auto found = entries.find(key);
    if (found == entries.end()) return nullptr;
    if constexpr (sizeof...(keys) == 0) {
      return found->second.row;
    } else {
      return found->second.level ? found->second.level->row(keys...) : nullptr;
    }
  }
  // The level under a key, or nullptr.
  const DataLevel* level(const DataKey& key) const {
    auto found = entries.find(key);
    return found == entries.end() ? nullptr : found->second.level.get();
  }
};

// A data table of the game: rows under the values of their key columns, taken left to right. A row with a
// `Name` is found by that name, too.
//
// Tables are CSV files with two header lines, type codes and column names. Codes: N number, S text, B flag,
// T text key, AN AS AB AT lists cut at ";"; a K in front marks a key column; an empty code skips the column.
// Text keys stay keys in the rows: compare them as they are, and show them through `LSTR`.
class DataTable {
 public:
  // Reads a table from the content of its file. Throws std::runtime_error that names file and line.
  static std::shared_ptr<const DataTable> parse(std::string name, std::string_view path,
                                                std::string_view content);

  const std::string& name() const { return tableName; }
  const DataColumns& columns() const { return *header; }

  template <typename... Keys>
  const DataRow* row(const DataKey& key, const Keys&... keys) const {
    return top.row(key, keys...);
  }
  const DataLevel* level(const DataKey& key) const { return top.level(key); }
  const DataLevel& levels() const { return top; }

  // Every row once, in the order of the file.
  const std::vector<const DataRow*>& rows() const { return order; }

 private:
  void file(const std::vector<DataKey>& chain, const DataRow* row, std::string_view path);

  std::string tableName;
  std::shared_ptr<DataColumns> header;
  std::vector<std::unique_ptr<DataRow>> storage;
  std::vector<const DataRow*> order;
  DataLevel top;
};

// The table of that name: "tables/NAME.csv" of the package, read at first use and kept. Whoever keeps the
// table, or a row of it, longer than a call holds the pointer. Throws when there is none.
std::shared_ptr<const DataTable> getDataTable(TableName name);

// One cell, or nil when a key leads nowhere.
template <typename... Keys>
Value lookupDataTable(TableName name, ColumnName column, const DataKey& key, const Keys&... keys) {
  const DataRow* row = getDataTable(name)->row(key, keys...);
  return row ? (*row)[column] : Value();
}

// Forgets every table, so that the next use reads it again.
void clearDataTable();

// Puts a table in place of the one in the package, for tests and tools; clearDataTable forgets it.
void provideDataTable(std::shared_ptr<const DataTable> table);

}  // namespace qv
