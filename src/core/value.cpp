#include "core/value.h"

#include <cstdio>
#include <stdexcept>

namespace qv {

struct Value::Table {
  std::vector<Entry> entries;
};

namespace {
const Value nil;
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

const Value& Value::operator[](int key) const { return (*this)[Value(key)]; }

Value::Table& Value::writableTable() {
  if (isNil()) content = std::make_shared<Table>();
  auto* held = std::get_if<std::shared_ptr<Table>>(&content);
  if (!held) throw std::logic_error("not a table: " + textOf(*this));
  if (held->use_count() > 1) *held = std::make_shared<Table>(**held);
  return **held;
}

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

void Value::append(Value value) {
  auto& all = writableTable().entries;
  all.push_back({Value(all.size() + 1), std::move(value)});
}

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

std::string textOf(const Value& value) {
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
      return "table";
  }
  return "nil";
}

}  // namespace qv
