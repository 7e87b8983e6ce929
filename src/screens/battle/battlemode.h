#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "battle/engine.h"
#include "player/readhero.h"

// What the battle screen offers in each kind of battle.
namespace qv::ui {

// Somebody whose fight is shown again.
struct ReplayPlayer {
  std::int64_t userId = 0;
  std::string name;
  int avatar = 0;
  int vip = 0;
};

// What the result screen wants to know of the preparation, to show and to lead back there.
struct Preparation {
  bool gwMode = false;    // the stage was opened from the sources of an item
  std::string actType;    // of a trial
  std::string enemyName;  // in the crusade and the mines, whose fights may be shown to others
};

class Aftermath;
std::shared_ptr<const Aftermath> usualAftermath();

// What whoever starts a battle says about it beyond its set-up.
struct BattleModeInfo {
  struct Replay {
    ReplayPlayer owner, opponent;
  };
  std::optional<Replay> replay = std::nullopt;
  // A battle that tells a story or that developers try out: nothing is sent, and its rewards are booked here.
  bool practice = false;
  // Developers look on: nobody casts or picks up anything, nothing is sent or booked, waves follow by
  // themselves, and in the end the screen before it comes back.
  bool watched = false;
  // Of the opening battle, which may be skipped. The button for it stands in the place of the clock and is
  // the only one, and whoever began the battle says what follows its end.
  std::function<void()> skip = {};
  // Hears how such a battle ended, and one that is watched.
  std::function<void(const battle::BattleExit&)> onEnd = {};
  // What the end of all others means.
  std::shared_ptr<const Aftermath> aftermath = usualAftermath();
  Preparation preparation = {};
};

enum class ScreenMode { pve, act, crusade, guildInstance, excavate, arena, replay };
ScreenMode getCurrentMode(const battle::BattleEngine& engine);

struct ScreenControls {
  enum class Auto { Hidden, Toggle, Locked };
  bool pause = true;
  Auto automatic = Auto::Toggle;
  bool speed = false;
  bool waveMark = false;
  bool markers = false;  // of gold and chests
  bool clock = true;
  bool nextWaveByItself = false;
};
// The stars are those that the player holds on the stage.
ScreenControls controlsOf(ScreenMode mode, int stars);

}  // namespace qv::ui
