#pragma once

#include "core/message.h"
#include "ui/popwindow.h"

namespace qv::ui {

// What ends a replay: both players with their teams, and who won. The player watches the fight again, looks
// at the damage, or leaves.
class ReplayResult : public PopWindow {
 public:
  // A `battle_record`.
  explicit ReplayResult(const Message& record);

 private:
  struct Side;
  void initPlayer(const Message& record, const Side& side);
  void showReplayAgain();
  void closePvp();

  const SceneObjectPtr battle;  // over which it stands
};

// Over the replay that has run to its end.
void openReplayResult();

}  // namespace qv::ui
