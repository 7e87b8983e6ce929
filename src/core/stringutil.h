#pragma once

#include <string>
#include <string_view>
#include <vector>

// Texts by whole characters. A character is one of UTF-8; a broken byte counts as a character of its own.
namespace qv::stringutil {

std::vector<std::string> toCharArray(std::string_view text);
int len(std::string_view text);

// The characters from `first` to `last`, counted from 1, both included and both brought inside the text.
std::string sub(std::string_view text, int first, int last);

// The first `amount` characters and the rest.
std::pair<std::string, std::string> splitString(std::string_view text, int amount);

// The text cut after the last whole character that fits into so many bytes.
std::string cutBytes(std::string_view text, size_t bytes);

// What somebody else wrote as one line of at most so many characters: blanks stand for line breaks and other
// control characters, "?" for broken bytes.
std::string oneLine(std::string_view text, int most);
// The same with its line breaks, as far as there are no more than so many lines.
std::string severalLines(std::string_view text, int most, int mostLines);
// The name of another player or his guild. Those that the game allows are shorter.
std::string foreignName(std::string_view name);

// True when some character is none of ASCII.
bool checkChinese(std::string_view text);

// An estimate of how wide the text is drawn: a full font size for each character beyond ASCII, about half for
// others.
double getTextureLen(std::string_view text, double fontSize);

// How many characters to keep in a row of that width. The last one may stick out when the row would else fall
// short by more.
int getSplitPoint(std::string_view text, double fontSize, double widthLimit);

}  // namespace qv::stringutil
