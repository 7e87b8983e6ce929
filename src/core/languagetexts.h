#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// The texts of any language. Whoever wants those that the player reads asks core/localstring.h.
namespace qv {

// Lets a text be looked up without a copy of its key.
struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
using Texts = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;

// The codes of the languages that have a folder, English first.
std::vector<std::string> languagesWithTexts();

// Everything that the language says itself, by text key; nothing for a language without a folder.
const Texts& textsOf(const std::string& code);

// The text of a key in that language, or in English, or the key itself.
std::string textIn(const std::string& language, std::string_view key);

}  // namespace qv
