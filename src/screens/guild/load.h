#pragma once

namespace qv::ui::guild {

// Files the screen "guild".
void load();

}  // namespace qv::ui::guild
