#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Which language the player reads. The texts themselves are in core/localstring.h.
namespace qv {

// The codes of all languages; those without texts of their own show English.
const std::vector<std::string>& languageCodes();

// The code for the number by which the device names its language, or nothing.
std::optional<std::string> languageEum(int number);

// The code of the device's language.
std::string getDeviceLanguage();

// True where the player chooses the language. Phones always follow the device.
bool isLanguageChosen();

// Decides the language at the start of the client, makes it the current one and stores it. Where the player
// chooses, an earlier choice counts.
std::string checkCurrentLanguage();

// Stores the current language.
void saveCurrentLanguage();

// Takes the player's new choice: texts change from now on, and tables load anew. The server confirms it
// later.
void changeLanguage(std::string_view code);

// The picture that stands for a language.
std::string getLanguagePng(std::string_view code);

struct LanguageState {
  bool sendLanguageToServer = false;  // the language is decided, so the server may hear of it
  bool needRestart = false;  // the player chose another one, and the screens are still in the old one
};
LanguageState& languageState();

}  // namespace qv
