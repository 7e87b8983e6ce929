#pragma once

#include <concepts>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace qv {

// A value of the data that the game reads and passes around: nothing (nil), a flag, a number, a text, or an
// ordered table of them. Cells of data tables, layout trees, event arguments and dumps are Values.
//
// A table keeps its entries in the order in which they were set. Keys are texts or numbers; a list is a table
// with the keys 1, 2, 3. Copies are cheap, and changing one never changes another.
class Value {
 public:
  enum class Kind { Nil, Flag, Number, Text, Table };
  struct Entry;

  Value() = default;
  Value(std::nullptr_t) {}
  Value(bool flag) : content(flag) {}
  template <typename Number>
  requires(std::integral<Number> || std::floating_point<Number>) Value(Number number)
      : content(static_cast<double>(number)) {}
  Value(const char* text) : content(std::string(text)) {}
  Value(std::string text) : content(std::move(text)) {}
  Value(std::string_view text) : content(std::string(text)) {}

  // An empty table.
  static Value table();
  // A list of the given values.
  static Value list(std::initializer_list<Value> items = {});
  // A table with the given entries, as in Value::record({{"id", 7}, {"name", "Axe"}}).
  static Value record(std::initializer_list<std::pair<Value, Value>> entries);

  Kind kind() const { return static_cast<Kind>(content.index()); }
  bool isNil() const { return kind() == Kind::Nil; }
  bool isNumber() const { return kind() == Kind::Number; }
  bool isText() const { return kind() == Kind::Text; }
  bool isTable() const { return kind() == Kind::Table; }
  // True for everything but nil and false: the meaning of "has a value" in the rules of the game.
  bool present() const;

  // The content when it is of that kind, else the fallback.
  bool flag(bool fallback = false) const;
  double number(double fallback = 0) const;
  int integer(int fallback = 0) const { return static_cast<int>(number(fallback)); }
  const std::string& text() const;
  std::string text(std::string_view fallback) const;

  // The entry under a key, or nil. On anything but a table: nil.
  const Value& operator[](const Value& key) const;
  const Value& operator[](std::string_view key) const;
  const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Value& operator[](int key) const;
  bool has(const Value& key) const { return !(*this)[key].isNil(); }

  // The entries of a table in order; empty for anything else.
  const std::vector<Entry>& entries() const;
  // The number of entries.
  size_t size() const;

  // Sets an entry; nil removes it. A nil value becomes a table first.
  void set(const Value& key, Value value);
  // Adds a value under the next number of a list.
  void append(Value value);

  bool operator==(const Value& other) const;

 private:
  struct Table;
  Table& writableTable();

  std::variant<std::monostate, bool, double, std::string, std::shared_ptr<Table>> content;
};

struct Value::Entry {
  Value key;
  Value value;
};

// What an empty place holds, for those who give a value back by reference.
extern const Value nil;

inline size_t Value::size() const {
  return entries().size();
}

// How a value reads in logs and labels: numbers with up to 14 significant digits, "nil", "true", texts as
// they are, tables with their first entries, as in table[a=1,b=2,].
std::string textOf(const Value& value);

// A number with up to 14 significant digits and no needless zeros: 3, 0.5, 1e+20.
std::string textOf(double number);

}  // namespace qv
