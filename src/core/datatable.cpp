/*
 * Turns CSV tables into rows that are found by a chain of keys, and keeps each loaded table in one
 * cache shared by the whole program. getDataTable looks there first and otherwise reads the file
 * and hands its text to DataTable::parse. That reads a line of type codes and a line of names,
 * then splits every further line, converts its cells by column type and files the row under its
 * keys. The rows share the table's header, through which they find a column by name. Malformed
 * lines throw with path and line number, while unreadable numbers count as 0.
 */
#include "core/datatable.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <stdexcept>

#include "core/text.h"
#include "host/files.h"
#include "host/log.h"
#include "host/protect.h"

namespace qv {

namespace {

[[noreturn]] void fail(std::string_view path, size_t line, const std::string& what) {
  throw std::runtime_error(std::string(path) + ":" + std::to_string(line) + ": " + what);
}

// Takes the next non-empty line off the text and counts lines as it goes.
bool nextLine(std::string_view& rest, std::string_view& line, size_t& number) {
  while (!rest.empty()) {
    size_t end = rest.find('\n');
    // The line ends at whichever of the two break characters comes first. npos is the largest
    // size_t, so min also copes with one or both missing.
    end = std::min(end, rest.substr(0, end).find('\r'));
    line = rest.substr(0, end);
    if (end == std::string_view::npos) {
      rest = {};
    } else {
      // A carriage return followed by a line feed is one break; either of them alone is one too.
      size_t skip = rest[end] == '\r' && end + 1 < rest.size() && rest[end + 1] == '\n' ? 2 : 1;
      rest.remove_prefix(end + skip);
    }
    // Empty lines are counted as well, so that the numbers in error messages match the file.
    ++number;
    if (!line.empty()) return true;
  }
  return false;
}

// Splits at commas outside quotes, where a doubled quote stands for one. The line a,"b,""c""",
// gives three cells: a, then b,"c" and an empty one after the last comma.
void splitCells(std::string_view line, std::vector<std::string>& cells, std::string_view path,
                size_t number) {
  // The texts of the line before make room for those of this one.
  size_t count = 0;
  // Hands out an old string if one is left, else a new one. Adding one may move the vector, so the
  // reference is good only until the next call.
  auto next = [&]() -> std::string& {
    if (count == cells.size()) cells.emplace_back();
    return cells[count++];
  };
  size_t at = 0;
  while (true) {
    if (at < line.size() && line[at] == '"') {
      std::string& cell = next();
      cell.clear();
      size_t from = at + 1;
      while (true) {
        size_t quote = line.find('"', from);
        // The line was cut at its break before this, so a quoted cell cannot run on into the next
        // line.
        if (quote == std::string_view::npos) fail(path, number, "unmatched \"");
        cell.append(line.substr(from, quote - from));
        from = quote + 1;
        if (from >= line.size() || line[from] != '"') break;
        cell.push_back('"');
        ++from;
      }
      // Anything between the closing quote and the next comma is dropped.
      at = line.find(',', from);
    } else {
      size_t comma = line.find(',', at);
      next() = line.substr(at, comma == std::string_view::npos ? comma : comma - at);
      at = comma;
    }
    if (at == std::string_view::npos) break;
    ++at;
  }
  // Cuts off leftovers from a longer line before; without it they would pass for cells of this
  // one.
  cells.resize(count);
}

// Reads decimal and hexadecimal numbers with an optional sign and blanks around them: " -0x1F " is
// -31. The whole text has to be a number, so "12abc" gives 0, as do an empty cell and a value out
// of range.
double parseNumber(std::string_view text) {
  size_t first = text.find_first_not_of(" \t");
  if (first == std::string_view::npos) return 0;
  text = text.substr(first, text.find_last_not_of(" \t") - first + 1);
  bool negative = text.front() == '-';
  // The sign is taken off by hand because std::from_chars accepts no plus, and because it may
  // stand before 0x.
  if (negative || text.front() == '+') text.remove_prefix(1);
  // Words such as "nan" and "inf" are no numbers in a table.
  if (text.empty() || (text.front() != '.' && !std::isdigit(static_cast<unsigned char>(text.front()))))
    return 0;
  double number = 0;
  const char* end = text.data() + text.size();
  if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
    unsigned long long whole = 0;
    // Starts behind the prefix, which std::from_chars does not skip in base 16.
    auto result = std::from_chars(text.data() + 2, end, whole, 16);
    if (result.ec != std::errc() || result.ptr != end) return 0;
    number = static_cast<double>(whole);
  } else {
    auto result = std::from_chars(text.data(), end, number);
    if (result.ec != std::errc() || result.ptr != end) return 0;
  }
  return negative ? -number : number;
}

// What a column holds, read from its type code.
struct ColumnType {
  char element = 0;  // N, S, B, T, or another letter for plain text
  bool list = false;
  bool key = false;
  bool skipped = false;
};

// Reads the code from the left: K marks a key, A a list, and the first other letter is the element
// type and ends the reading. KN is a numeric key and AS a list of texts. An empty code means that
// the column is skipped.
ColumnType parseType(std::string_view code) {
  ColumnType type;
  type.skipped = code.empty();
  while (!code.empty()) {
    char letter = code.front();
    code.remove_prefix(1);
    if (letter == 'O') {
      // Forgets the letters before it, so a K or A counts only after the last O.
      type = ColumnType();
    } else if (letter == 'K' && !type.key && !type.list) {
      type.key = true;
    } else if (letter == 'A' && !type.list) {
      type.list = true;
    } else {
      type.element = letter;
      break;
    }
  }
  return type;
}

Value parseElement(char element, std::string_view text) {
  switch (element) {
    case 'N':
      return parseNumber(text);
    case 'B':
      return toboolean(text);
    case 'S':
    case 'T':
      // An empty cell is nil for these two types, but an empty text for the letters that fall to
      // the default.
      return text.empty() ? Value() : Value(text);
    default:
      return Value(text);
  }
}

// Every piece that is not empty is followed by one empty element: 1;2 reads as 1, 0, 2, 0.
Value parseList(char element, std::string_view text) {
  Value list = Value::table();
  auto add = [&](std::string_view piece) {
    Value value = parseElement(element, piece);
    // Empty pieces are nil in lists of type S or T and vanish here, so a;b keeps just its two
    // texts. In a numeric list they become 0.
    if (!value.isNil()) list.append(std::move(value));
  };
  while (true) {
    size_t end = text.find(';');
    std::string_view piece = text.substr(0, end);
    add(piece);
    if (!piece.empty()) add({});
    if (end == std::string_view::npos) return list;
    text.remove_prefix(end + 1);
    // A closing semicolon adds no further element.
    if (text.empty()) return list;
  }
}

// Takes the two header lines off the text.
std::vector<ColumnType> readHead(std::string_view& content, DataColumns& columns, std::string_view path,
                                 size_t& number) {
  std::string_view line;
  std::vector<std::string> codes;
  if (!nextLine(content, line, number)) fail(path, number, "no type row");
  splitCells(line, codes, path, number);
  if (!nextLine(content, line, number)) fail(path, number, "no name row");
  splitCells(line, columns.names, path, number);
  // A name without a type code gets an empty one and is skipped; codes beyond the last name are
  // dropped.
  codes.resize(columns.names.size());

  std::vector<ColumnType> types;
  for (size_t i = 0; i < codes.size(); ++i) {
    types.push_back(parseType(codes[i]));
    if (types[i].key) columns.keys.push_back(columns.names[i]);
    // Skipped columns get no place, so asking a row for one fails as if the table lacked it. If a
    // name occurs twice, the later column is the one found.
    if (!types[i].skipped) columns.places[columns.names[i]] = i;
  }
  if (columns.keys.empty()) fail(path, number, "Primary key not found on table: " + std::string(path));
  return types;
}

// What a row holds in each column, from the cells of its line.
std::vector<Value> readCells(const std::vector<std::string>& cells, const DataColumns& columns,
                             const std::vector<ColumnType>& types, std::string_view path, size_t number) {
  std::vector<Value> values(types.size());
  for (size_t i = 0; i < types.size(); ++i) {
    const ColumnType& type = types[i];
    if (type.skipped) continue;
    const bool absent = i >= cells.size();
    // A line may be shorter than the header: a missing number reads as 0 and a missing text stays
    // nil. Lists and booleans must have their cell.
    if (absent && (type.list || type.element == 'B'))
      fail(path, number, "no cell for the column \"" + columns.names[i] + "\"");
    const std::string_view text = absent ? std::string_view() : std::string_view(cells[i]);
    if (type.list) {
      values[i] = parseList(type.element, text);
    } else if (!absent || type.element == 'N') {
      values[i] = parseElement(type.element, text);
    }
  }
  return values;
}

// The key chain of a row.
std::vector<DataKey> keysOf(const std::vector<Value>& values, const std::vector<ColumnType>& types) {
  std::vector<DataKey> chain;
  for (size_t i = 0; i < types.size(); ++i) {
    // An empty text key is left out, so the chain of such a row is shorter and the row sits at a
    // higher level. An empty numeric key is 0 and stays in the chain.
    if (!types[i].key || types[i].skipped || values[i].isNil()) continue;
    chain.push_back(values[i].isNumber() ? DataKey(values[i].number()) : DataKey(textOf(values[i])));
  }
  return chain;
}

std::unordered_map<std::string, std::shared_ptr<const DataTable>>& cache() {
  static std::unordered_map<std::string, std::shared_ptr<const DataTable>> tables;
  return tables;
}

}  // namespace

