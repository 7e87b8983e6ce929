#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "check.h"

// A text as somebody wrote it, with its place, so that a mistake in it is found at once.
struct WrittenText {
  std::string key, words;
  std::string language, file;
  int line;  // 0 for the whole file
};
struct Language {
  std::string code;
  std::map<std::string, WrittenText> texts;  // by key
};
// Each text in the languages that have it, English first.
using TextsByKey = std::map<std::string, std::vector<const WrittenText*>>;

// Tells one mistake of each text: what else is wrong with it mostly follows from the first.
class TextReport {
 public:
  explicit TextReport(Report& report) : report(report) {}
  void mistake(const WrittenText& text, const std::string& what);

 private:
  Report& report;
  std::set<std::string> told;  // places
};

// All languages as their files have them, English first. What cannot be read as a text is told.
std::vector<Language> readLanguages(TextReport& report);

// Each language has each text, and the game asks for it.
void checkKeys(TextReport& report, const std::vector<Language>& languages, const TextsByKey& texts);
// One thing has one name.
void checkWords(Report& report, TextReport& texts, const Language& language, const Language& english);
