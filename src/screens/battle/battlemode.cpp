/*
 * Turns the engine's battle into a mode of the screen, and that mode, with the player's stars,
 * into the set of controls on offer. Neither function keeps any state, so a scene can ask again
 * for every wave.
 */
#include "screens/battle/battlemode.h"

#include "player/stages.h"

namespace qv::ui {

ScreenMode getCurrentMode(const battle::BattleEngine& engine) {
  switch (engine.mode) {
    case battle::BattleMode::Replay:
      return ScreenMode::replay;
    case battle::BattleMode::Arena:
      return ScreenMode::arena;
    case battle::BattleMode::Crusade:
      return ScreenMode::crusade;
    case battle::BattleMode::GuildRaid:
      return ScreenMode::guildInstance;
    case battle::BattleMode::Excavation:
      return ScreenMode::excavate;
    case battle::BattleMode::Stage:
      break;
  }
  return stageType(engine.stage_info->id) == "act" ? ScreenMode::act : ScreenMode::pve;
}

// On a pve stage with two stars this gives pause, wave mark, markers and clock, but neither the
// automatic nor the speed; a third star adds both.
ScreenControls controlsOf(ScreenMode mode, int stars) {
  using enum ScreenMode;
  using Auto = ScreenControls::Auto;
  ScreenControls controls;
  controls.pause = mode != arena && mode != guildInstance && mode != excavate;
  if (mode == arena) controls.automatic = Auto::Locked;
  // Players watch a campaign stage themselves until they master it.
  if (mode == replay || (mode == pve && stars < 3)) controls.automatic = Auto::Hidden;
  controls.speed = stars >= 3;
  controls.waveMark = controls.markers = mode == pve || mode == act || mode == guildInstance;
  controls.clock = mode != replay;
  controls.nextWaveByItself = mode == guildInstance;
  return controls;
}

}  // namespace qv::ui
