/*
 * Turns values into text: patterns filled for logs or for the player, JSON for the host, and
 * dumps. Filling does the pattern work by eating the text from its start and collecting pieces,
 * with plain text and values kept apart. fillPatterns and fillSentence join those pieces, while
 * sentenceParts hands them out. In sentence mode numbers are also written in the player's manner
 * and forms in braces are chosen. The replacements behind formatText are one shared map that lives
 * as long as the program.
 */
#include "core/text.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "core/writing.h"
#include "host/device.h"
#include "host/log.h"

namespace qv {

namespace {

double numberOf(const Value& value) {
  // A text that does not start with a number counts as 0.
  return value.isText() ? std::strtod(value.text().c_str(), nullptr) : value.number();
}

long long wholeNumberOf(const Value& value) {
  double number = numberOf(value);
  // A double outside the range of long long must not be cast, as the result is undefined. NaN
  // fails the comparison too and gives 0.
  return std::abs(number) < 9e18 ? static_cast<long long>(number) : 0;
}

// One printf pattern, such as "%-5.2f", cut into its options and its conversion letter.
struct Pattern {
  std::string options;  // "%" with flags, width and precision
  char conversion = 0;
  size_t length = 0;
  size_t value = 0;  // the number of the value in "%2$s", or 0 for the next one
};

// Reads the pattern at the start of the text. The conversion is 0 when it is none.
Pattern readPattern(std::string_view text) {
  constexpr size_t longest = 8;  // bounds the width, so that a text cannot ask for a huge blank
  const bool numbered = text.size() > 3 && text[1] >= '1' && text[1] <= '9' && text[2] == '$';
  const size_t start = numbered ? 3 : 1;
  size_t end = text.find_first_not_of("-+ #0123456789.", start);
  if (end == std::string_view::npos || end > start + longest - 1) return {};
  return {"%" + std::string(text.substr(start, end - start)), text[end], end + 1,
          numbered ? static_cast<size_t>(text[1] - '0') : 0};
}

template <typename Number>
std::string print(const std::string& pattern, Number number) {
  // The first call only measures. The second needs room for the closing zero byte, which is then
  // dropped. A failed call gives an empty text.
  int length = std::snprintf(nullptr, 0, pattern.c_str(), number);
  std::string result(static_cast<size_t>(std::max(length, 0)) + 1, '\0');
  std::snprintf(result.data(), result.size(), pattern.c_str(), number);
  result.pop_back();
  return result;
}

std::optional<std::string> fillPattern(const Pattern& pattern, const Value& value) {
  switch (pattern.conversion) {
    case 'd':
    case 'i':
    case 'u':
    case 'x':
    case 'X':
    case 'o':
      // The "ll" must match the long long that wholeNumberOf returns, or printf would misread its
      // argument.
      return print(pattern.options + "ll" + pattern.conversion, wholeNumberOf(value));
    case 'c':
      return std::string(1, static_cast<char>(wholeNumberOf(value)));
    case 'f':
    case 'e':
    case 'E':
    case 'g':
    case 'G':
      return print(pattern.options + pattern.conversion, numberOf(value));
    case 's':
      return print(pattern.options + "s", textOf(value).c_str());
    default:
      // Nothing is filled for an unknown letter, and the caller then leaves the percent sign in
      // the text.
      return std::nullopt;
  }
}

// What the player reads of a number that the pattern has printed.
std::string asWritten(const Pattern& pattern, const Value& value, std::string printed) {
  // Only a bare "%d" is grouped; "%02d" has options and keeps its printed form, as clocks need.
  if (pattern.conversion == 'd' && pattern.options == "%") {
    return formatNumWithComma(static_cast<double>(wholeNumberOf(value)));
  }
  return pattern.conversion == 'f' ? decimalText(printed) : printed;
}

// Fills the patterns one after the other.
class Filling {
 public:
  Filling(const std::vector<Value>& values, bool sentence) : values(values), sentence(sentence) {}

