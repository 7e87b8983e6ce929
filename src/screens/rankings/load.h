#pragma once

// The rankings of players and guilds.
namespace qv::ui::rankings {

void load();

}  // namespace qv::ui::rankings
