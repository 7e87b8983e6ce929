#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qv::ui {

inline constexpr int longestName = 13;

// Characters as the name box counts them; line breaks are free.
int nameCharacters(std::string_view name);

// Why a name cannot be taken, as a text key.
std::optional<std::string> nameFault(const std::string& name);

// A ready-made name.
std::string suggestName();

}  // namespace qv::ui
