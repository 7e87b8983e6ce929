#pragma once

namespace qv::ui::login {

// The way into the game, and what the connection shows.
void load();

}  // namespace qv::ui::login
