#include "practice/names.h"

#include <unordered_map>
#include <vector>

#include "core/stringutil.h"
#include "core/text.h"

namespace practice {

namespace {

// What nobody sees, or has on a keyboard: the first and the last letter of each kind.
constexpr std::string_view unwritten =
    // Invisible ones, and those that change how others stand.
    "\u0080\u009F\u00AD\u00AD\u061C\u061C\u17B4\u17B5\u180B\u180F\u200B\u200F\u2028\u202E"
    "\u2060\u206F\u2800\u2800\u3164\u3164\uFE00\uFE0F\uFEFF\uFEFF\uFFA0\uFFA0"
    // Accents alone, and parts of Korean syllables: keyboards write whole letters.
    "\u0300\u036F\u0483\u0489\u1100\u11FF\u1AB0\u1AFF\u1DC0\u1DFF\u20D0\u20FF\uA960\uA97F\uD7B0\uD7FF"
    "\uFE20\uFE2F"
    // Letters of scholars, and rare scripts, that look Latin or Greek.
    "\u0250\u02AF\u13A0\u13FF\u1D00\u1DBF\u210A\u2115\u2119\u211D\u2160\u217F\u2C80\u2CFF\uA4D0\uA4FF"
    "\uAB30\uABBF\U0001D400\U0001D7FF"
    // Nobody's.
    "\uE000\uF8FF\uFFF0\uFFFF\U000E0000\U0010FFFF";

bool isWritten(std::string_view letter) {
  static const std::vector<std::string> ends = qv::stringutil::toCharArray(unwritten);
  const auto first = static_cast<unsigned char>(letter.front());
  if (first < ' ' || (first >= 0x7F && letter.size() == 1)) return false;  // control characters, broken bytes
  // The bytes of letters have the order of their numbers.
  for (size_t kind = 0; kind < ends.size(); kind += 2) {
    if (letter >= ends[kind] && letter <= ends[kind + 1]) return false;
  }
  return true;
}

// Each group looks like its first letter.
constexpr std::string_view lookAlikes =
    "AАΑ BВΒ CСϹ EЕΕ HНΗ JЈ KКΚ MМΜ NΝ O0ОΟ PРΡ SЅ TТΤ XХΧ YУΥҮ ZΖ "
    "aаα bЬь cсϲ dԁ eе hһ iі jј kкκ l1I|ІΙӀӏ oоο pрρ qԛ sѕ uυ vνѵ wԝ xхχ yуγү "
    "ËЁ ëё ÏЇ ïї ĐÐƉ ßβ ŞȘ şș ŢȚ ţț ĞǦ ğǧ "
    "-\u2010\u2011\u2012\u2013\u2014\u2212 '`\u00B4\u02B9\u02BB\u02BC\u2018\u2019\u2032";
constexpr std::string_view blanks =
    "\t\n\r\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200A\u202F\u205F\u3000";

using Twins = std::unordered_map<std::string, std::string>;
Twins findTwins() {
  Twins twins;
  for (const std::string& blank : qv::stringutil::toCharArray(blanks)) twins[blank] = " ";
  for (const std::string& group : qv::SplitEx(lookAlikes, " ")) {
    const std::vector<std::string> letters = qv::stringutil::toCharArray(group);
    for (const std::string& letter : letters) twins[letter] = letters.front();
  }
  // The wide ones of Asian keyboards.
  for (int letter = '!'; letter <= '~'; ++letter) {
    const int wide = letter - '!' + 0xFF01;
    const std::string plain(1, static_cast<char>(letter));
    const std::string bytes = {static_cast<char>(0xE0 | wide >> 12),
                               static_cast<char>(0x80 | (wide >> 6 & 63)),
                               static_cast<char>(0x80 | (wide & 63))};
    twins[bytes] = twins.contains(plain) ? twins[plain] : plain;
  }
  return twins;
}

}  // namespace

std::string looksOf(std::string_view name) {
  static const Twins twins = findTwins();
  std::string looks;
  for (const std::string& letter : qv::stringutil::toCharArray(name)) {
    const auto twin = twins.find(letter);
    if (twin == twins.end() && !isWritten(letter)) return "";
    const std::string& seen = twin == twins.end() ? letter : twin->second;
    // Nobody counts blanks, or sees those at the ends.
    if (seen != " " || (!looks.empty() && looks.back() != ' ')) looks += seen;
  }
  if (looks.ends_with(' ')) looks.pop_back();
  return looks;
}

}  // namespace practice
