#pragma once

#include <filesystem>

#include "screens/battle/battlescene.h"

// Any battle without a server, to look at it and to measure it.
namespace qv::ui {

// Five heroes of different kinds, as strong as players are who come to the stage.
battle::BattleSetup practiceSetup(int stage, std::int64_t seed = 1);
// Gives a player who has none those heroes, three stars on the stage and something to win there.
void preparePracticePlayer(const battle::BattleSetup& setup);
std::shared_ptr<BattleScene> startPracticeBattle(int stage, int wave = 1);

// The next two lie on top of the current screen, cast all ultimates by themselves, and change no player.
//
// The battle of a record that the verification worker kept. At its end the log tells the verdict.
std::shared_ptr<BattleScene> watchKeptCheck(const std::filesystem::path& record);
// Five strong heroes against five others, to look at them, their skills and their effects.
std::shared_ptr<BattleScene> startCustomBattle();

}  // namespace qv::ui
