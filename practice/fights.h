#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "battle/setup.h"
#include "core/message.h"
#include "player/battlerecords.h"
#include "player/player.h"
#include "practice/visit.h"

namespace practice {

namespace battle = qv::battle;

// How a fight really ended. The server knows how it began, and fights it again with the player's taps when
// the client reports its end. What the player gets follows from that alone; a client that tells otherwise is
// refused.
battle::BattleExit fightAgain(battle::BattleSetup setup, const Request& end);

// The same where the client names its heroes only at the end, and one of them may have been hired, a
// `hired_hero`. Of a hired hero and the player's own one of that kind, it was the one with whom the fight
// ends as reported.
struct Fight {
  std::vector<qv::HeroPtr> team;
  battle::BattleExit exit;
};
Fight fightAgain(Visit& visit, battle::BattleSetup setup, const Request& end, const Field& hired);

// The seed of a fight that begins, or of its spoils. Whoever has left one meets it again: he could leave
// until he likes the dice otherwise.
std::int64_t seedOfFight(Visit& visit, Field left);

// Lets the verification workers check a fight with carried wounds, too, when there are any. The record names
// the enemies. Workers cannot know when a player who left did so.
void askForCheck(Visit& visit, qv::CheckMode mode, Message record, const std::vector<qv::HeroPtr>& team,
                 const battle::BattleSetup& setup, const battle::BattleExit& exit);

// Keeps his last fight with carried wounds for the player to show to others, against whoever has that card.
// The record names the enemies. A fight that he left cannot be shown.
void keepFight(Visit& visit, Message record, const Message& enemy, const std::vector<qv::HeroPtr>& team,
               const battle::BattleSetup& setup, const battle::BattleExit& exit);
// Writes a player's card into a `battle_record`, where the fields of his side begin so.
void writeCard(Message record, const std::string& fields, FieldName name, const Message& card);
// How records call a result.
const char* resultWord(int result);

// The heroes of a team: the player's own and, if his kind is among them, the hired one, a `hired_hero`.
std::vector<qv::HeroPtr> fighters(Visit& visit, const std::vector<std::int64_t>& team, const Field& hired);
// The kind of a hired hero, or 0.
std::int64_t kindOfHired(const Field& hired);

// The hired hero who goes into the present fight of a mode, be there one or not.
Field hiredFor(const Message& mode);

// Where heroes carry their wounds from fight to fight: how the team goes into one, and how it came out of it.
// The player's file keeps these states in a list of `carried`.
void needAlive(const std::vector<std::int64_t>& team, const Field& carried, const Field& hired);
void addTeam(battle::BattleSetup& setup, const std::vector<qv::HeroPtr>& team, const Field& carried,
             const Field& hired);
void carryTeam(Field carried, Field hired, const battle::BattleExit& exit);
void carryStates(Field carried, const std::vector<battle::EndState>& ends);
battle::CarriedState stateOf(const Field& carried, std::int64_t tid);
void writeState(const Message& carried, Message dyna);
void writeState(const battle::EndState& end, Message dyna);

}  // namespace practice
