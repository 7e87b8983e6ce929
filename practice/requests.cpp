#include <algorithm>
#include <map>

#include "core/datatable.h"
#include "net/gamerules.h"
#include "practice/visit.h"

namespace practice {

const RequestKind* findRequest(std::string_view type) {
  for (auto theme :
       {accountRequests, stageRequests, itemRequests, heroRequests, shopRequests, taskRequests, guildRequests,
        arenaRequests, crusadeRequests, chatRequests, activityRequests, excavationRequests}) {
    for (const RequestKind& kind : theme()) {
      if (kind.type == type) return &kind;
    }
  }
  return nullptr;
}

void Visit::payMoney(std::int64_t amount) {
  need(player.money() >= amount, "not_enough_money");
  player.addMoney(-amount);
}

void Visit::payDiamonds(std::int64_t amount) {
  need(player.rmb() >= amount, "not_enough_diamonds");
  player.subrmb(amount);
}

void Visit::pay(std::string_view currency, std::int64_t amount) {
  if (currency == "gold") return payMoney(amount);
  if (currency == "diamond") return payDiamonds(amount);
  need(player.getPoint(currency) >= amount);
  player.addPoint(currency, -amount);
}

void Visit::payItem(int id, int amount) {
  need(amount > 0 && player.consumeEquip(id, amount));
}

qv::Hero& Visit::hero(std::int64_t tid) {
  qv::HeroPtr hero = player.getHero(static_cast<int>(tid));
  need(hero != nullptr, "hero_not_found");
  return *hero;
}

void writeState(const Message& carried, Message dyna) {
  for (const char* field : {"_hp_perc", "_mp_perc", "_custom_data"}) dyna[field] = carried[field].integer();
}

void carryStates(Field carried, const Field& ends) {
  std::map<std::int64_t, Message> states;
  for (const Message& known : carried.records()) states.emplace(known["_tid"].integer(), known.copy());
  for (const Message& end : ends.records()) {
    Message state("practice", "carried");
    state["_tid"] = end["_heroid"].integer();
    writeState(end, state);
    states.insert_or_assign(end["_heroid"].integer(), state);
  }
  carried = qv::Value();
  for (const auto& [tid, state] : states) carried.add(state);
}

int powerOf(const qv::Hero& hero) {
  double power = 5 + (hero.level() - 1) * (6 + 2 * hero.stars()) + (hero.rank() - 1) * 20;
  for (std::int64_t level : hero.skillLevels())
    power += 4 * static_cast<double>(std::max<std::int64_t>(level - 1, 0));
  for (int slot = 1; slot <= 6; ++slot) {
    int item = hero.getEquipid(slot);
    if (item == 0) continue;
    power +=
        qv::lookupDataTable("equip", "GS", item).number() +
        qv::lookupDataTable("equip", "+GS", item).number() * qv::equipLvFromExp(item, hero.getEquipExp(slot));
  }
  return static_cast<int>(power);
}

}  // namespace practice
