#include <algorithm>
#include <map>

#include "core/message.h"
#include "player/gamerules.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

const RequestKind* findRequest(std::string_view type) {
  for (auto theme :
       {accountRequests, stageRequests, itemRequests, heroRequests, shopRequests, taskRequests, guildRequests,
        raidRequests, arenaRequests, crusadeRequests, chatRequests, activityRequests, excavationRequests}) {
    for (const RequestKind& kind : theme()) {
      if (kind.type == type) return &kind;
    }
  }
  return nullptr;
}

Visit::Visit(Account& account, Accounts& accounts, std::mt19937_64& dice)
    : account(account),
      player(account.player),
      record(account.record),
      accounts(accounts),
      chat(accounts.chat),
      server(accounts),
      dice(dice),
      before{{&account, account.pack()}} {}

Account& Visit::other(std::int64_t userId) {
  Account* found = server.find(userId);
  need(found != nullptr);
  auto known = [&](const auto& one) { return one.first == found; };
  if (std::none_of(before.begin(), before.end(), known)) before.emplace_back(found, found->pack());
  return *found;
}

void Visit::takeBack() {
  for (auto& [changed, packed] : before) changed->restore(packed);
  news.clear();
}

void Visit::keep(const Account::Answer& answer) {
  std::vector<Account*> changed;
  for (auto& [one, packed] : before) {
    if (one->pack() != packed) changed.push_back(one);
  }
  // What changed nothing may happen again, so it need not reach the disk.
  Account::Answer last = std::exchange(account.answered, answer);
  if (changed.empty()) return;
  if (changed.front() != &account) changed.push_back(&account);
  try {
    server.save(changed);
  } catch (...) {
    account.answered = last;
    takeBack();
    throw;
  }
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

std::int64_t kindOfHired(const Field& hired) {
  if (!hired.present()) return 0;
  return Message::parse("down", "hired_hero", hired.text()).value()["_hero"]["_base"]["_tid"].integer();
}

void carryStates(Field carried, const Field& ends, std::optional<Field> hired) {
  std::int64_t hiredKind = hired ? kindOfHired(*hired) : 0;
  std::map<std::int64_t, Message> states;
  for (const Message& known : carried.records()) states.emplace(known["_tid"].integer(), known.copy());
  for (const Message& end : ends.records()) {
    std::int64_t tid = end["_heroid"].integer();
    if (tid == hiredKind) {
      Message lent = Message::parse("down", "hired_hero", hired->text()).value();
      writeState(end, lent["_hero"]["_dyna"].makeRecord());
      *hired = lent.serialize();
      continue;
    }
    Message state("practice", "carried");
    state["_tid"] = tid;
    writeState(end, state);
    states.insert_or_assign(tid, state);
  }
  carried = qv::Value();
  for (const auto& [tid, state] : states) carried.add(state);
}

std::vector<qv::HeroPtr> fighters(Visit& visit, const Field& tids, std::int64_t hiredKind) {
  std::vector<qv::HeroPtr> heroes;
  for (std::int64_t tid : tids.integers()) {
    qv::HeroPtr hero = tid == hiredKind ? nullptr : visit.player.getHero(static_cast<int>(tid));
    if (!hero) {
      hero = std::make_shared<qv::Hero>(qv::downmsg("hero"));
      hero->mercenaryData.emplace();
    }
    heroes.push_back(hero);
  }
  return heroes;
}

std::vector<ItemAmount> itemsWorth(int value, qv::ConsumeType type) {
  std::vector<std::pair<int, int>> worth;
  for (int id : qv::itemsOf(qv::ItemCategory::CONSUMABLES)) {
    auto item = qv::itemProfile(id);
    if (item->consumeType != type) continue;
    worth.emplace_back(type == qv::ConsumeType::EXPERIENCE_PILL ? item->exp : item->enhanceValue, id);
  }
  std::sort(worth.rbegin(), worth.rend());
  std::vector<ItemAmount> items;
  for (auto [each, id] : worth) {
    if (each <= 0 || value < each) continue;
    items.push_back({id, std::min(value / each, qv::parameter::max_item_amount)});
    value %= each;
  }
  return items;
}

void summarize(const Message& hero, Message summary) {
  for (const char* field : {"_tid", "_level", "_rank", "_stars", "_gs"})
    summary[field] = hero[field].integer();
}

int powerOf(const qv::Hero& hero) {
  double power = 5 + (hero.level() - 1) * (6 + 2 * hero.stars()) + (hero.rank() - 1) * 20;
  // A rank keeps what the items gave that were used up for it.
  for (int rank = 1; rank < hero.rank(); ++rank) {
    auto plan = qv::rankPlan(hero.tid(), rank);
    for (int slot = 0; plan && slot < 6; ++slot) {
      if (auto item = qv::itemProfile(plan->items[slot])) power += item->score;
    }
  }
  for (std::int64_t level : hero.skillLevels())
    power += 4 * static_cast<double>(std::max<std::int64_t>(level - 1, 0));
  for (int slot = 1; slot <= 6; ++slot) {
    auto item = qv::itemProfile(hero.getEquipid(slot));
    if (item) power += item->score + item->gainedScore * qv::equipLvFromExp(item->id, hero.getEquipExp(slot));
  }
  return static_cast<int>(power);
}

}  // namespace practice
