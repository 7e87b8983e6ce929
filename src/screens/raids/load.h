#pragma once

// Files the windows of the guild's raids, which open over its map, its list and the result of a fight.
namespace qv::ui::raidwindows {

void load();

}  // namespace qv::ui::raidwindows
