#pragma once

#include <optional>
#include <vector>

#include "core/message.h"
#include "player/player.h"

// The heroes that guild members lend, and those that the player has hired for the crusade and for excavation.
// Announces "MercenaryAlready" when a list of offers has come, "HireMercenarySuccess" after a hire, and
// "HireMercenaryFailed" with the text key of the reason after a refusal.
namespace qv::mercenary {

// The present offers.
const std::vector<HeroPtr>& offers(Player& player);
HeroPtr getMercenaryHero(Player& player, std::int64_t uid, int tid);

HeroPtr getCrusadeMercenary(Player& player);
HeroPtr getExcavateMercenary(Player& player);
// Takes the hired hero that the mode's own data names (a `hired_hero`), or with nothing forgets him.
void setCrusadeMercenary(Player& player, const std::optional<Message>& data);
void setExcavateMercenary(Player& player, const std::optional<Message>& data);
void clearExcavateMercenary(Player& player);

// What the guild's replies say of them, a `guild_reply`.
void takeReply(Player& player, const Message& reply);

}  // namespace qv::mercenary
