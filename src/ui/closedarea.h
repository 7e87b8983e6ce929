#pragma once

#include <string>
#include <string_view>

// What the player reads where he can't go yet. Nobody is sent away without a word about how he gets there.
namespace qv {

// Something waits for a higher level of his team: the reason, and what brings experience.
void tellLevelTooLow(const std::string& reason);
// Why that area is closed to him. False, and not a word, when it is open.
bool tellWhyClosed(std::string_view area);

}  // namespace qv
