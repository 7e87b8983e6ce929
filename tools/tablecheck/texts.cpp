/*
 * Reads the language files line by line into one map of keys per language, then compares the
 * languages with each other and with the words found in the code and the tables. readLanguages has
 * to come first, as checkKeys works on its result and on an index of the same texts by key.
 * Mistakes go through TextReport::mistake, which lets only the first one of a place through, so
 * the order of the checks decides which is told.
 */
#include "texts.h"

#include <algorithm>
#include <filesystem>
#include <unordered_set>

#include "core/languagetexts.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "host/files.h"
#include "host/spelling.h"

namespace {

// A byte from 0x80 up that is a character by itself belongs to no UTF-8 sequence, as when "é" was
// saved as the single byte 0xE9. A byte order mark is turned down too, since it would stick to the
// first line.
bool isSoundUtf8(const std::string& line) {
  const std::vector<std::string> characters = qv::stringutil::toCharArray(line);
  return !line.starts_with("\xEF\xBB\xBF") && std::ranges::none_of(characters, [](const std::string& one) {
    return one.size() == 1 && static_cast<unsigned char>(one[0]) >= 0x80;
  });
}

void readTextFile(TextReport& report, Language& language, const std::string& file) {
  const auto path = host::packagedFolder() / "language" / language.code / file;
  int number = 0;
  for (std::string line : qv::SplitEx(host::readFile(path).value_or(""), "\n")) {
    ++number;
    if (!isSoundUtf8(line)) {
      report.mistake({"", "", language.code, file, 0},
                     "line " + std::to_string(number) + " is not in plain UTF-8; save the file as \"UTF-8\"");
      // Lines before the broken one are in the map already. Once they are gone, checkKeys tells
      // the whole file as missing instead of key by key, and TextReport drops that, as it has the
      // same place as the mistake above.
      std::erase_if(language.texts, [&](const auto& entry) { return entry.second.file == file; });
      return;
    }
    // Comes before the test for empty lines, so that a blank line with a Windows line end counts
    // as blank.
    if (line.ends_with('\r')) line.pop_back();
    if (line.empty() || line.starts_with('#')) continue;
    const size_t sign = line.find(" =");
    const bool isText = sign != std::string::npos && (sign + 2 == line.size() || line[sign + 2] == ' ');
    // Words may be empty: in "KEY =" the sign is at 3, and 3 + 3 is beyond the size of 5, where
    // substr would throw. Without a proper sign the key ends at the first space or "=".
    const WrittenText text{line.substr(0, isText ? sign : line.find_first_of(" =")),
                           isText ? line.substr(std::min(sign + 3, line.size())) : "", language.code, file,
                           number};
    if (!isText) report.mistake(text, "needs \" = \" between the key and its words");
    // A line without a proper sign is entered as well, so that its key does not count as missing.
    // Of two equal keys the first one stays.
    const auto [other, isNew] = language.texts.emplace(text.key, text);
    if (!isNew) {
      report.mistake(text, "has words in line " + std::to_string(other->second.line) + " of " +
                               other->second.file + ", too; delete one of the two lines");
    }
  }
}

// What a key is made of; the few that have other signs are told apart by what comes before.
bool isOfKey(char letter) {
  return std::isalnum(static_cast<unsigned char>(letter)) || letter == '.' || letter == '_' || letter == '-';
}

// Every word of the code, the layouts and the tables. "*" stands for whatever is put behind the beginning of
// several keys: "PICTURE." or "TASK.NAME_" or what a "+" follows.
std::unordered_set<std::string> wordsOfTheGame() {
  std::unordered_set<std::string> words;
  for (const char* folder : {"src", "practice", "data/tables", "data/layout"}) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      const std::string content = host::readFile(file.path()).value_or("");
      std::string word;
      for (size_t at = 0; at < content.size(); ++at) {
        if (isOfKey(content[at])) {
          word += content[at];
          continue;
        }
        // A literal that was too long for its line goes on in the next one.
        const size_t next = content.find_first_not_of(" \n", at + 1);
        // The word is kept over the gap: "TASK." at the end of a line and "NAME" in the next give
        // TASK.NAME. At least one blank must lie between the quotes, so an empty literal joins
        // nothing.
        if (content[at] == '"' && next != std::string::npos && next > at + 1 && content[next] == '"') {
          at = next;
          continue;
        }
        const bool isBeginning =
            word.ends_with('.') || word.ends_with('_') || content.compare(at, 3, "\" +") == 0;
        if (content[at] == '"' && isBeginning) words.insert(word + "*");
        words.insert(std::exchange(word, {}));
      }
    }
  }
  return words;
}

