/*
 * Decides what the end of a battle brings the player, with the campaign's rules as the default.
 * `Aftermath::book` hands a victory to `bookVictory`, which changes the player's data and returns
 * the outcome to show. That outcome starts from `outcomeOf`, and `teamOf` adds the hired hero to
 * it.
 */
#include "screens/battle/aftermath.h"

#include <algorithm>

#include "player/mercenary.h"
#include "player/player.h"
#include "tables/stages.h"

namespace qv::ui {

std::shared_ptr<const Aftermath> usualAftermath() {
  return std::make_shared<Aftermath>();
}

std::optional<BattleOutcome> Aftermath::book(const battle::BattleExit& exit, const Message& /*reply*/) const {
  return exit.result == battle::resultVictory ? std::optional(bookVictory(exit)) : std::nullopt;
}

// An end that is neither victory nor defeat, such as a timeout, leads to no result screen from
// here.
bool Aftermath::leadsToResult(const battle::BattleExit& exit) const {
  return exit.result == battle::resultVictory || exit.result == battle::resultDefeat;
}

// Changes the player on each call, so it must run once per fight. Three stars with one hired hero
// leave 2; one star with two hired leaves 1.
BattleOutcome bookVictory(const battle::BattleExit& exit) {
  const int stage = exit.stage_id;
  if (stageType(stage) == "elite") addStageLimit(player, stage);
  BattleOutcome result = outcomeOf(exit);
  result.victory = true;
  // A hired hero costs a star, but a victory never counts for nothing.
  result.stars = std::max(1, exit.stars - exit.hired_heroes);
  result.loots = getStageLoots(player);
  // `teamOf` also writes `mercenaryInfo` into the result, so it is more than an argument here.
  takeStageReward(player, stage, result.stars, teamOf(exit, result), result.loots);
  if (exit.mode == battle::BattleMode::Stage) {
    player.addVitality(-stageProfile(stage)->vitalityReturn);
  } else {
    // Cleared only now, because the reward above still needs the stars.
    result.stars.reset();
  }
  return result;
}

BattleOutcome outcomeOf(const battle::BattleExit& exit) {
  BattleOutcome result;
  result.stage_id = exit.stage_id;
  result.heroes = exit.heroes;
  result.excavate_mode = exit.mode == battle::BattleMode::Excavation;
  return result;
}

std::vector<HeroPtr> teamOf(const battle::BattleExit& exit, BattleOutcome& result) {
  std::vector<HeroPtr> team;
  for (size_t i = 0; i < exit.heroes.size(); ++i) {
    HeroPtr hero;
    // `hired` may be shorter than `heroes`; the heroes past its end count as the player's own.
    if (i < exit.hired.size() && exit.hired[i]) {
      for (const HeroPtr& lent :
           {mercenary::getCrusadeMercenary(player), mercenary::getExcavateMercenary(player)}) {
        if (lent && lent->tid() == exit.heroes[i]) hero = lent;
      }
      // The offers are searched only when neither lent hero matched.
      for (const HeroPtr& lent : mercenary::offers(player)) {
        if (!hero && lent->tid() == exit.heroes[i]) hero = lent;
      }
      // Gone from the offers, it still has its share of the experience.
      if (!hero) hero = std::make_shared<Hero>(downmsg("hero"));
      // The blank hero made above may have no mercenary data, and the next step reads its uid.
      if (!hero->mercenaryData) hero->mercenaryData.emplace();
      // Places count from 1. With several hired heroes the last one stays in the outcome.
      result.mercenaryInfo = {static_cast<int>(i) + 1, hero->mercenaryData->uid};
    } else {
      hero = player.getHero(exit.heroes[i]);
    }
    // A hero the player doesn't have is dropped, so the team can be shorter than `exit.heroes`.
    if (hero) team.push_back(hero);
  }
  return team;
}

}  // namespace qv::ui