const Value& DataRow::operator[](ColumnName column) const {
  auto found = header->places.find(column);
  if (found == header->places.end()) {
    throw std::runtime_error("the table " + header->table + " has no column \"" + std::string(column) + "\"");
  }
  return cells[found->second];
}

// For columns that a table may lack. The name comes as a std::string, so it is checked at run time
// and not against the list of all columns.
const Value& DataRow::optional(const std::string& column) const {
  return header->places.contains(column) ? (*this)[column] : nil;
}

std::vector<int> DataRow::integers(ColumnName column) const {
  std::vector<int> result;
  for (const auto& entry : (*this)[column].entries()) {
    // Removes the zeros that parseList puts in between: the cell 1;2 is held as 1, 0, 2, 0 and
    // comes out as 1, 2. A 0 that was written in the table is lost as well.
    if (entry.value.number() != 0) result.push_back(entry.value.integer());
  }
  return result;
}

std::vector<std::string> DataRow::texts(ColumnName column) const {
  std::vector<std::string> result;
  // Unlike integers, this keeps empty elements.
  for (const auto& entry : (*this)[column].entries()) result.push_back(entry.value.text());
  return result;
}

std::shared_ptr<const DataTable> DataTable::parse(std::string name, std::string_view path,
                                                  std::string_view content) {
  auto table = std::make_shared<DataTable>();
  table->tableName = std::move(name);
  table->header = std::make_shared<DataColumns>();
  table->header->table = table->tableName;
  size_t number = 0;
  const std::vector<ColumnType> types = readHead(content, *table->header, path, number);

  std::string_view line;
  std::vector<std::string> cells;
  while (nextLine(content, line, number)) {
    splitCells(line, cells, path, number);
    auto row = std::make_unique<DataRow>();
    row->header = table->header;
    row->cells = readCells(cells, *table->header, types, path, number);
    const std::vector<DataKey> chain = keysOf(row->cells, types);
    if (chain.empty()) fail(path, number, "a row without a key");
    // Comes before the row joins `order`, because filing may take a replaced row out of it.
    // `storage` owns the rows; the levels and `order` only point to them.
    table->file(chain, row.get(), path);
    table->order.push_back(row.get());
    table->storage.push_back(std::move(row));
  }
  // A row that another one has replaced under its keys is still found by its name.
  if (!table->header->places.contains("Name")) return table;
  // Goes through `storage`, which unlike `order` still holds the replaced rows. Among rows of the
  // same name the last one is found.
  for (const auto& row : table->storage) {
    const Value& rowName = (*row)["Name"];
    if (rowName.isText()) table->top.entries[DataKey(rowName.text())].row = row.get();
  }
  return table;
}

