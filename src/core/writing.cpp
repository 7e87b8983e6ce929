/*
 * Prints numbers and picks word forms by the habits of the player's language. `readWriting` takes
 * the signs out of sample texts of that language, `writingIn` keeps the result for each language,
 * and the printing functions ask for the current one at each call. Numbers are first printed by
 * `snprintf` in plain digits, then `grouped` and `decimalText` put the signs of the language into
 * that text.
 */
#include "core/writing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <unordered_map>

#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/fromfiles.h"

namespace qv {

namespace {

// Which words a language tells apart by the number beside them.
struct Counting {
  std::string_view name;  // as numbers.txt says it
  int forms;
  // Gives an index from 0 to `forms` - 1. `formFor` hands it the number without its sign.
  int (*formOf)(long long number);
};

constexpr std::array countings = {
    Counting{"all alike", 1, [](long long) { return 0; }},
    Counting{"one, more", 2, [](long long number) { return number == 1 ? 0 : 1; }},
    Counting{"none or one, more", 2, [](long long number) { return number <= 1 ? 0 : 1; }},
    Counting{"one, few, many", 3,
             [](long long number) {
               // The numbers ending in 11 to 14 go with "many" in spite of their last digit: 21
               // gives 0, 22 gives 1, but 11 and 112 give 2.
               const bool teens = number % 100 >= 11 && number % 100 <= 14;
               if (teens || number % 10 == 0 || number % 10 >= 5) return 2;
               return number % 10 == 1 ? 0 : 1;
             }},
};

struct Writing {
  std::string group = ",";
  std::string decimal = ".";
  PercentSign percent{"", "%"};
  // Null in the fallback; `formFor` then takes the first word and `formsIn` reports 0.
  const Counting* counting = nullptr;
};

// As numbers.txt of the language says it; as in English, and without forms, when it cannot be read.
Writing readWriting(const std::string& language) {
  const std::string sample = textIn(language, "NUMBERS.SAMPLE");  // 1,234.5 in the signs of the language
  const size_t hundreds = sample.find("234");
  const auto counting = std::ranges::find(countings, textIn(language, "NUMBERS.FORMS"), &Counting::name);
  // These checks also keep the lengths below from going under zero, since the 5 must stand after
  // the 234.
  if (!sample.starts_with('1') || hundreds == std::string::npos || !sample.ends_with('5') ||
      counting == countings.end())
    return {};
  const std::string percent = textIn(language, "NUMBERS.PERCENT");  // 12% in the order of the language
  const size_t number = percent.find("12");
  if (number == std::string::npos) return {};
  // For "1.234,5" `hundreds` is 2: the group sign is the one character at 1, the decimal sign the
  // 7 - 2 - 4 = 1 character at 5. Either sign may be empty or several bytes long.
  return {sample.substr(1, hundreds - 1),
          sample.substr(hundreds + 3, sample.size() - hundreds - 4),
          {percent.substr(0, number), percent.substr(number + 2)},
          &*counting};
}

const Writing& writingIn(const std::string& language) {
  static host::FromFiles<std::unordered_map<std::string, Writing>> read;
  auto known = read.get().find(language);
  if (known == read.get().end()) known = read.get().emplace(language, readWriting(language)).first;
  // Adding languages to the map does not move its elements, so earlier references hold.
  return known->second;
}

const Writing& writing() {
  return writingIn(currentLanguage());
}

// Takes digits without a sign, as "-123" would become "-,123". Going from the right, each
// insertion leaves the places still to come untouched: 1234567 is split at 4, then at 1.
std::string grouped(std::string digits) {
  for (int at = static_cast<int>(digits.size()) - 3; at > 0; at -= 3) {
    digits.insert(static_cast<size_t>(at), writing().group);
  }
  return digits;
}

}  // namespace

std::string formatNumWithComma(double number) {
  char digits[400];
  // Cut before printing, since "%.0f" alone would turn 1.9 into 2. The longest double has 309
  // digits.
  std::snprintf(digits, sizeof digits, "%.0f", std::abs(std::trunc(number)));
  // From -1 down only, so that -0.5, cut to 0, does not read "-0".
  return (number <= -1 ? "-" : "") + grouped(digits);
}

std::string decimalText(std::string_view printed) {
  const size_t start = printed.starts_with('-') ? 1 : 0;
  const size_t point = std::min(printed.find('.'), printed.size());
  std::string text =
      std::string(printed.substr(0, start)) + grouped(std::string(printed.substr(start, point - start)));
  if (point < printed.size()) text += writing().decimal + std::string(printed.substr(point + 1));
  return text;
}

std::string percentText(double number, int decimals) {
  char printed[400];
  // Without decimals the fraction is cut, 12.9 to 12; with one decimal 12.96 is rounded to 13.0.
  std::snprintf(printed, sizeof printed, "%.*f", decimals, decimals ? number : std::trunc(number));
  return percentText(std::string_view(printed));
}

std::string percentText(std::string_view printed) {
  return percentSign().before + decimalText(printed) + percentSign().after;
}

const PercentSign& percentSign() {
  return writing().percent;
}

std::string monthName(int month) {
  return T(LSTR("DAILYLOGIN.DAILYLOGIN_MONTH_" + fillPatterns("%02d", {month})));
}

std::string formFor(std::string_view forms, double number) {
  const std::vector<std::string> words = SplitEx(forms, "|");
  const Counting* counting = writing().counting;
  const int form = counting ? counting->formOf(std::llabs(std::llround(number))) : 0;
  // A text that names fewer words than the language has forms gives its last one.
  return words.empty() ? "" : words[std::min(static_cast<size_t>(form), words.size() - 1)];
}

int formsIn(const std::string& language) {
  const Counting* counting = writingIn(language).counting;
  return counting ? counting->forms : 0;
}

}  // namespace qv
