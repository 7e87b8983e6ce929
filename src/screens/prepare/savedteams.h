#pragma once

#include <string>
#include <vector>

#include "screens/prepare/lineup.h"

// The teams that the player used last, one for each kind of fight. Those of ordinary fights are stored on the
// device, those of the crusade, guild raids and excavation live as long as the client.
namespace qv::ui {

// The kind under which the team of a fight is stored; "" for none.
std::string lineupKind(const PrepareInfo& info);

// Forgets stored heroes that this fight's lists do not have.
void prepareLoadTeam(const PrepareInfo& info, const std::vector<HeroPtr>& listed);
// The heroes to put back into the team, in order, without the fallen.
std::vector<HeroPtr> getLastTeam(const Player& player, const PrepareInfo& info);
// At the start of a fight.
void keepTeam(const PrepareInfo& info, const Lineup& lineup);
// The place in the crusade's team that a hired hero had; a start without a team forgets it, too.
void keepCrusadeHire(const Lineup& lineup);

}  // namespace qv::ui
