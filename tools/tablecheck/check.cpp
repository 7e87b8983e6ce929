/*
 * Turns broken rules into sentences, prints them and remembers what they were about. The row and
 * cell checks build a sentence, note the table and the row as faulty and hand it to the
 * one-argument mistake, which alone prints. The sets filled on the way are what count,
 * faultyTables and isFaulty answer from. The free functions at the end name rows and gather words
 * for the families of checks.
 */
#include "check.h"

#include <cstdio>
#include <filesystem>
#include <sstream>

#include "host/files.h"
#include "host/listfile.h"
#include "host/spelling.h"
#include "tables/items.h"

void Report::mistake(const std::string& sentence) {
  constexpr size_t most = 200;
  // The set grows past the limit while printing stops, so count() stays right: the 200th sentence
  // is still printed, the 201st is only counted.
  if (told.insert(sentence).second && told.size() <= most) std::printf("%s\n", sentence.c_str());
}

void Report::mistake(const std::string& table, const std::string& place, const std::string& what) {
  tables.insert(table);
  const std::string file = "data/tables/" + table + ".csv";
  // A table gets its path only if that file exists from the working directory; other names, such
  // as a path with a line number from the glossary, are printed as they came.
  mistake((std::filesystem::exists(file) ? file : table) + (place.empty() ? "" : ", " + place) + ": " + what);
}

void Report::expect(bool condition, const qv::DataRow& row, const std::string& what) {
  if (condition) return;
  tables.insert(row.columns().table);
  // The address is kept, so isFaulty knows only this very DataRow object, not a copy of it.
  rows.insert(&row);
  mistake(rowOf(row) + ": " + what);
}

void Report::expect(bool condition, const qv::DataRow& row, qv::ColumnName column, const std::string& what) {
  // What else is wrong with a cell mostly follows.
  const std::string cell = condition ? "" : rowOf(row) + ", " + std::string(column);
  // Only the first mistake of a cell is told, so callers put the most basic rule first. A
  // condition that holds returns before the insert, which keeps the empty string out of cells.
  if (condition || !cells.insert(cell).second) return;
  tables.insert(row.columns().table);
  rows.insert(&row);
  mistake(cell + ": " + what);
}

void Report::range(const qv::DataRow& row, qv::ColumnName column, double lowest, double highest) {
  const double number = row.number(column);
  // Both ends belong to the range, so 0 to 0 demands exactly 0.
  expect(number >= lowest && number <= highest, row, column,
         qv::textOf(number) + " is out of range, " + qv::textOf(lowest) + " to " + qv::textOf(highest));
}

void Report::equal(const qv::DataRow& row, qv::ColumnName column, const qv::Value& wanted,
                   const std::string& reason) {
  // Compared as text, so values of different types are equal if textOf writes them alike.
  const std::string stands = qv::textOf(row[column]), belongs = qv::textOf(wanted);
  expect(stands == belongs, row, column, "\"" + stands + "\" should be \"" + belongs + "\", " + reason);
}

void Report::choice(const qv::DataRow& row, qv::ColumnName column, const std::vector<std::string>& words) {
  const std::string mistake = host::notKnown(qv::textOf(row[column]), "choice", words);
  expect(mistake.empty(), row, column, mistake);
}

void Report::reference(const qv::DataRow& row, qv::ColumnName column, qv::TableName other) {
  const auto target = qv::getDataTable(other);
  const qv::Value& cell = row[column];
  // A single number becomes a list of one. As a cell is told once, a list with two unknown ids
  // names only the first.
  for (const int id : cell.isTable() ? row.integers(column) : std::vector<int>{cell.integer()}) {
    expect(id == 0 || target->row(id) || target->level(id), row, column,
           "data/tables/" + std::string(other) + ".csv has no row " + std::to_string(id));
  }
}

void Report::usable(const qv::DataRow& row, qv::ColumnName column) {
  const int item = row.integer(column);
  const auto profile = qv::itemProfile(item);
  expect(item == 0 || (profile && profile->isOfUse()), row, column,
         "nobody can use item " + std::to_string(item));
}

bool isGear(const qv::DataRow& item) {
  return item.text("Category") == "EQUIP.PARTS" || item.text("Category") == "EQUIP.SYNTHETICS";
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

std::set<std::string> textsInCode(const std::string& folder) {
  std::set<std::string> texts;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    // A file that cannot be read counts as empty and adds nothing.
    std::istringstream code(host::readFile(file.path()).value_or(""));
    // Splits at every quote without telling inside from outside: f("a", "b") gives f(, a, the
    // comma with its blank, b and the closing bracket.
    for (std::string part; std::getline(code, part, '"');) texts.insert(part);
  }
  return texts;
}
