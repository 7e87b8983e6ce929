#pragma once

// What follows a battle: its result, or that of a replay.
namespace qv::ui::result {

void load();

}  // namespace qv::ui::result
