#pragma once

#include <string>
#include <string_view>

// How the player's language writes numbers and counts things. data/language/CODE/numbers.txt says it.
namespace qv {

// The whole part of the number with its groups of three digits: 1,234,567 in English, 1.234.567 in German.
std::string formatNumWithComma(double number);

// The number with its share as it stands, "12.50" for instance, in the signs of the language: "12,50".
std::string decimalText(std::string_view printed);

// 12% in English, %12 in Turkish.
std::string percentText(double number, int decimals = 0);
struct PercentSign {
  std::string before;
  std::string after;
};
const PercentSign& percentSign();

// As the month is called in a date.
std::string monthName(int month);

// The form that a word takes beside the number, of those that a text holds side by side:
// "{diamond|diamonds}",
// "{алмаз|алмаза|алмазов}".
std::string formFor(std::string_view forms, double number);

// The number of forms that a word has in that language; 0 when its numbers.txt cannot be read.
int formsIn(const std::string& language);

}  // namespace qv
