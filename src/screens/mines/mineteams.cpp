/*
 * Supplies the rules for two uses of the team preparation: attacking a team that holds a treasure,
 * and choosing the heroes who hold one of the player's own. Each class checks heroes, proposes a
 * team, writes the start message and deals with the reply. An attack goes on from there: complete
 * fills the battle with the defenders, ended keeps the wounds and book settles the outcome. Both
 * share the level limit in checkLevel, but an attack proposes the team remembered last, and a
 * garrison the heroes who are there now.
 */
#include "screens/mines/mineteams.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "net/requestdata.h"
#include "player/excavation.h"
#include "player/mercenary.h"
#include "player/record.h"
#include "player/stages.h"
#include "screens/mines/defencepoint.h"
#include "screens/prepare/savedteams.h"
#include "tables/parameter.h"
#include "ui/openscreen.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

// The player's memory is looked up by this type, so keepTeam and lastTeam have to name the same
// one.
struct MineTeam {
  std::vector<int> heroes;
};

PickAnswer checkLevel(const Hero& hero) {
  const int least = parameter::join_excavate_hero_level_limit;
  // A hero exactly at the limit may take part. An answer left at its defaults means that nothing
  // stands against him.
  if (hero.level() >= least) return {};
  return {PickAnswer::Kind::refuse, T(LSTR("BATTLEPREPARE.HERO_LEVEL_IS_INSUFFICIENT_TO_PLAY_"), least)};
}

}  // namespace

// In the initialisers treasure and team mean the messages passed in, while the members of the same
// names are the ids taken from them. The later steps work with these numbers and the opponents,
// without the messages.
MineFight::MineFight(const Message& treasure, const Message& team)
    : Fight({.wounds = CarryMode::excavate,
             .hiring = Hiring{.from = "excav", .stays = mercenary::getExcavateMercenary(player)}},
            battle::BattleMode::Excavation, defencepoint::stageOf(treasure, team)),
      treasure(treasure["_id"].integer()),
      team(team["_team_id"].integer()),
      teamServer(team["_svr_id"].integer()),
      kind(treasure["_type_id"].int32()),
      opponents(defencepoint::opponentsOf(treasure, team)) {}

PickAnswer MineFight::checkHero(const Hero& hero) const {
  return checkLevel(hero);
}

std::string MineFight::listTitle(HeroList /*list*/, int /*secondsLeft*/) const {
  return T(LSTR("BATTLEPREPARE.MORE_THAN_LEVEL_35_HEROES_CAN_PARTICIPATE_IN_THE_TREASURE_CRYPT_BATTLE_"));
}

std::vector<HeroPtr> MineFight::lastTeam() const {
  return heroesOf(player.remembered<MineTeam>().heroes);
}

void MineFight::keepTeam(const Lineup& lineup) const {
  // Keeps the player's own heroes without a hired one, who may not be there next time.
  player.remembered<MineTeam>().heroes = lineup.ownTids();
}

StartMessage MineFight::startMessage(const Lineup& lineup) const {
  StartMessage start{.message = upmsg("excavate"), .withDigest = true};
  Field attack = start.message["_excavate_start_battle"];
  attack["_heroids"] = lineup.ids();
  attack["_team_id"] = team;
  attack["_team_svr_id"] = teamServer;
  attack["_excavate_id"] = treasure;
  // The hired hero is among the ids already; this flag tells the server that there is one.
  attack["_use_hire"] = lineup.hired() ? 1 : 0;
  return start;
}

void MineFight::apply(const Reply& reply) const {
  // A refused start must not mark the treasure as under attack.
  if (!reply.success) return;
  excavation::beginAttack(player, treasure);
  Fight::apply(reply);
}

void MineFight::takeReply(const BaseScene& preparation, const Lineup& lineup, const Reply& reply) const {
  // On failure the preparation stays open, so the player can try again or go back.
  if (!reply.success) return showToast(T(LSTR("EXCAVATENET.FAILED_TO_ENTER_BATTLE")));
  Fight::takeReply(preparation, lineup, reply);
}

// The defenders as they stood when the preparation opened, and what the server says of them now.
void MineFight::complete(battle::BattleSetup& setup, const Message& reply) const {
  // Has to come first, because the records of the reply are written over what it sets.
  meet(setup, opponents);
  setup.excavate_type_id = kind;
  size_t place = 0;
  for (const Message& record : reply["_hero_bases"].records()) {
    // Records are matched by their order, and those beyond the places of the setup are dropped.
    // With five places and three records, places 0 to 2 are replaced and 3 and 4 keep what meet
    // left there.
    if (place < setup.enemies.size()) setup.enemies[place++] = battleHero(record);
  }
  // The states are counted from the first place again, apart from the heroes.
  place = 0;
  for (const Message& state : reply["_hero_dynas"].records()) {
    if (place < setup.enemy_states.size()) setup.enemy_states[place++] = carriedState(state);
  }
}

