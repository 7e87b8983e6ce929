#pragma once

#include "player/player.h"

// Members of a guild bow to stronger ones. It gives them vitality, and him gold that waits to be claimed.
// Client and server share the rules.
namespace qv::guilds {

// The rows of `GuildWorship`.
enum class WorshipKind { free = 1, gold, diamonds };

struct WorshipOffer {
  int price = 0;
  int vitality = 0;
};
WorshipOffer worshipOffer(WorshipKind kind);

// Somebody of that team level looks up to one who is five levels above him, or as high as one can get.
bool looksUpTo(int level, int other);

int worshipsADay(const Player& player);

// The first VIP level that may worship with diamonds. Two levels below it the player already sees that he
// could.
int diamondWorshipLevel();
bool seesDiamondWorship(const Player& player);

}  // namespace qv::guilds
