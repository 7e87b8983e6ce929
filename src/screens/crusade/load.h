#pragma once

namespace qv::ui::crusade {

// Files the crusade under its name, and counts its victories.
void load();

}  // namespace qv::ui::crusade
