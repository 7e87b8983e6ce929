/*
 * Finds the text of a key in the asked language, then in English, and falls back to the key
 * itself. textsOf reads the .txt files of a language when its code is first asked for and keeps
 * the table in a shared map for later requests. LSTR asks with the current code, which
 * setCurrentLanguage replaces without checking that it has texts.
 */
#include "core/localstring.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "core/languagetexts.h"
#include "host/files.h"
#include "host/fromfiles.h"

namespace qv {

namespace {

std::string unescape(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    // A backslash before anything but an n, or at the very end, is kept as it stands.
    if (text[i] == '\\' && i + 1 < text.size() && text[i + 1] == 'n') {
      result.push_back('\n');
      ++i;
    } else {
      result.push_back(text[i]);
    }
  }
  return result;
}

void readTexts(const std::filesystem::path& path, Texts& texts) {
  auto content = host::readFile(path);
  if (!content) return;
  std::string_view rest = *content;
  while (!rest.empty()) {
    size_t end = rest.find('\n');
    std::string_view line = rest.substr(0, end);
    rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 1);
    if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
    if (line.empty() || line.front() == '#') continue;
    size_t sign = line.find(" = ");
    // A key with an empty text may lack the last blank. In "AB =" the sign is at 2, and 2 + 3
    // passes the length of 4, so the start of the text is held to 4.
    if (sign == std::string_view::npos && line.ends_with(" =")) sign = line.size() - 2;
    if (sign == std::string_view::npos) continue;
    texts[std::string(line.substr(0, sign))] = unescape(line.substr(std::min(sign + 3, line.size())));
  }
}

const std::string english = "en-US";
std::string current = english;

std::unordered_map<std::string, Texts>& textsByLanguage() {
  static host::FromFiles<std::unordered_map<std::string, Texts>> read;
  return read.get();
}

}  // namespace

std::vector<std::string> languagesWithTexts() {
  std::vector<std::string> codes;
  std::error_code ignored;
  for (const auto& entry :
       std::filesystem::directory_iterator(host::packagedFolder() / "language", ignored)) {
    if (entry.is_directory(ignored)) codes.push_back(entry.path().filename().string());
  }
  std::sort(codes.begin(), codes.end());
  // The partition is stable, so behind English the others stay sorted.
  std::stable_partition(codes.begin(), codes.end(), [](const std::string& code) { return code == english; });
  return codes;
}

const Texts& textsOf(const std::string& code) {
  auto found = textsByLanguage().find(code);
  if (found != textsByLanguage().end()) return found->second;
  // The entry is made before any file is read, so a code without a folder gets an empty table,
  // too.
  Texts& texts = textsByLanguage()[code];
  std::error_code ignored;
  std::vector<std::filesystem::path> files;
  for (const auto& entry :
       std::filesystem::directory_iterator(host::packagedFolder() / "language" / code, ignored)) {
    if (entry.path().extension() == ".txt") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  // Files go in by sorted path, and a key that comes again replaces the earlier text.
  for (const auto& file : files) readTexts(file, texts);
  return texts;
}

std::string LSTR(std::string_view key) {
  return textIn(current, key);
}

std::string textIn(const std::string& language, std::string_view key) {
  for (const std::string* code : {&language, &english}) {
    const Texts& texts = textsOf(*code);
    auto found = texts.find(key);
    if (found != texts.end()) return found->second;
  }
  return std::string(key);
}

bool hasText(std::string_view key) {
  return textsOf(english).contains(key);
}

const std::string& currentLanguage() {
  return current;
}

void setCurrentLanguage(std::string_view code) {
  current = code;
}

}  // namespace qv
