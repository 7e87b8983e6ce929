/*
 * Gives the kinds of data that the game passes around one type, whose tables are shared between
 * copies until one copy changes. Reading goes through the typed getters and the lookups, which
 * answer a missing entry or a wrong kind with a fallback or a constant empty object, so that
 * returning a reference needs no special case. Writing goes through `writableTable`, which first
 * makes sure that no other value sees the change. The `textOf` functions render a value for people
 * and cut long tables short.
 */
#include "core/value.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace qv {

struct Value::Table {
  std::vector<Entry> entries;
};

const Value nil;

namespace {
const std::string emptyText;
const std::vector<Value::Entry> noEntries;
}  // namespace

Value Value::table() {
  Value result;
  result.content = std::make_shared<Table>();
  return result;
}

Value Value::list(std::initializer_list<Value> items) {
  Value result = table();
  for (const Value& item : items) result.append(item);
  return result;
}

// Built with `set`, so a repeated key keeps its first place with its last value, and a nil value
// leaves no entry.
Value Value::record(std::initializer_list<std::pair<Value, Value>> entries) {
  Value result = table();
  for (const auto& [key, value] : entries) result.set(key, value);
  return result;
}

bool Value::present() const {
  if (const bool* held = std::get_if<bool>(&content)) return *held;
  return !isNil();
}

bool Value::flag(bool fallback) const {
  const bool* held = std::get_if<bool>(&content);
  return held ? *held : fallback;
}

double Value::number(double fallback) const {
  const double* held = std::get_if<double>(&content);
  return held ? *held : fallback;
}

const std::string& Value::text() const {
  const std::string* held = std::get_if<std::string>(&content);
  return held ? *held : emptyText;
}

std::string Value::text(std::string_view fallback) const {
  const std::string* held = std::get_if<std::string>(&content);
  return held ? *held : std::string(fallback);
}

const std::vector<Value::Entry>& Value::entries() const {
  const auto* held = std::get_if<std::shared_ptr<Table>>(&content);
  return held ? (*held)->entries : noEntries;
}

const Value& Value::operator[](const Value& key) const {
  if (key.isNumber()) {
    // Lists are the common case: their n-th entry has the key n.
    const auto& all = entries();
    // In a list of three the key 2 is tried at index 1 first. The key 2.5 lands there too, so the
    // key is compared, and a miss falls through to the search.
    double position = key.number();
    if (position >= 1 && position <= static_cast<double>(all.size())) {
      const Entry& guess = all[static_cast<size_t>(position) - 1];
      if (guess.key == key) return guess.value;
    }
  }
  for (const Entry& entry : entries()) {
    if (entry.key == key) return entry.value;
  }
  return nil;
}

const Value& Value::operator[](std::string_view key) const {
  for (const Entry& entry : entries()) {
    if (entry.key.isText() && entry.key.text() == key) return entry.value;
  }
  return nil;
}

const Value& Value::operator[](int key) const {
  return (*this)[Value(key)];
}

// Turns nil into an empty table but throws for a flag, a number or a text, so that `set` and
// `append` cannot overwrite one by mistake.
Value::Table& Value::writableTable() {
  if (isNil()) content = std::make_shared<Table>();
  auto* held = std::get_if<std::shared_ptr<Table>>(&content);
  if (!held) throw std::logic_error("not a table: " + textOf(*this));
  // The other holders keep the old table. The copy is one level deep: nested tables stay shared
  // until they are changed themselves.
  if (held->use_count() > 1) *held = std::make_shared<Table>(**held);
  return **held;
}

// The value comes by copy. A table set into itself is therefore shared at that moment, gets split,
// and holds its former state instead of a circle.
void Value::set(const Value& key, Value value) {
  if (!key.isText() && !key.isNumber()) throw std::logic_error("not a key: " + textOf(key));
  auto& all = writableTable().entries;
  for (auto entry = all.begin(); entry != all.end(); ++entry) {
    if (entry->key != key) continue;
    if (value.isNil()) {
      all.erase(entry);
    } else {
      entry->value = std::move(value);
    }
    return;
  }
  if (!value.isNil()) all.push_back({key, std::move(value)});
}

// Unlike `set` this keeps a nil, so the values after it in a `list` hold their positions.
void Value::append(Value value) {
  auto& all = writableTable().entries;
  all.push_back({Value(all.size() + 1), std::move(value)});
}

// The order of entries does not count: a=1,b=2 equals b=2,a=1. Nested tables are compared the same
// way.
bool Value::operator==(const Value& other) const {
  if (kind() != other.kind()) return false;
  if (!isTable()) return content == other.content;
  if (&entries() == &other.entries()) return true;
  if (size() != other.size()) return false;
  for (const Entry& entry : entries()) {
    if (other[entry.key] != entry.value) return false;
  }
  return true;
}

std::string textOf(double number) {
  char buffer[40];
  std::snprintf(buffer, sizeof buffer, "%.14g", number);
  return buffer;
}

namespace {

// The entries of a table in brackets until `budget` characters are used up; "..." tells that there are more.
std::string summaryOf(const Value& table, int budget) {
  auto textWithin = [&budget](const Value& value) {
    if (budget < 0) return std::string();
    std::string text = value.isTable() ? summaryOf(value, budget) : textOf(value);
    budget -= static_cast<int>(text.size()) + 1;
    return text;
  };
  std::string result;
  for (const Value::Entry& entry : table.entries()) {
    result += textWithin(entry.key) + "=";
    result += textWithin(entry.value) + ",";
    if (budget < 0) break;
  }
  if (budget < 0) {
    // The overshoot is `-budget`: a key of one letter and a text of 50 make 53 characters with
    // their signs and leave the budget at -13, so 40 stay before the dots.
    size_t end = result.size() - std::min(result.size(), static_cast<size_t>(-budget));
    // Not in the middle of a letter.
    while (end > 0 && end < result.size() && (result[end] & 0xC0) == 0x80) --end;
    result.resize(end);
    result += "...";
  }
  return "[" + result + "]";
}

}  // namespace

std::string textOf(const Value& value) {
  constexpr int longestTable = 40;
  switch (value.kind()) {
    case Value::Kind::Nil:
      return "nil";
    case Value::Kind::Flag:
      return value.flag() ? "true" : "false";
    case Value::Kind::Number:
      return textOf(value.number());
    case Value::Kind::Text:
      return value.text();
    case Value::Kind::Table:
      return "table" + summaryOf(value, longestTable);
  }
  return "nil";
}

}  // namespace qv
