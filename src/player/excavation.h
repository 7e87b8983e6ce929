#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/setup.h"
#include "core/message.h"
#include "player/excavationrules.h"

// The treasures that the player of this client knows, as `excavate_record`: his own, the one found last, the
// one under attack, and those that others took from him. The server settles every amount; from one of its
// records to the next, the client estimates what is dug up meanwhile. An id of 0 is no treasure.
namespace qv::excavation {

// In the order of the map's pages.
const std::vector<Message>& getData(Player& player);
std::optional<Message> getData(Player& player, std::int64_t id);
std::optional<Message> getTeamData(Player& player, std::int64_t id, std::int64_t team);
std::vector<int> heroesOf(const Message& team);
// The row of the treasure's kind, or nullptr.
std::shared_ptr<const TreasureProfile> getKind(Player& player, std::int64_t id);

// What a treasure is to the player. One that was taken from him can be taken back.
enum class Tag { none, mine, attack, search, revenge };
Tag getTagType(Player& player, std::int64_t id);
// A found treasure waits to be won.
bool checkSearching(Player& player);
// The treasure may be attacked: no other one is under attack.
bool checkAttacking(Player& player, std::int64_t id);
// The next search gives up the treasure that is under attack.
bool checkSearchEndsAttack(Player& player);
// Places in the list, from 0, of the first treasure that is not the player's, and of the one found last; 0
// without one.
size_t getFightingID(Player& player);
size_t getSearchedID(Player& player);

// Production. The speed is that of a minute, of one team or of all.
double getProduceSpeed(Player& player, std::int64_t id, std::optional<std::int64_t> team = std::nullopt);
double getProduced(Player& player, std::int64_t id, std::optional<std::int64_t> team = std::nullopt);
// The seconds until work begins in a treasure that has just been won; 0 in all others.
std::int64_t untilProduction(Player& player, std::int64_t id);
// What is left to be dug up.
double getStorage(Player& player, std::int64_t id);

// Searches of this game day, and the gold for the next one.
int getExcavateSearchTimes(Player& player);
int getExcavateSearchCost(Player& player);
bool checkSearchTimeMax(Player& player);

// How many treasures the player holds; whether he may hold no more, and whether a higher VIP level would
// help.
int getMineExcavateAmount(Player& player);
bool checkMineExcavateMax(Player& player);
bool canMineExcavateBeMore(Player& player);

// Notices that are shown once: that a treasure was lost to somebody, that one was won, and what that brought.
bool needRevengeCheck(Player& player, std::int64_t id);
void revengeCheck(Player& player, std::int64_t id);
bool isLastOccupy(Player& player, std::int64_t id);
std::optional<Message> getBattleReward(Player& player);

// What replies change. Each takes the record that the server sent.
void initData(Player& player, const Message& reply);
void takeSearch(Player& player, const Message& reply);
void takeBattleEnd(Player& player, const Message& reply);
// Somebody else's treasure, which the player was asked to defend, takes the place of the list.
void takeInvitation(Player& player, const Message& treasure);

// An attack begins, and ends without a winner. The wounds of a fight stay until the treasure is won or the
// attack is over.
void beginAttack(Player& player, std::int64_t id);
void removeAttackData(Player& player);
// The attack on this treasure has taken too long, and failed. True once, for whoever tells the player; he
// still sees the treasure until it is removed.
bool checkTimeout(Player& player, std::int64_t id);
// The server has not told yet that it accepts the end of a fight, or has refused it. Then nobody was wounded.
bool awaitsBattleEnd(Player& player);
void keepWounds(Player& player, std::int64_t id, std::int64_t team, const battle::BattleExit& exit);

// Others dig from now on; those who did before are free.
void changeGarrison(Player& player, std::int64_t id, const std::vector<int>& heroes);
// The heroes leave their treasures.
void releaseHeroes(Player& player, const std::vector<int>& heroes);
// The treasure is gone, and whoever of the player's heroes was there is free.
void removeExcavate(Player& player, std::int64_t id);

}  // namespace qv::excavation
