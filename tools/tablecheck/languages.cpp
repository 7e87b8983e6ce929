// The texts of every language: what the game fills in, and what it tells items apart by.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "check.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/writing.h"
#include "host/files.h"

namespace {

const std::string english = "en-US";

std::set<std::string> languageFolders() {
  std::set<std::string> codes;
  for (const auto& entry : std::filesystem::directory_iterator(host::packagedFolder() / "language")) {
    codes.insert(entry.path().filename().string());
  }
  return codes;
}

// The patterns in the order of their values: a sentence may turn them round and say so, "%2$s ... %1$d".
std::string inOrder(const std::string& text) {
  static const std::regex numbered("%([1-9])\\$([0-9.]*[ds])");
  std::map<std::string, std::string> patterns;
  for (std::sregex_iterator pattern(text.begin(), text.end(), numbered), end; pattern != end; ++pattern) {
    patterns[(*pattern)[1]] = "%" + (*pattern)[2].str();
  }
  std::string ordered = text;
  for (const auto& [number, pattern] : patterns) {
    std::smatch place;
    if (std::regex_search(ordered, place, numbered))
      ordered.replace(place.position(), place.length(), pattern);
  }
  return ordered;
}

// What is left of a text without its words: patterns, line breaks and markup, in order.
std::string frameOf(const std::string& wording) {
  const std::string text = inOrder(wording);
  static const std::regex pieces(
      "#\\d+#v_\\w+#|#br#|<text\\|\\w+\\||<[^<>]*>|(\\|\\d+)?>|%[0-9.]*[ds]|#+|\n");
  std::string frame;
  for (std::sregex_iterator piece(text.begin(), text.end(), pieces), end; piece != end; ++piece) {
    frame += piece->str() == "\n" ? "\\n" : piece->str();
  }
  return frame;
}

struct WrittenKey {
  std::string key, file;
};

// Every key as often as it is written.
std::vector<WrittenKey> writtenKeys(const std::string& code) {
  std::vector<WrittenKey> keys;
  for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "language" / code)) {
    std::ifstream lines(file.path());
    for (std::string line; std::getline(lines, line);) {
      size_t end = line.find(" =");
      if (line.starts_with('#') || end == std::string::npos) continue;
      keys.push_back({line.substr(0, end), file.path().filename()});
    }
  }
  return keys;
}

void checkTranslation(Report& report, const std::string& code) {
  const auto& originals = qv::textsOf(english);
  const auto& translations = qv::textsOf(code);
  for (const auto& [key, file] : writtenKeys(english)) {
    report.expect(translations.contains(key), "data/language/" + code + "/" + file, key, "is not translated");
  }
  for (const auto& [key, text] : translations) {
    auto original = originals.find(key);
    if (original == originals.end()) {
      report.mistake(code, key, "there is no English text");
      continue;
    }
    // What comes before the number of a VIP level, some languages say after it.
    report.expect(text.empty() == original->second.empty() || key == "RECHARGE.INCLUDE", code, key,
                  text.empty() ? "has no words" : "has no words in English");
    std::string expected = frameOf(original->second), frame = frameOf(text);
    report.expect(frame == expected, code, key, "holds \"" + frame + "\", not \"" + expected + "\"");
  }
}

// A word beside a number has as many forms as the language tells apart.
void checkForms(Report& report, const std::string& code) {
  const int most = qv::formsIn(code);
  report.expect(most > 0, code, "NUMBERS", "does not say how numbers are written");
  static const std::regex braces("\\{([^{}]*)\\}");
  for (const auto& [key, text] : qv::textsOf(code)) {
    for (std::sregex_iterator word(text.begin(), text.end(), braces), end; word != end; ++word) {
      const std::string forms = (*word)[1];
      report.expect(1 + std::count(forms.begin(), forms.end(), '|') == most, code, key,
                    "needs " + std::to_string(most) + " forms in {" + forms + "}");
    }
  }
}

// Numbers within a text have the groups of those that the game fills in: "1,500", not "1500".
void checkGroups(Report& report, const std::string& code) {
  static const std::regex ungrouped("(^|[ _])[0-9]{4,}");
  for (const auto& [key, text] : qv::textsOf(code)) {
    report.expect(!std::regex_search(text, ungrouped), code, key, "has a number without groups of digits");
  }
}

// A key has one text: of two files that name it, one would win unseen.
void checkOneTextAKey(Report& report, const std::string& code) {
  std::set<std::string> keys;
  for (const auto& [key, file] : writtenKeys(code)) {
    report.expect(keys.insert(key).second, "data/language/" + code + "/" + file, key,
                  "has another text, too");
  }
}

// The English of the game is American.
void checkSpelling(Report& report) {
  static const std::regex british(
      "\\b(armour|behaviour|colour|favour|harbour|honour|humour|labour|neighbour|rumour|vapour)|"
      "\\b(defence|offence|centre|grey|jeweller|sceptre|theatre|travell)|"
      "\\b(apolog|organ|real|recogn)is(e|ing)",
      std::regex::icase);
  for (const auto& [key, text] : qv::textsOf(english)) {
    std::smatch found;
    if (std::regex_search(text, found, british)) {
      report.mistake(english, key, "writes \"" + found.str() + "\" as in Britain");
    }
  }
}

// The families of items and the uses of consumables.
void checkItemFamilies(Report& report, const std::string& code) {
  std::set<std::string> texts;
  qv::setCurrentLanguage(code);
  for (const char* key :
       {"EQUIP.PARTS", "EQUIP.SYNTHETICS", "EQUIP.REEL", "EQUIP.FRAGMENT", "EQUIP.SOUL_STONE",
        "EQUIP.CONSUMABLES", "equip.2.0.0.108", "equip.2.0.0.155", "EQUIP.EXPERIENCE_PILL",
        "EQUIP.TONIC_PILLS", "EQUIP.ENCHANTING", "EQUIP.GARBAGE", "EQUIP.SWEEP_TICKET"}) {
    report.expect(texts.insert(qv::LSTR(key)).second, code, key, "another family has its text");
  }
  qv::setCurrentLanguage(english);
}

// A task that asks for a stage calls it by its name.
void checkTaskTexts(Report& report, const std::string& code) {
  qv::setCurrentLanguage(code);
  auto stages = qv::getDataTable("Stage");
  for (const qv::DataRow* task : qv::getDataTable("Task")->rows()) {
    const std::string& type = task->text("Task Progress Type");
    if (type != "FarmStage" && type != "CompleteStage") continue;
    const qv::DataRow* stage = stages->row(task->integers("Task Progress ID").front());
    const std::string& key = task->text("Task Detail");
    report.expect(stage && qv::LSTR(key).find(qv::LSTR(stage->text("Stage Name"))) != std::string::npos, code,
                  key, "names another stage");
  }
  qv::setCurrentLanguage(english);
}

}  // namespace

void checkLanguages(Report& report) {
  checkSpelling(report);
  for (const std::string& code : languageFolders()) {
    checkOneTextAKey(report, code);
    checkTranslation(report, code);
    checkForms(report, code);
    checkGroups(report, code);
    checkWords(report, code);
    checkItemFamilies(report, code);
    checkTaskTexts(report, code);
  }
}
