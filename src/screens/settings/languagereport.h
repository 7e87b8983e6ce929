#pragma once

namespace qv::ui {

// Reports the player's language to the server.
void sendLanguage();

namespace languagereport {
// Listens to what the server says of it: a language that it has taken is stored, and after a change the
// client begins again at the logo.
void load();
}  // namespace languagereport

}  // namespace qv::ui
