#pragma once

// The screens for developers.
namespace qv::ui::tools {

// Adds the pages of the game's own icons, cards and windows to the gallery.
void load();

}  // namespace qv::ui::tools