  std::vector<SentencePart> fill(std::string_view text) {
    // The last part is plain text at every turn of the loop, which is why plain pieces can be
    // appended to it without a check. pattern keeps this true by adding an empty part after each
    // value.
    parts = {{}};
    while (!text.empty()) {
      const size_t sign = text.find_first_of(sentence ? "%{" : "%");
      parts.back().text += text.substr(0, sign);
      if (sign == std::string_view::npos) break;
      text.remove_prefix(sign);
      if (text.front() == '{') {
        parts.back().text += form(text);
      } else {
        pattern(text);
      }
    }
    return std::move(parts);
  }

 private:
  // Both take what they read from the start of the text.
  void pattern(std::string_view& text) {
    if (text.starts_with("%%")) {
      text.remove_prefix(2);
      parts.back().text += '%';
      return;
    }
    const Pattern pattern = readPattern(text);
    const size_t place = pattern.value > 0 ? pattern.value - 1 : next;
    std::optional<std::string> filled;
    if (pattern.conversion && place < values.size()) filled = fillPattern(pattern, values[place]);
    if (!filled) {
      // Only the percent sign is taken, so the rest of the pattern is read again as ordinary text.
      text.remove_prefix(1);
      parts.back().text += '%';
      return;
    }
    // A numbered pattern does not move the count: in "%2$s %s" the second pattern takes the first
    // value.
    if (pattern.value == 0) ++next;
    // Remembered for the forms in braces that follow. A text value is passed over, so in "%d %s
    // {day|days}" the first value decides.
    if (pattern.conversion != 's') number = numberOf(values[place]);
    text.remove_prefix(pattern.length);
    parts.push_back({sentence ? asWritten(pattern, values[place], *filled) : *filled, true});
    parts.emplace_back();
  }

  std::string form(std::string_view& text) {
    const size_t end = text.find('}');
    // A brace that is never closed stays in the text.
    if (end == std::string_view::npos) {
      text.remove_prefix(1);
      return "{";
    }
    const std::string_view forms = text.substr(1, end - 1);
    text.remove_prefix(end + 1);
    // Before any number has been filled, the next value is looked at but not used up, so the
    // pattern behind the braces still gets it.
    return formFor(forms, number.value_or(next < values.size() ? numberOf(values[next]) : 0));
  }

  const std::vector<Value>& values;
  const bool sentence;
  std::vector<SentencePart> parts;  // plain text first and last, and between all values
  size_t next = 0;
  std::optional<double> number;  // filled last
};

std::string joined(const std::vector<SentencePart>& parts) {
  std::string text;
  for (const SentencePart& part : parts) text += part.text;
  return text;
}

// True when the keys are 1, 2, 3 and so on, in any order.
bool isList(const Value& table) {
  for (size_t i = 1; i <= table.size(); ++i) {
    if (!table.has(Value(i))) return false;
  }
  return true;
}

std::string jsonValue(const Value& value) {
  if (value.isTable()) return getJson(value, true);
  if (!value.isText()) return value.isNil() ? "null" : textOf(value);
  // Neither replacement holds a quotation mark or a backslash, so the second pass leaves the work
  // of the first alone.
  std::string text = replaceAll(replaceAll(value.text(), "\"", "<quotation>"), "\\", "<slash>");
  return "\"" + text + "\"";
}

}  // namespace

std::string fillPatterns(std::string_view text, const std::vector<Value>& values) {
  return joined(Filling(values, false).fill(text));
}

std::string fillSentence(std::string_view text, const std::vector<Value>& values) {
  return joined(Filling(values, true).fill(text));
}

std::vector<SentencePart> sentenceParts(std::string_view text, const std::vector<Value>& values) {
  std::vector<SentencePart> parts = Filling(values, true).fill(text);
  // Afterwards plain text and values need not alternate; callers must go by isValue.
  std::erase_if(parts, [](const SentencePart& part) { return part.text.empty(); });
  return parts;
}

std::map<std::string, std::string, std::less<>>& textReplacements() {
  static std::map<std::string, std::string, std::less<>> replacements;
  return replacements;
}

std::string formatText(std::string_view text) {
  const host::Device& device = host::device();
  if (device.KorvaxSDKType == 104 && device.KorvaxPlatformFLAG == PlatformCode::PLATFORM_ANDROID &&
      device.QVLanguage == "chinese") {
    // The whole text is the key, and std::less<> lets a string_view be looked up without a copy.
    auto found = textReplacements().find(text);
    if (found != textReplacements().end()) return found->second;
  }
  return std::string(text);
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
  // An empty `from` is found at every place, and the loop would not end.
  if (from.empty()) return text;
  // Steps over what was just put in, so turning "a" into "aa" comes to an end.
  for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) {
    text.replace(at, from.size(), to);
  }
  return text;
}

