#pragma once

#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "battle/setup.h"
#include "core/message.h"

// Stored battles as the engine fights them again: replays that the player watches, and the records that the
// checking server wants verified.
namespace qv {

enum class ReplayKind { pvp, excavate, tbc, excavateReply };

// The battle of a `battle_record`.
battle::BattleSetup replaySetup(const Message& record, ReplayKind kind);

enum class CheckMode { stage, arena, tbc, guild, excav };

// The mode that a saved record's path names, or nothing.
std::optional<CheckMode> checkModeOf(std::string_view path);

// The battle of a check record. The team of a wild guard is not in the record; it is built anew and put
// there. Throws when the record names rows that no table has.
battle::BattleSetup checkSetup(Message& record, CheckMode mode);

// A record that the verification worker kept because its battle failed.
struct KeptCheck {
  Message record;
  CheckMode mode;
};
// Throws when the path names no mode or the file holds no such record.
KeptCheck readKeptCheck(const std::filesystem::path& path);

// One fighter of a wild-guard team, as `hero` and `hero_dyna`.
struct Guard {
  Message base;
  Message dyna;
};

// The team that guards that stage, in the given package. Fighters whose state is known take it, the others
// are fresh.
std::vector<Guard> getStageEnemyData(std::string_view package, int stage, const std::vector<Message>& dynas);

}  // namespace qv