// All keys but the last lead down through levels, which are made as needed; the last one holds the
// row. With the keys 3 and 1, entry 3 at the top leads to a level whose entry 1 is the row.
void DataTable::file(const std::vector<DataKey>& chain, const DataRow* row, std::string_view path) {
  DataLevel* level = &top;
  for (size_t i = 0; i + 1 < chain.size(); ++i) {
    auto& next = level->entries[chain[i]].level;
    if (!next) next = std::make_unique<DataLevel>();
    level = next.get();
  }
  DataLevel::Entry& entry = level->entries[chain.back()];
  // A duplicate is reported but does not stop the loading. The later row takes the place, and the
  // earlier one leaves `order`.
  if (entry.row) {
    const DataKey& last = chain.back();
    host::reportFailure("Primary key '" + (last.isText ? last.text : textOf(last.number)) +
                        "' duplicated on table: " + std::string(path));
    std::erase(order, entry.row);
  }
  entry.row = row;
}

std::shared_ptr<const DataTable> getDataTable(TableName name) {
  // Creates an empty entry for a name not seen before. The entry is filled only once parsing has
  // succeeded, so after a failure the next call tries the file again.
  auto& table = cache()[std::string(name)];
  if (table) return table;
  const std::string path = "tables/" + std::string(name) + ".csv";
  auto content = host::KorvaxGetFileData(path);
  if (!content) {
    host::KorvaxLog(path);
    throw std::runtime_error("no data table " + path);
  }
  return table = DataTable::parse(std::string(name), path, *content);
}

void clearDataTable() {
  // Whoever still holds a shared_ptr to a table keeps it with its rows; the next getDataTable
  // reads the file anew.
  cache().clear();
}

void provideDataTable(std::shared_ptr<const DataTable> table) {
  // Replaces a table already cached under that name. std::move is only a cast, and the pointer is
  // emptied inside the assignment, after name() has been read.
  cache()[table->name()] = std::move(table);
}

}  // namespace qv
