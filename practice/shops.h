#pragma once

#include <optional>

#include "core/message.h"
#include "practice/visit.h"

// What the merchants have to sell, and when they come.
namespace practice {

// New goods for a numbered shop.
Message stockShop(Visit& visit, int shop);
// The common shop, when it is open to the player since a moment ago.
std::optional<Message> openCommonShop(Visit& visit);
// Lets a merchant, or the star trader, stay for an hour, and gives his record.
Message inviteMerchant(Visit& visit, int shop);
Message inviteStarTrader(Visit& visit);

}  // namespace practice
