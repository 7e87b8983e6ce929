#pragma once

namespace qv {

// The player leaves the guild once the server has agreed; a refusal changes nothing.
void exitGuild();

}  // namespace qv
