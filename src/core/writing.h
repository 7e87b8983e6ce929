#pragma once

#include <string>
#include <string_view>

// How the player's language writes numbers and counts things. data/language/CODE/numbers.txt says it.
namespace qv {

// The whole part of the number with its groups of three digits: 1,234,567 in English, 1.234.567 in German.
std::string formatNumWithComma(double number);

// A printed number such as "1234.50" as the language writes it: "1,234.50", or "1.234,50" in German.
std::string decimalText(std::string_view printed);

// 12% in English, %12 in Turkish.
std::string percentText(double number, int decimals = 0);
std::string percentText(std::string_view printed);
struct PercentSign {
  std::string before;
  std::string after;
};
const PercentSign& percentSign();

// As the month is called in a date.
std::string monthName(int month);

// The form that a word takes beside the number, of those that a text names: "diamond|diamonds", or
// "алмаз|алмаза|алмазов".
std::string formFor(std::string_view forms, double number);

// The number of forms that a word has in that language; 0 when its numbers.txt cannot be read.
int formsIn(const std::string& language);

}  // namespace qv
