#pragma once

// The mines, where heroes dig up treasures and defend them.
namespace qv::ui::mines {

void load();

}  // namespace qv::ui::mines
