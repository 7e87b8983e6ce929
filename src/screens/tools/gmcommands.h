#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/message.h"
#include "core/value.h"

// What developers tell the server to do to their player, and the number that they type for it. The server
// answers with the whole record.
namespace qv::gm {

// The whole number in the box, or nothing.
std::optional<std::int64_t> numberIn(std::string_view text);
// The text of the box after a key of the pad: a digit, "C" for none, "M" for the most, "<-" for one digit
// less.
std::string afterKey(std::string_view text, std::string_view key);

void send(Message command);
void setMoney(std::string_view type, std::int64_t amount);
// So many of every item that there is.
void addEveryItem(Message& command, int amount = 99);
// So many of one item, by its id or by its name in the current language. The client counts them at once.
void gmAddEquip(const Value& item, int n = 1);

// Sends the heroes as the client has them: all, or the one of that id or name.
void syncHero(const Value& idOrName = {});
// These change every own hero before they send them.
void setHeroLevels(int level);
void setHeroStars(int stars);
void raiseSkills();
void resetSkills();
// New heroes of that level, and heroes that lack only the items for their next rank.
void setAllHeroLevel(int level);
void setAllHeroToAlmostRanking();

// Everything at once, in two steps: what heroes get depends on whom the first one has brought.
void grantAll();
void grantHeroes();

}  // namespace qv::gm
