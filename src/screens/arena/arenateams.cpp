/*
 * Fits the general preparation of a team to the arena, once for an attack and once for the
 * defence. Both put the ids of the chosen lineup into a "ladder" message. An attack also remembers
 * its team, takes both sides of the battle from the server's reply and adds the reward for rank to
 * the outcome.
 */
#include "screens/arena/arenateams.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/arena.h"
#include "player/record.h"
#include "screens/prepare/savedteams.h"
#include "ui/report.h"

namespace qv::ui {

ArenaFight::ArenaFight(std::int64_t opponent)
    : Fight({}, battle::BattleMode::Arena, arena::stage), opponent(opponent) {}

// The key must be the one that keepTeam writes under, or the last team is not found again.
std::vector<HeroPtr> ArenaFight::lastTeam() const {
  return storedTeam("pvp", terms.heroLimit);
}

void ArenaFight::keepTeam(const Lineup& lineup) const {
  storeTeam("pvp", lineup);
}

void ArenaFight::pressedGo(const Lineup& /*lineup*/) const {
  report("battleprepare", "clickgo");
}

std::optional<ConfirmInfo> ArenaFight::question(const Lineup& lineup) const {
  auto question = Fight::question(lineup);
  // The general rules decide whether there is a question at all; one that exists is only marked
  // for the arena.
  if (question) question->pvpMode = true;
  return question;
}

StartMessage ArenaFight::startMessage(const Lineup& lineup) const {
  StartMessage start{.message = upmsg("ladder")};
  start.message["_start_battle"]["_attack_lineup"] = lineup.ids();
  start.message["_start_battle"]["_oppo_user_id"] = opponent;
  return start;
}

// The server says with whom the player fights, and that stands.
void ArenaFight::begin(const Message& reply) const {
  // These are the player's own heroes, brought to the state in the reply. The enemies stand under
  // "_heroes" and are added in complete.
  for (const Message& hero : reply["_self_heroes"].records()) player.resetHero(hero);
}

void ArenaFight::complete(battle::BattleSetup& setup, const Message& reply) const {
  for (const Message& hero : reply["_heroes"].records()) setup.enemies.push_back(battleHero(hero));
  setup.enemy_is_bot = reply["_is_robot"].integer() > 0;
}

// A new best rank is paid, too.
std::optional<BattleOutcome> ArenaFight::book(const battle::BattleExit& exit, const Message& reply) const {
  // The general booking goes first, and without an outcome from it no ranks are added.
  auto result = Fight::book(exit, reply);
  const auto number = [&](FieldName field) { return reply[field].int32(); };
  if (result)
    result->bestRankReward = {number("_best_rank_reward"), number("_best_rank"), number("_cur_rank")};
  return result;
}

// --- the defence ---

ArenaDefence::ArenaDefence(std::vector<int> defenders)
    : Occasion({.button = "confirm"}), defenders(std::move(defenders)) {}

std::vector<HeroPtr> ArenaDefence::lastTeam() const {
  return heroesOf(defenders);
}

std::optional<StartRefusal> ArenaDefence::checkStart(const Lineup& lineup) const {
  // Only an empty team is refused; a single hero is enough.
  if (!lineup.empty()) return std::nullopt;
  return StartRefusal{T(LSTR("BATTLEPREPARE.DEFENSIVE_TEAM_CAN_NOT_BE_EMPTY"))};
}

StartMessage ArenaDefence::startMessage(const Lineup& lineup) const {
  StartMessage start{.message = upmsg("ladder"), .leavesAtOnce = true};
  start.message["_set_lineup"]["_lineup"] = lineup.ids();
  return start;
}

}  // namespace qv::ui
