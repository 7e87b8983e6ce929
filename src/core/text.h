#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

// The text services that every screen needs: filling patterns, splitting lists, readable dumps.
namespace qv {

// The text with its patterns filled in order. The patterns are those of printf: "%d", "%s", "%02d", "%.1f",
// "%%"; "%2$s" takes the second value. A pattern without a value stays as it is.
std::string fillPatterns(std::string_view text, const std::vector<Value>& values);

// The text as the player sees it: with one kind of store some texts have a replacement.
std::string formatText(std::string_view text);

// The replacements that formatText uses.
std::map<std::string, std::string, std::less<>>& textReplacements();

// The patterns filled as the player's language writes it: "%d" in groups of digits ("%i" is for years and
// other numbers that count nothing), "%.2f" with its decimal sign, and of the forms in braces the one that
// goes with the number before them, or else behind them: "%d {diamond|diamonds}".
std::string fillSentence(std::string_view text, const std::vector<Value>& values);

// The same in pieces, for rows that show values in a color of their own.
struct SentencePart {
  std::string text;
  bool isValue = false;
};
std::vector<SentencePart> sentenceParts(std::string_view text, const std::vector<Value>& values);

// formatText, and the patterns filled when there are values. Without values "%" is an ordinary sign.
template <typename... Values>
std::string formatString(std::string_view text, const Values&... values) {
  if constexpr (sizeof...(values) == 0) {
    return formatText(text);
  } else {
    return fillSentence(formatText(text), {Value(values)...});
  }
}

// The same under the short name that labels use: T(LSTR("SHOP.PRICE"), price).
template <typename... Values>
std::string T(std::string_view text, const Values&... values) {
  return formatString(text, values...);
}

// The pieces between the separators. An empty piece at the end is left out.
std::vector<std::string> SplitEx(std::string_view text, std::string_view separator);

// The text with every `from` in it turned into `to`.
std::string replaceAll(std::string text, std::string_view from, std::string_view to);

// A JSON text for the host's store calls. Lists inside the table are written as arrays; the table itself only
// with `checkArray`. The host reverses "<quotation>" and "<slash>".
std::string getJson(const Value& table, bool checkArray = false);

// The next three are for whoever looks for a fault: the game itself does not call them.

// A description of the value in several lines, tables opened down to `maxLevel`.
std::string var_dump(const Value& value, std::optional<int> maxLevel = std::nullopt);

// Each byte as two hexadecimal digits and a space.
std::string print_bytes(std::string_view bytes);

// Writes the table to the log, one line an entry.
void printTable(const Value& table, int indent = 1);

// True for "yes", "true" and "y" in any case.
bool toboolean(std::string_view text);

}  // namespace qv
