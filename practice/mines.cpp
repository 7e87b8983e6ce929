/*
 * Works out the state of the mines in a player's stored excavation record, and closes them when
 * they are empty or an attack on them ends. A Message passed by value still refers to the same
 * record, so removals reach the file. The amount dug is computed on demand from saved figures and
 * the time passed; closeEmptyMines turns it into a letter through sendHome and then drops the
 * mine.
 */
#include "practice/mines.h"

#include <algorithm>

#include "player/excavationrules.h"
#include "player/herostates.h"
#include "practice/defenders.h"

namespace practice {

Message excavationOf(Visit& visit) {
  return visit.account.stored["_excavation"].makeRecord();
}

std::shared_ptr<const qv::TreasureProfile> kindOf(const Message& mine) {
  auto kind = qv::treasureProfile(mine["_kind"].int32());
  Visit::need(kind->id != 0, "mine_not_exist");
  return kind;
}

Message findMine(const Message& excavation, std::int64_t id) {
  for (const Message& mine : excavation["_mines"].records()) {
    if (mine["_id"].integer() == id) return mine;
  }
  throw Refusal{"mine_not_found"};
}

void removeMine(Message excavation, std::int64_t id) {
  excavation["_mines"].removeIf([id](const Message& mine) { return mine["_id"].integer() == id; });
}

bool isOwn(const Message& mine) {
  return mine["_own"].flag() || mine.has("_garrison");
}

namespace {

double minedByMates(const Message& mine, std::int64_t now) {
  double amount = 0;
  if (!isOwn(mine)) return amount;
  for (const Message& mate : mine["_guards"].records()) amount += dugBy(mate, mine, now);
  return amount;
}

}  // namespace

double minedBy(const Message& mine, std::int64_t now) {
  const auto kind = kindOf(mine);
  std::int64_t since = std::max(mine["_since"].integer(), mine["_changed"].integer());
  double speed =
      kind->speed * static_cast<double>(isOwn(mine) ? mine["_garrison"].size() : rivalHeroes(mine));
  const double amount = mine["_mined"].number() + qv::excavation::producedIn(now - since, speed);
  const double all = amount + minedByMates(mine, now), storage = kind->storage;
  // No more can be dug than there is, so the storage is split in proportion to the work: with 1000
  // in store, 900 dug here and 600 by the mates, this gives 1000 * 900 / 1500 = 600.
  return all > storage ? storage * (amount / all) : amount;
}

void endAttack(Message excavation) {
  removeMine(excavation, excavation["_attacked"].integer());
  excavation.clear({"_attacked", "_team", "_heroes", "_attackers"});
}

void endAttackInTime(Visit& visit, Message excavation) {
  // No attack is on when this is 0.
  if (excavation["_attacked"].integer() == 0) return;
  if (visit.now() >= excavation["_attack_time"].integer() + attackTime) endAttack(excavation);
}

Gap nameOf(const Message& mine) {
  return textOfKey(kindOf(mine)->name);
}

void sendHome(Visit& visit, const Message& mine, int amount, Letter letter, std::vector<Gap> gaps) {
  const auto kind = kindOf(mine);
  const std::string& type = kind->yield;
  std::pair<std::string, qv::Value> mined{"_money", amount};
  if (type == "Diamond") mined = {"_diamonds", amount};
  if (type == "Item") mined = {"_items", qv::Value::list({qv::packItem(kind->item, amount)})};
  std::vector<std::int64_t> garrison = mine["_garrison"].integers();
  constexpr size_t heroes = 5;
  // The letter has five places for heroes, so missing ones become empty gaps and the history
  // button keeps its place.
  for (size_t i = 0; i < heroes; ++i) gaps.push_back(i < garrison.size() ? heroIcon(garrison[i]) : Gap{});
  gaps.push_back(historyButton());
  sendLetter(visit, letter, gaps, amount > 0 ? Attached{mined} : Attached{});
  qv::releaseHeroes(visit.player, {garrison.begin(), garrison.end()});
  for (std::int64_t tid : garrison) visit.reply["_notify_msg"]["_release_heroes"].add(tid);
}

void closeEmptyMines(Visit& visit, Message excavation) {
  for (const Message& mine : excavation["_mines"].records()) {
    const int amount = static_cast<int>(minedBy(mine, visit.now()));
    const std::int64_t id = mine["_id"].integer();
    // The mates' digging counts against the storage, too. A mine under attack stays even when it
    // is empty, since endAttack removes it and clears the fields that point to it.
    const double left = kindOf(mine)->storage - minedByMates(mine, visit.now()) - amount;
    if (left > 0 || id == excavation["_attacked"].integer()) continue;
    if (isOwn(mine)) sendHome(visit, mine, amount, Letter::minedOutAlone, {nameOf(mine)});
    removeMine(excavation, id);
  }
}

}  // namespace practice
