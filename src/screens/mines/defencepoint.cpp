/*
 * Reads the records of a treasure and its team into what the screens show and decide. factsOf
 * gathers the state of the player, the treasure and the team, and answer judges by those facts
 * alone. Wild treasures take their holder and stage from the guards' data, the others from the
 * team's player and the treasure's type.
 */
#include "screens/mines/defencepoint.h"

#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/account.h"
#include "player/excavation.h"
#include "tables/stages.h"
#include "tables/treasures.h"

namespace qv::ui::defencepoint {

namespace {

// This also settles what "_team_id" means: the guards' number for a wild treasure, otherwise the
// id of a player.
bool isWild(const Message& treasure) {
  return treasure["_owner"] == "monster";
}

}  // namespace

int stageOf(const Message& treasure, const Message& team) {
  if (!isWild(treasure)) return treasureProfile(treasure["_type_id"].int32())->stage;
  const DataRow* guards = getDataTable("ExcavateWildEnemy")->row(team["_team_id"].integer());
  const std::vector<int> stages = guards ? guards->integers("Stage ID") : std::vector<int>();
  // The first stage listed counts; 0 stands for guards that are unknown or have none.
  return stages.empty() ? 0 : stages.front();
}

int vitalityCost(int stage) {
  return stageProfile(stage)->vitalityCost;
}

Holder holderOf(const Message& treasure, const Message& team) {
  if (isWild(treasure)) {
    const excavation::Guards guards = excavation::wildGuards(team["_team_id"].integer());
    return {guards.name, guards.avatar, guards.level};
  }
  const Message summary = team["_player"].record();
  const bool own = team["_team_id"].integer() == getUserid();
  // A field that the summary lacks falls back to the player's own value for an own team, and to a
  // plain default for others.
  const auto number = [&](FieldName field, int otherwise) { return summary[field].int32(otherwise); };
  const std::string name = summary["_name"].text();
  return {nameOfPlayer(name.empty() && own ? getName(player) : name),
          std::max(number("_avatar", own ? getAvatar(player) : 1), 1),
          number("_level", own ? player.getLevel() : 1), number("_vip", own ? player.vipLevel() : 0) > 0};
}

std::vector<battle::CarriedState> statesOf(const Message& team) {
  std::vector<battle::CarriedState> states;
  for (const Message& wounds : team["_hero_dynas"].records()) states.push_back(carriedState(wounds));
  // Heroes without a record of wounds are whole: with five heroes and two records, three whole
  // ones are added. The length thus always matches "_hero_bases".
  states.resize(team["_hero_bases"].size(), {battle::wholeShare, 0, {}});
  return states;
}

// One hero with health left is enough. Missing health counts as whole, and a team without heroes
// holds nothing.
bool isHeld(const Message& team) {
  const std::vector<battle::CarriedState> states = statesOf(team);
  return std::any_of(states.begin(), states.end(), [](const battle::CarriedState& state) {
    return state.hp_perc.value_or(battle::wholeShare) > 0;
  });
}

std::string speedText(double aMinute) {
  // Rounded to a tenth: 0.2083 a minute is 12.498 an hour, times 10 is rounded to 125, and 12.5 is
  // shown.
  const double anHour = std::round(aMinute * 60 * 10) / 10;
  return T(LSTR("EXCAVATE.AN_HOUR"), decimalText(textOf(anHour)));
}

// The first reason that applies is the one given, so the order matters. The limit is passed over
// for a treasure already under attack, two players without a guild do not count as members of the
// same one, and a cost equal to the vitality is still affordable.
Answer answer(const Facts& facts) {
  if (facts.holdsMost && !facts.underAttack) return facts.vipHelps ? Answer::higherVip : Answer::mostHeld;
  if (!facts.ownGuild.empty() && facts.ownGuild == facts.theirGuild) return Answer::sameGuild;
  if (facts.protectedNow) return Answer::protectedNow;
  if (facts.cost > facts.vitality) return Answer::tired;
  return facts.attacksOther ? Answer::otherAttack : Answer::attack;
}

Facts factsOf(const Message& treasure, const Message& team) {
  const std::int64_t id = treasure["_id"].integer();
  return {.underAttack = excavation::getTagType(player, id) == excavation::Tag::attack,
          .holdsMost = excavation::checkMineExcavateMax(player),
          .vipHelps = excavation::canMineExcavateBeMore(player),
          .ownGuild = getGuildName(player),
          .theirGuild = team["_player"]["_guild_name"].text(),
          .protectedNow =
              treasure["_state"] == "revengeProtect" && treasure["_state_end_ts"].integer() > player.now(),
          .cost = vitalityCost(stageOf(treasure, team)),
          .vitality = player.getVitality(),
          .attacksOther = !excavation::checkAttacking(player, id)};
}

Opponents opponentsOf(const Message& treasure, const Message& team) {
  Opponents opponents{
      .name = holderOf(treasure, team).name, .isBot = isWild(treasure), .states = statesOf(team)};
  // Heroes follow the order of "_hero_bases", and `states` has the same length, so both lists go
  // by the same index.
  for (const Message& hero : team["_hero_bases"].records()) opponents.heroes.push_back(battleHero(hero));
  return opponents;
}

}  // namespace qv::ui::defencepoint
