#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/message.h"
#include "screens/prepare/fight.h"

// What is known of a defence point of a treasure, and what a player may do there. Records are those of the
// treasure and of the team that holds the point.
namespace qv::ui::defencepoint {

// The stage on which a team is fought, and the vitality that a fight there costs.
int stageOf(const Message& treasure, const Message& team);
int vitalityCost(int stage);

// Whoever holds the point. What the server does not say of an own team is known here.
struct Holder {
  std::string name;
  int avatar = 1, level = 1;
  bool vip = false;
};
Holder holderOf(const Message& treasure, const Message& team);

// The wounds of each hero of the team, in its order.
std::vector<battle::CarriedState> statesOf(const Message& team);
bool isHeld(const Message& team);

// Such as "x12.5/1h", of what is dug up in a minute.
std::string speedText(double aMinute);

// Whether the player can attack now, or what keeps him from it.
enum class Answer {
  attack,
  higherVip,     // he holds as many treasures as his VIP level allows
  mostHeld,      // and no level allows more
  sameGuild,     // a member of his own guild holds it
  protectedNow,  // whoever took it has some time of peace
  tired,         // he lacks vitality
  otherAttack    // he attacks another treasure, and has to give that up first
};
struct Facts {
  bool underAttack = false;  // by the player, who takes no further treasure then
  bool holdsMost = false, vipHelps = false;
  std::string ownGuild = {}, theirGuild = {};
  bool protectedNow = false;
  int cost = 0, vitality = 0;
  bool attacksOther = false;
};
Answer answer(const Facts& facts);
Facts factsOf(const Message& treasure, const Message& team);

// The team as it goes into a battle.
Opponents opponentsOf(const Message& treasure, const Message& team);

}  // namespace qv::ui::defencepoint
