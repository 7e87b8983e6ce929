#include "check.h"

#include <cstdio>
#include <filesystem>

#include "host/files.h"
#include "host/listfile.h"
#include "tables/items.h"

void Report::mistake(const std::string& sentence) {
  constexpr size_t most = 200;
  if (told.insert(sentence).second && told.size() <= most) std::printf("%s\n", sentence.c_str());
}

void Report::mistake(const std::string& table, const std::string& place, const std::string& what) {
  tables.insert(table);
  mistake(table + " [" + place + "]: " + what);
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

std::string rowOf(const qv::DataRow& row) {
  std::string name = "data/tables/" + row.columns().table + ".csv";
  for (const std::string& key : row.columns().keys) name += ", " + key + " " + qv::textOf(row[key]);
  return name;
}

std::set<std::string> wordsIn(const char* path) {
  std::set<std::string> words;
  for (host::ListFile list(path); list.next();) {
    for (std::string word; !(word = list.word()).empty();) words.insert(word);
  }
  return words;
}

std::string codeOf(const std::string& folder) {
  std::string code;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.is_regular_file()) code += host::readFile(file.path()).value_or("");
  }
  return code;
}

std::string keyOf(const qv::DataRow& row, const std::vector<std::string>& keyColumns) {
  std::string text;
  for (const std::string& column : keyColumns) {
    if (!text.empty()) text += ", ";
    text += qv::textOf(row[column]);
  }
  return text;
}
