#pragma once

// The tavern and the window that shows what a draw brought.
namespace qv::ui::tavern {

void load();

}  // namespace qv::ui::tavern
