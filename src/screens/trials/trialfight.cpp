/*
 * Fits the general stage fight to trials: the limit on heroes, the advice, the team and the start
 * message all come from the stage's profile, mostly by way of its group. A victory also counts
 * against the group's entries.
 */
#include "screens/trials/trialfight.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/stages.h"
#include "screens/trials/trialgroup.h"
#include "tables/stages.h"

namespace qv::ui {

// The stage needs a profile, as its group is read before the base class is built.
TrialFight::TrialFight(int stage, const Preparation& preparation)
    : StageFight(stage, preparation, getHeroLimit(stageProfile(stage)->group)) {}

std::string TrialFight::listTitle(HeroList /*list*/, int /*secondsLeft*/) const {
  const std::string advise = getExerciseInfo(stageProfile(stage)->group).advise;
  return advise.empty() ? "" : T(LSTR(advise));
}

std::string TrialFight::teamKind() const {
  const std::string name = stageProfile(stage)->name;
  if (name == "ACTSTAGEGROUP.CRASHED_HILL") return "nophysical";
  if (name == "ACTSTAGEGROUP.CURSED_CITY") return "nomagical";
  return name == "BATTLE.VALKYRIE_SHOWDOWN" ? "female" : "common";
}

StartMessage TrialFight::startMessage(const Lineup& /*lineup*/) const {
  StartMessage start{.message = upmsg("enter_act_stage"), .withDigest = true};
  start.message["_stage"] = stage;
  start.message["_stage_group"] = stageProfile(stage)->group;
  return start;
}

// A trial can be won a few times a day.
std::optional<BattleOutcome> TrialFight::book(const battle::BattleExit& exit, const Message& reply) const {
  // Only a victory uses up an entry; other results go straight to the base class.
  if (exit.result == battle::resultVictory) {
    addActTimes(player, stageProfile(stage)->group);
    refreshActResetTime(player);
  }
  return StageFight::book(exit, reply);
}

}  // namespace qv::ui
