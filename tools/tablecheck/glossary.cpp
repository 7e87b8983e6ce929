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
#include <fstream>

#include "check.h"
#include "core/languagetexts.h"
#include "core/text.h"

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

std::vector<Term> readTerms(const std::filesystem::path& path) {
  std::vector<Term> terms;
  std::ifstream lines(path);
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line.starts_with('#')) continue;
    std::vector<std::string> columns = qv::SplitEx(line, "|");
    columns.resize(3);
    Term term{small(trimmed(columns[0])), small(trimmed(columns[1])), {}};
    for (const std::string& word : qv::SplitEx(columns[2], ","))
      term.mistaken.push_back(small(trimmed(word)));
    terms.push_back(std::move(term));
  }
  return terms;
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

}  // namespace

void checkWords(Report& report, const std::string& code) {
  std::setlocale(LC_CTYPE, "C.UTF-8");
  const auto terms = readTerms(std::filesystem::path("tools/tablecheck/glossary") / (code + ".txt"));
  report.expect(!terms.empty(), code, "glossary", "has no words");
  const qv::Texts& originals = qv::textsOf("en-US");
  for (const auto& [key, content] : qv::textsOf(code)) {
    const auto original = originals.find(key);
    const std::wstring text = small(content),
                       english = original == originals.end() ? L"" : small(original->second);
    for (const Term& term : terms) {
      if (!term.english.empty() &&
          (!has(english, term.english) || text.find(term.word) != std::wstring::npos))
        continue;
      for (const std::wstring& word : term.mistaken) {
        if (!has(text, word)) continue;
        report.mistake(code, key, "says \"" + written(word) + "\" for \"" + written(term.word) + "\"");
      }
    }
  }
}
