// One thing has one name. tools/tablecheck/glossary/CODE.txt holds the words of a language: the English term,
// the word for it, and words that players would take for something else:
//
//   vitality | Ausdauer | Energie, Lebenskraft
//
// A text whose English original has the term may use such a word only beside the right one. Without a term
// the word is never used.

#include <clocale>
#include <cstdlib>
#include <cwctype>
#include <filesystem>

#include "core/text.h"
#include "host/files.h"
#include "texts.h"

namespace {

struct Term {
  std::wstring english, word;
  std::vector<std::wstring> mistaken;
};

// In small letters, so that the beginning of a sentence makes no difference.
std::wstring small(const std::string& text) {
  std::wstring letters(text.size(), L'\0');
  const size_t length = std::mbstowcs(letters.data(), text.c_str(), letters.size());
  letters.resize(length == static_cast<size_t>(-1) ? 0 : length);
  for (wchar_t& letter : letters) letter = static_cast<wchar_t>(std::towlower(static_cast<wint_t>(letter)));
  return letters;
}

std::string written(const std::wstring& letters) {
  std::string text(letters.size() * MB_CUR_MAX, '\0');
  const size_t length = std::wcstombs(text.data(), letters.c_str(), text.size());
  text.resize(length == static_cast<size_t>(-1) ? 0 : length);
  return text;
}

std::string trimmed(const std::string& text) {
  const size_t first = text.find_first_not_of(' ');
  return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// As a word of its own: "crit" is not in "critter". Korean hangs its particles on the word.
bool has(const std::wstring& text, const std::wstring& word) {
  const auto letterAt = [&](size_t at) {
    return at < text.size() && std::iswalpha(static_cast<wint_t>(text[at]));
  };
  const bool takesParticles = !word.empty() && word.back() >= L'가' && word.back() <= L'힣';
  for (size_t at = text.find(word); at != std::wstring::npos; at = text.find(word, at + 1)) {
    if ((at == 0 || !letterAt(at - 1)) && (takesParticles || !letterAt(at + word.size()))) return true;
  }
  return false;
}

std::wstring allWords(const Language& language) {
  std::wstring words;
  for (const auto& [key, text] : language.texts) words += small(text.words) + L'\n';
  return words;
}

// A term that no text has would never be missed.
std::vector<Term> readTerms(Report& report, const Language& language, const Language& english) {
  const std::string path = "tools/tablecheck/glossary/" + language.code + ".txt";
  const std::wstring words = allWords(language), englishWords = allWords(english);
  std::vector<Term> terms;
  int number = 0;
  for (const std::string& line : qv::SplitEx(host::readFile(path).value_or(""), "\n")) {
    ++number;
    if (line.empty() || line.starts_with('#')) continue;
    const auto tell = [&](const std::string& what) {
      report.mistake(path + ":" + std::to_string(number), line, what);
    };
    const std::vector<std::string> columns = qv::SplitEx(line, "|");
    if (columns.size() != 3) {
      tell(
          "needs an English term (or nothing), the word for it and the words that it is not called, parted "
          "by "
          "\"|\"");
      continue;
    }
    Term term{small(trimmed(columns[0])), small(trimmed(columns[1])), {}};
    for (const std::string& word : qv::SplitEx(columns[2], ","))
      term.mistaken.push_back(small(trimmed(word)));
    if (!term.english.empty() && !has(englishWords, term.english)) {
      tell("no English text has \"" + written(term.english) + "\"");
    } else if (term.word.empty() || words.find(term.word) == std::wstring::npos) {
      tell("no text of " + language.code + " has \"" + written(term.word) + "\"");
    } else {
      terms.push_back(std::move(term));
    }
  }
  if (number == 0) report.mistake(path, language.code, "is missing or empty");
  return terms;
}

}  // namespace

void checkWords(Report& report, TextReport& texts, const Language& language, const Language& english) {
  std::setlocale(LC_CTYPE, "C.UTF-8");
  const std::vector<Term> terms = readTerms(report, language, english);
  for (const auto& [key, text] : language.texts) {
    const auto original = english.texts.find(key);
    const std::wstring words = small(text.words),
                       originalWords = original == english.texts.end() ? L"" : small(original->second.words);
    for (const Term& term : terms) {
      if (!term.english.empty() &&
          (!has(originalWords, term.english) || words.find(term.word) != std::wstring::npos))
        continue;
      for (const std::wstring& word : term.mistaken) {
        if (has(words, word))
          texts.mistake(text, "says \"" + written(word) + "\" for \"" + written(term.word) + "\"");
      }
    }
  }
}
