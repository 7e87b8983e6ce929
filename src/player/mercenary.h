#pragma once

#include <optional>
#include <vector>

#include "core/message.h"
#include "player/player.h"

// The heroes that guild members lend, and those that the player has hired for the crusade and for excavation.
// Fires "MercenaryAlready" when a list of offers has come, "HireMercenarySuccess" after a hire, and
// "HireMercenaryFailed" with the text key of the reason after a refusal.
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
