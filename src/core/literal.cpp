/*
 * Turns values into a text form and back, and reads JSON into the same values. write goes down
 * through nested tables and adds to one result string. LiteralReader does the reverse with one
 * function per kind of value, each taking its part off the front of the remaining text. Both
 * readers limit the nesting and report bad input as std::runtime_error.
 */
#include "core/literal.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace qv {

namespace {

// Tables inside each other. Many more would not have room on the stack.
constexpr int deepest = 200;

constexpr std::string_view hexDigits = "0123456789abcdef";

std::string quoted(const std::string& text) {
  std::string result = "\"";
  for (char letter : text) {
    // A plain char may be negative, and then every byte above 127 would pass for a control
    // character. As an unsigned one it is copied unchanged, which keeps UTF-8 readable.
    auto byte = static_cast<unsigned char>(letter);
    if (letter == '\n') {
      result += "\\n";
    } else if (letter == '"' || letter == '\\') {
      result += '\\';
      result += letter;
    } else if (byte < 32 || byte == 127) {
      // Always two digits, because the reader takes exactly two: byte 27 becomes \x1b.
      result += "\\x";
      result += hexDigits[byte >> 4];
      result += hexDigits[byte & 15];
    } else {
      result += letter;
    }
  }
  return result + '"';
}

std::string exactNumber(double number) {
  if (std::isnan(number)) return "nan";
  if (std::isinf(number)) return number > 0 ? "inf" : "-inf";
  char digits[40];
  // Without a precision, to_chars writes the shortest digits that read back as the same double, so
  // 0.1 stays "0.1". The buffer has ample room for any double.
  auto end = std::to_chars(digits, digits + sizeof digits, number).ptr;
  return std::string(digits, end);
}

void write(const Value& value, const std::string& indent, std::string& result) {
  if (value.isNumber()) {
    result += exactNumber(value.number());
  } else if (value.isText()) {
    result += quoted(value.text());
  } else if (!value.isTable()) {
    result += textOf(value);
  } else if (value.size() == 0) {
    result += "{}";
  } else {
    result += "{\n";
    for (const Value::Entry& entry : value.entries()) {
      result += indent + "  [";
      write(entry.key, "", result);
      result += "] = ";
      // The deeper indent also places the closing brace of a nested table under its key.
      write(entry.value, indent + "  ", result);
      result += ",\n";
    }
    result += indent + "}";
  }
}

// Reads one value from the start of a text and moves on.
class LiteralReader {
 public:
  explicit LiteralReader(std::string_view text) : whole(text), rest(text) {}

  Value readAll() {
    Value value = read(0);
    skipBlanks();
    if (!rest.empty()) fail("something follows the value");
    return value;
  }

 private:
  [[noreturn]] void fail(const std::string& what) const {
    auto read = whole.substr(0, whole.size() - rest.size());
    auto line = 1 + std::count(read.begin(), read.end(), '\n');
    throw std::runtime_error("line " + std::to_string(line) + ": " + what);
  }

  void skipBlanks() {
    size_t first = rest.find_first_not_of(" \t\r\n");
    rest.remove_prefix(first == std::string_view::npos ? rest.size() : first);
  }

  // Blanks are gone even when the sign does not match. The number in read relies on that, since
  // from_chars does not skip them itself.
  bool take(std::string_view sign) {
    skipBlanks();
    if (!rest.starts_with(sign)) return false;
    rest.remove_prefix(sign.size());
    return true;
  }

  void demand(std::string_view sign) {
    if (!take(sign)) fail("no \"" + std::string(sign) + "\"");
  }

  Value read(int depth) {
    // The outermost value has depth 0, so one at depth 200 is still read and one at 201 fails.
    if (depth > deepest) fail("too many tables inside each other");
    if (take("{")) return readTable(depth);
    if (take("\"")) return readText();
    if (take("nil")) return {};
    if (take("true")) return true;
    if (take("false")) return false;
    if (take("nan")) return std::numeric_limits<double>::quiet_NaN();
    if (take("inf")) return std::numeric_limits<double>::infinity();
    if (take("-inf")) return -std::numeric_limits<double>::infinity();
    double number = 0;
    auto result = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    // A number too large for a double fails here as well, such as 1e999. Whatever follows the
    // digits stays in rest for the caller, as the "]" of "12]" does.
    if (result.ec != std::errc()) fail("no value");
    rest.remove_prefix(static_cast<size_t>(result.ptr - rest.data()));
    return number;
  }

  Value readTable(int depth) {
    Value table = Value::table();
    while (!take("}")) {
      demand("[");
      Value key = read(depth + 1);
      if (!key.isText() && !key.isNumber()) fail("a key is a text or a number");
      demand("]");
      demand("=");
      Value value = read(depth + 1);
      // Keys count up in a list, so most need no search for an earlier entry.
      if (key == Value(table.size() + 1)) {
        table.append(std::move(value));
      } else {
        table.set(key, std::move(value));
      }
      // The comma is required after the last entry too, just as write puts it: {[1] = 2} is
      // refused.
      demand(",");
    }
    return table;
  }

  Value readText() {
    std::string text;
    while (true) {
      // Everything up to the next quote or backslash is copied in one piece, line breaks included.
      size_t end = rest.find_first_of("\"\\");
      if (end == std::string_view::npos) fail("a text without its end");
      text += rest.substr(0, end);
      char sign = rest[end];
      rest.remove_prefix(end + 1);
      if (sign == '"') return text;
      if (rest.empty()) fail("a text without its end");
      char letter = rest.front();
      rest.remove_prefix(1);
      if (letter == 'n') {
        text += '\n';
      } else if (letter == 'x') {
        int byte = 0;
        // The size is checked first so that from_chars stays inside the text. It must then use up
        // both characters: \x1g stops after the 1 and fails.
        if (rest.size() < 2 ||
            std::from_chars(rest.data(), rest.data() + 2, byte, 16).ptr != rest.data() + 2) {
          fail("no two digits after \\x");
        }
        text += static_cast<char>(byte);
        rest.remove_prefix(2);
      } else {
        // Any other letter stands for itself, which covers the escaped quote and backslash.
        text += letter;
      }
    }
  }

  std::string_view whole;
  std::string_view rest;
};

Value fromJson(const nlohmann::ordered_json& json, int depth = 0) {
  if (depth > deepest) throw std::runtime_error("too many tables inside each other");
  if (json.is_boolean()) return json.get<bool>();
  // Every number becomes a double, so whole numbers are exact up to 2^53.
  if (json.is_number()) return json.get<double>();
  if (json.is_string()) return json.get<std::string>();
  if (json.is_null()) return {};
  Value table = Value::table();
  if (json.is_array()) {
    for (const auto& item : json) table.append(fromJson(item, depth + 1));
  } else {
    // An ordered_json keeps the members as the text has them, so they are set in that order.
    for (const auto& [key, value] : json.items()) table.set(key, fromJson(value, depth + 1));
  }
  return table;
}

}  // namespace

std::string serialize(const Value& value) {
  std::string result;
  write(value, "", result);
  return result;
}

Value readLiteral(std::string_view text) {
  return LiteralReader(text).readAll();
}

Value readJson(std::string_view text) {
  try {
    return fromJson(nlohmann::ordered_json::parse(text));
  } catch (const nlohmann::json::exception& failure) {
    // The library's exceptions are no std::runtime_error, so they are turned into one to keep the
    // promise to callers. The nesting failure of fromJson is one already and passes through.
    throw std::runtime_error(failure.what());
  }
}

}  // namespace qv