bool isAskedFor(const std::string& key, const std::unordered_set<std::string>& words) {
  const size_t end = std::ranges::find_if_not(key, isOfKey) - key.begin();
  // TASK.NAME_3 is found at length 10 through "TASK.NAME_*". Length 0 is left out because a
  // literal such as ")" before a "+" puts a bare "*" into the set, which would match every key.
  for (size_t length = 1; length < end; ++length) {
    if (words.contains(key.substr(0, length) + "*")) return true;
  }
  return words.contains(key.substr(0, end));
}

}  // namespace

void TextReport::mistake(const WrittenText& text, const std::string& what) {
  std::string place = "data/language/" + text.language + "/" + text.file;
  if (text.line > 0) place += ":" + std::to_string(text.line);
  if (told.insert(place).second) report.mistake(place, text.key, what);
}

std::vector<Language> readLanguages(TextReport& report) {
  std::vector<Language> languages;
  for (const std::string& code : qv::languagesWithTexts()) {
    Language& language = languages.emplace_back(Language{code, {}});
    for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "language" / code)) {
      if (file.path().extension() == ".txt") readTextFile(report, language, file.path().filename());
    }
  }
  return languages;
}

void checkKeys(TextReport& report, const std::vector<Language>& languages, const TextsByKey& texts) {
  // A key counts as usual when at least half of the languages have it: 2 of 4, but 3 of 5. The
  // index must hold each key of each language, or at() throws.
  const auto isUsual = [&](const std::string& key) { return 2 * texts.at(key).size() >= languages.size(); };
  for (const Language& language : languages) {
    std::vector<std::string> missing;
    for (const auto& [key, translations] : texts) {
      if (isUsual(key) && !language.texts.contains(key)) missing.push_back(key);
    }
    for (const auto& [key, text] : language.texts) {
      if (isUsual(key)) continue;
      const auto meant = std::ranges::find_if(
          missing, [&key = key](const std::string& other) { return host::slipsBetween(key, other) <= 2; });
      if (meant == missing.end()) {
        report.mistake(text, "is missing in the other languages");
      } else {
        report.mistake(text, "is no key of the other languages; did you mean \"" + *meant + "\"?");
        // The misspelt key explains the missing one, so that is not told again and cannot be
        // matched by a second key. The message has to be built before this, as it reads *meant.
        missing.erase(meant);
      }
    }
    for (const std::string& key : missing) {
      const WrittenText& other = *texts.at(key).front();
      const bool hasFile = std::ranges::any_of(
          language.texts, [&](const auto& entry) { return entry.second.file == other.file; });
      if (hasFile) {
        report.mistake({key, "", language.code, other.file, other.line},
                       "is missing; " + other.language + " says \"" + other.words + "\"");
      } else {
        report.mistake({"", "", language.code, other.file, 0}, "is missing; the other languages have it");
      }
    }
  }
  const std::unordered_set<std::string> words = wordsOfTheGame();
  for (const auto& [key, translations] : texts) {
    if (!isAskedFor(key, words))
      report.mistake(
          *translations.front(),
          "is shown by nothing in the game; mend what should show it, or delete it in all languages");
  }
}
