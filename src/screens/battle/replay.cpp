/*
 * Starts a stored battle again and remembers it with the player, so that it can be shown once
 * more. showReplay writes that memory and lastReplay reads it.
 */
#include "screens/battle/replay.h"

#include <stdexcept>

#include "core/debug/qvebug.h"
#include "player/account.h"
#include "player/player.h"
#include "screens/battle/battlescene.h"

namespace qv::ui {

namespace {

struct Shown {
  std::optional<ReplayData> last;
};
std::optional<ReplayData>& shown() {
  return player.remembered<Shown>().last;
}

BattleModeInfo::Replay playersOf(const Message& record) {
  const auto number = [&](FieldName field) { return record[field].int32(); };
  const auto name = [&](FieldName field) { return nameOfPlayer(record[field].text()); };
  return {.owner = {record["_userid"].integer(), name("_username"), number("_avatar"), number("_vip")},
          .opponent = {record["_oppo_userid"].integer(), name("_oppo_name"), number("_oppo_avatar"),
                       number("_oppo_vip")}};
}

}  // namespace

std::shared_ptr<BattleScene> showReplay(const Message& record, ReplayKind kind) {
  // The server no longer has it.
  if (record["_self_heroes"].size() == 0) return nullptr;
  try {
    auto scene = startBattle(replaySetup(record, kind), {.replay = playersOf(record)}, true);
    // Set only after the battle has started, so a record that fails leaves the former one in
    // place. The copy is made before the assignment, so `record` may be the remembered one itself.
    shown() = {record.copy(), kind};
    return scene;
  } catch (const std::runtime_error& fault) {
    QVDebug(std::string("replay: ") + fault.what());
    return nullptr;
  }
}

// A reference to the live value: the next successful showReplay changes what it refers to.
const std::optional<ReplayData>& lastReplay() {
  return shown();
}

}  // namespace qv::ui
