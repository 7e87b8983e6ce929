/*
 * Edits the states and carried wounds of heroes, and the counters of the excavation history,
 * straight on a Player. Hero changes go by kind through getHero or over the whole heroes map, and
 * announce nothing here. Changes of the history end in one shared event, fired after the data is
 * stored so that listeners read the new state.
 */
#include "player/herostates.h"

namespace qv {

namespace {

void setStates(Player& player, const std::vector<int>& tids, std::string_view state) {
  for (int tid : tids) {
    // The former state is overwritten whatever it was, so releaseHeroes also turns a "hire" into
    // "idle".
    if (HeroPtr hero = player.getHero(tid)) hero->setState(state);
  }
}

void tellOfHistory(const Player& player) {
  if (player.announce) player.announce("excavateBeAttacked", {});
}

}  // namespace

void setHeroCrusadeData(Player& player, const Message& data) {
  HeroPtr hero = player.getHero(data["_tid"].int32());
  if (hero) hero->crusadeData = carriedState(data["_dyna"].record());
}

void setHeroExcavateData(Player& player, const Message& data) {
  HeroPtr hero = player.getHero(data["_hero_id"].int32());
  if (hero) hero->excavateData = carriedState(data["_dyna"].record());
}

void clearAllCrusadeData(Player& player) {
  for (auto& [tid, hero] : player.heroes) hero->crusadeData.reset();
}
void initAllExcavateData(Player& player) {
  for (auto& [tid, hero] : player.heroes) hero->initExcavate();
}
void clearAllExcavateData(Player& player) {
  for (auto& [tid, hero] : player.heroes) hero->excavateData.reset();
}

bool isMercenaryHero(const Player& player, int tid) {
  HeroPtr hero = player.getHero(tid);
  return hero && hero->state() == "hire";
}

void cancelMercenary(Player& player, int tid) {
  // Acts only on the state "hire"; a hero that is mining stays so, which lets cancelAllMercenary
  // run over everybody.
  if (isMercenaryHero(player, tid)) player.getHero(tid)->setState("idle");
}

void cancelAllMercenary(Player& player) {
  for (auto& [tid, hero] : player.heroes) cancelMercenary(player, tid);
}

void sendHeroesMining(Player& player, const std::vector<int>& tids) {
  setStates(player, tids, "mining");
}
void releaseHeroes(Player& player, const std::vector<int>& tids) {
  setStates(player, tids, "idle");
}

void setExcavateHistoryAmount(Player& player, int count) {
  player.excavateHistoryAmount = count;
  tellOfHistory(player);
}

// Resets the count alone. Reward tags stay, so checkUnreadExcavateHistory can still be true
// afterwards.
void readExcavateHistory(Player& player) {
  setExcavateHistoryAmount(player, 0);
}

void setExcavateHistoryRewardTag(Player& player, const std::string& key) {
  // An empty key in the set would count as a reward and keep the history unread.
  if (key.empty()) return;
  player.excavateHistoryTag.insert(key);
  tellOfHistory(player);
}

void removeExcavateHistoryRewardTag(Player& player, const std::string& key) {
  if (key.empty()) return;
  player.excavateHistoryTag.erase(key);
  tellOfHistory(player);
}

bool checkUnreadExcavateHistory(const Player& player) {
  return player.excavateHistoryAmount > 0 || !player.excavateHistoryTag.empty();
}

}  // namespace qv
