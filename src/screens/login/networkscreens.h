#pragma once

namespace qv::ui::networkscreens {

// Lets the connection show what it has to tell: that it waits, that it failed, and what the server says.
void load();

}  // namespace qv::ui::networkscreens
