#pragma once

namespace qv::ui::ladder {

// The arena, and the panel that ends every replay.
void load();

}  // namespace qv::ui::ladder
