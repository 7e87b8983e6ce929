#pragma once

#include <string>
#include <string_view>

// The texts of the game by text key, in the language of the player.
//
// A language is the folder data/language/CODE with any number of .txt files. A line is `KEY = text`; "\n" in
// it is a line break; a line that begins with "#" is a comment. A key that a language lacks is shown in
// English.
namespace qv {

// The text of a key in the current language, or the key itself.
std::string LSTR(std::string_view key);

// True when the English texts hold the key.
bool hasText(std::string_view key);

const std::string& currentLanguage();
void setCurrentLanguage(std::string_view code);

}  // namespace qv
