#pragma once

#include <functional>

namespace qv {

// The player leaves the guild. The function runs once the server has agreed; a refusal changes nothing.
void exitGuild(std::function<void()> callback);

}  // namespace qv
