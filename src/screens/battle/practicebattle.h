#pragma once

#include <filesystem>

#include "screens/battle/battlescene.h"

// Any battle without a server, to look at it and to measure it.
namespace qv::ui {

// Five heroes of different kinds at the level of the stage.
battle::BattleSetup practiceSetup(int stage, std::int64_t seed = 1);
// Gives a player who has none those heroes, three stars on the stage and something to win there.
void preparePracticePlayer(const battle::BattleSetup& setup);
std::shared_ptr<BattleScene> startPracticeBattle(int stage, int wave = 1);
// Shows the battle of a record that the verification worker kept.
std::shared_ptr<BattleScene> watchKeptCheck(const std::filesystem::path& record);

}  // namespace qv::ui
