#pragma once

namespace qv::ui::ladder {

// The arena.
void load();

}  // namespace qv::ui::ladder
