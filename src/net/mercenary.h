#pragma once

#include <optional>
#include <vector>

#include "core/message.h"
#include "net/player.h"

// The heroes that guild members lend, and those that the player has hired for the crusade and for excavation.
// Fires "MercenaryAlready" when a list of offers has come, and "HireMercenarySuccess" after a hire.
namespace qv::mercenary {

// The present offers.
const std::vector<HeroPtr>& offers();
HeroPtr getMercenaryHero(std::int64_t uid, int tid);

HeroPtr getCrusadeMercenary();
HeroPtr getExcavateMercenary();
// Takes the hired hero that the mode's own data names (a `hired_hero`), or with nothing forgets him.
void setCrusadeMercenary(const std::optional<Message>& data);
void setExcavateMercenary(const std::optional<Message>& data);
void clearExcavateMercenary();

// Listens to the guild's replies.
void load();

}  // namespace qv::mercenary
