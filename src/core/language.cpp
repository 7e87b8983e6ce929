/*
 * Decides which language code is current. At the start checkCurrentLanguage picks a stored code or
 * the device's, replaces it where the platform does not offer it, and stores the outcome. A later
 * changeLanguage sets the new code and clears the tables, but storing it is left to
 * saveCurrentLanguage.
 */
#include "core/language.h"

#include <algorithm>
#include <map>

#include "core/datatable.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "host/device.h"
#include "host/preferences.h"

namespace qv {

namespace {

constexpr const char* storedKey = "client_language";

// By the device's numbers; some of them stand for no language.
const std::map<int, std::string>& codesByNumber() {
  static const std::map<int, std::string> codes = {
      {0, "en-US"},  {1, "zh-CN"},  {2, "fr-FR"},  {3, "it-IT"},  {4, "de-DE"},  {5, "es-ES"},
      {6, "ru-RU"},  {7, "ko-KR"},  {8, "ja-JP"},  {10, "pt-BR"}, {12, "ms-MY"}, {13, "nb-NO"},
      {14, "nl-NL"}, {15, "th-TH"}, {16, "tr-TR"}, {17, "vi-VN"}, {18, "id-ID"}};
  return codes;
}

// The build for phones has no Chinese.
std::string offered(std::string_view code) {
  return std::string(!isLanguageChosen() && code == "zh-CN" ? std::string_view("en-US") : code);
}

}  // namespace

const std::vector<std::string>& languageCodes() {
  static const std::vector<std::string> codes = [] {
    std::vector<std::string> all;
    // The codes come in the order of their numbers, followed by those that have texts but no
    // number.
    for (const auto& [number, code] : codesByNumber()) all.push_back(code);
    for (const std::string& code : languagesWithTexts()) {
      if (std::find(all.begin(), all.end(), code) == all.end()) all.push_back(code);
    }
    return all;
  }();
  return codes;
}

std::optional<std::string> languageEum(int number) {
  auto found = codesByNumber().find(number);
  return found == codesByNumber().end() ? std::nullopt : std::optional(found->second);
}

std::string getDeviceLanguage() {
  // A number without an entry, such as 9, gives "zh-CN", which checkCurrentLanguage turns into
  // "en-US" where the player cannot choose.
  return languageEum(host::device().language).value_or("zh-CN");
}

bool isLanguageChosen() {
  return host::GetPlatformOS() == PlatformCode::PLATFORM_WIN32;
}

std::string checkCurrentLanguage() {
  languageState().sendLanguageToServer = true;
  std::string code = host::preferences().text(storedKey);
  const auto& known = languageCodes();
  // A stored code counts only where the player may choose and only if it is in the list; otherwise
  // the device decides.
  if (!isLanguageChosen() || std::find(known.begin(), known.end(), code) == known.end())
    code = getDeviceLanguage();
  // What gets stored below is the code after this replacement, not the one that the device named.
  setCurrentLanguage(offered(code));
  saveCurrentLanguage();
  return currentLanguage();
}

void saveCurrentLanguage() {
  host::preferences().setText(storedKey, currentLanguage());
}

void changeLanguage(std::string_view code) {
  setCurrentLanguage(offered(code));
  languageState().needRestart = true;
  clearDataTable();
}

std::string getLanguagePng(std::string_view code) {
  return "UI/alpha/HVGA/lang/" + std::string(code) + ".png";
}

LanguageState& languageState() {
  static LanguageState state;
  return state;
}

}  // namespace qv
