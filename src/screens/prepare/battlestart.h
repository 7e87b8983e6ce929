#pragma once

#include <optional>
#include <string>

#include "screens/prepare/lineup.h"

// From a chosen team to the fight: what each mode asks before it starts, the message with which it starts,
// and the battle that the server's reply makes of it.
namespace qv::ui {

// Why a fight cannot begin now. Without a text the player is not told.
struct StartRefusal {
  std::string text;
};
// The clock is that of the server, in hours.
std::optional<StartRefusal> checkStart(const Player& player, const PrepareInfo& info, const Lineup& lineup,
                                       int hour);
// The player could take more heroes along.
bool lacksHeroes(const Player& player, const PrepareInfo& info, const Lineup& lineup);

struct StartMessage {
  Message message;
  std::string type;
  // The server compares what the player owns before it lets him fight.
  bool withDigest = false;
};
StartMessage startMessage(const PrepareInfo& info, const Lineup& lineup);

// The reply is the record of the mode's own part.
battle::BattleSetup battleSetup(const PrepareInfo& info, const Lineup& lineup, const Message& reply);

// Begins the battle in the place of the screen that opened the preparation, or of the preparation itself.
void enterBattle(const PrepareInfo& info, const Lineup& lineup, const Message& reply);

}  // namespace qv::ui
