#pragma once

#include <memory>

#include "core/message.h"
#include "player/battlerecords.h"

namespace qv::ui {

class BattleScene;

// A stored battle and what kind of fight it was.
struct ReplayData {
  Message record;  // a `battle_record`
  ReplayKind kind = ReplayKind::pvp;
};

// Fights a stored battle again on a screen of its own, on top of the present one. A record of others that no
// battle can be made from is reported and shows nothing.
std::shared_ptr<BattleScene> showReplay(const Message& record, ReplayKind kind = ReplayKind::pvp);

// What was shown last, to be looked at once more; none before the first.
const std::optional<ReplayData>& lastReplay();

}  // namespace qv::ui