std::vector<std::string> SplitEx(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  while (!text.empty()) {
    // "a,,b," gives "a", "" and "b"; an empty separator gives the whole text as one piece.
    size_t end = separator.empty() ? std::string_view::npos : text.find(separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == std::string_view::npos) break;
    text.remove_prefix(end + separator.size());
  }
  return pieces;
}

std::string getJson(const Value& table, bool checkArray) {
  bool array = checkArray && isList(table);
  std::string result;
  if (array) {
    // Goes by index because the entries may come in another order. A list of "a" and "b" gives
    // ["a","b"], or {"1":"a","2":"b"} without checkArray.
    for (size_t i = 1; i <= table.size(); ++i) result += (i > 1 ? "," : "") + jsonValue(table[Value(i)]);
    return "[" + result + "]";
  }
  for (const Value::Entry& entry : table.entries()) {
    if (!result.empty()) result += ",";
    result += "\"" + textOf(entry.key) + "\":" + jsonValue(entry.value);
  }
  return "{" + result + "}";
}

std::string var_dump(const Value& value, std::optional<int> maxLevel) {
  std::string result = textOf(value);
  if (!value.isTable()) return result;
  result += "\n";
  if (maxLevel == 0) return result;
  result += "{";
  for (const Value::Entry& entry : value.entries()) {
    std::optional<int> below = maxLevel ? std::optional(*maxLevel - 1) : std::nullopt;
    // At the last level tables inside are named by textOf but not opened. With no limit `below`
    // stays empty all the way down.
    bool closed = maxLevel && *maxLevel <= 1;
    result +=
        textOf(entry.key) + " = " + (closed ? textOf(entry.value) : var_dump(entry.value, below)) + "\n";
  }
  return result + "} \n";
}

std::string print_bytes(std::string_view bytes) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string result;
  // Unsigned, so that a byte above 127 does not give a negative index.
  for (unsigned char byte : bytes) {
    result += digits[byte >> 4];
    result += digits[byte & 15];
    result += ' ';
  }
  return result;
}

void printTable(const Value& table, int indent) {
  // The default indent of 1 means no tab; the bound keeps a smaller one from becoming a huge
  // length.
  std::string prefix(static_cast<size_t>(std::max(indent - 1, 0)), '\t');
  host::KorvaxLog(prefix + "{");
  for (const Value::Entry& entry : table.entries()) {
    std::string start = prefix + "\t" + textOf(entry.key) + " = ";
    if (entry.value.isTable()) {
      host::KorvaxLog(start);
      printTable(entry.value, indent + 1);
    } else {
      host::KorvaxLog(start + textOf(entry.value));
    }
  }
  host::KorvaxLog(prefix + "}");
}

bool toboolean(std::string_view text) {
  auto is = [text](std::string_view word) {
    // Compares the lengths as well, so "yesterday" is not "yes".
    return std::equal(text.begin(), text.end(), word.begin(), word.end(),
                      [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == b; });
  };
  return is("yes") || is("true") || is("y");
}

}  // namespace qv