void MineFight::ended(const battle::BattleExit& exit) const {
  // Wounds are filed under both ids, since one treasure may be held by several teams.
  excavation::keepWounds(player, treasure, team, exit);
}

// The team learns from a fight for a treasure even when it loses.
std::optional<BattleOutcome> MineFight::book(const battle::BattleExit& exit, const Message& reply) const {
  // Just these two results are handled here; the others go straight on to the common booking.
  if (exit.result == battle::resultDefeat || exit.result == battle::resultTimeOut)
    takeStageExp(player, stage);
  return Fight::book(exit, reply);
}

// --- the garrison ---

Garrison::Garrison(std::int64_t treasure, std::vector<int> holders)
    : Occasion({.button = "confirm"}), treasure(treasure), holders(std::move(holders)) {}

PickAnswer Garrison::checkHero(const Hero& hero) const {
  if (hero.state() == "hire") {
    return {PickAnswer::Kind::refuse,
            T(LSTR("BATTLEPREPARE.THE_HERO_IS_IN_GARRISON_CAMP_CAN_NOT_PARTICIPATE"))};
  }
  // Heroes who hold this very treasure are mining too, so they must not be asked to come back from
  // it. With holders 12 and 15, a mining hero 12 goes on to the level check, while a mining hero
  // 20 leads to the question of recalling him.
  const bool holds = std::find(holders.begin(), holders.end(), hero.tid()) != holders.end();
  if (hero.state() == "mining" && !holds) return {PickAnswer::Kind::askToRecall};
  return checkLevel(hero);
}

// Whoever holds the treasure needs to stay there, so the icons tell who is busy elsewhere.
readhero::HeroIconOptions Garrison::iconOptions() const {
  return {.hmMode = terms.wounds, .stateIgnoreList = holders};
}

std::string Garrison::listTitle(HeroList /*list*/, int /*secondsLeft*/) const {
  return T(
      LSTR("BATTLEPREPARE.MORE_THAN_LEVEL_35_HEROES_CAN_MINING_TREASURES_GARRISON_MORE_HEROES_TO_"
           "MINE_MORE_QUICKLY_"));
}

std::vector<HeroPtr> Garrison::lastTeam() const {
  return heroesOf(holders);
}

// A treasure that nobody holds is given up.
std::optional<StartRefusal> Garrison::checkStart(const Lineup& lineup) const {
  if (!lineup.empty()) return std::nullopt;
  // The id is copied into the function, so it does not depend on this object when it runs later.
  return StartRefusal{.instead = [treasure = treasure] {
    openScreen("excavategiveup", Value::record({{"id", treasure}}));
  }};
}

StartMessage Garrison::startMessage(const Lineup& lineup) const {
  // The lineup goes out in two forms: its ids in the message for the server, and its tids as data
  // beside it, the same numbers that holders uses.
  StartMessage start{.message = upmsg("excavate"), .data = SetGarrison{treasure, lineup.tids()}};
  start.message["_set_excavate_team"]["_excavate_id"] = treasure;
  start.message["_set_excavate_team"]["_tid"] = lineup.ids();
  return start;
}

void Garrison::takeReply(const BaseScene& preparation, const Lineup& /*lineup*/, const Reply& reply) const {
  const std::string result = reply.result();
  if (result == "success") {
    // Success and a lost treasure both close the preparation, whereas a plain failure leaves it
    // open with the lineup. Other results change nothing here.
    leaveScene(preparation);
  } else if (result == "failed") {
    showToast(T(LSTR("BATTLEPREPARE.SET_THE_DEFENSIVE_TEAM_FAILED_")));
  } else if (result == "expired" || result == "fall") {
    leaveScene(preparation);
    // On the screen below. Without any treasure left, the map gives way to yet another one.
    ListenTimer(Timer::Once(0.3), [expired = result == "expired"](const auto&...) {
      showToast(T(LSTR(expired ? "BATTLEPREPARE.THE_TREASURE_HAS_EXPIRED_"
                               : "BATTLEPREPARE.THE_TREASURE_HAD_BEEN_LOST_")));
    });
  }
}

}  // namespace qv::ui
