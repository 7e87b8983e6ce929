#include <algorithm>

#include "core/datatable.h"
#include "net/request.h"
#include "practice/visit.h"

namespace practice {

namespace {

// The neighbours whose heroes can be hired as long as nobody else plays here.
struct Neighbour {
  std::int64_t uid;
  const char* name;
  int hero;
};
constexpr Neighbour neighbours[] = {{1, "Old Marten", 8}, {2, "Widow Birch", 5}, {3, "Tamsin", 20}};

int priceOf(const qv::Player& player) {
  return 200 + 50 * player.getLevel();
}

// Their heroes keep pace with the player.
Message neighbourHero(const Visit& visit, const Neighbour& neighbour) {
  Message record = qv::newHeroRecord(neighbour.hero);
  record["_level"] = visit.player.getLevel();
  record["_rank"] = std::min(1 + visit.player.getLevel() / 10, 10);
  record["_gs"] = powerOf(qv::Hero(record));
  return record;
}

// Owners who have lent a hero today.
std::vector<std::int64_t> lent(const Visit& visit) {
  const Message& stored = visit.account.stored;
  return visit.player.dayTurned(stored["_hired_time"].integer()) ? std::vector<std::int64_t>()
                                                                 : stored["_hired"].integers();
}

void offers(Visit& visit, const Message& request) {
  Message reply = visit.reply["_guild_reply"]["_query_hires"].makeRecord();
  reply["_from"] = request["_query_hires"]["_from"].text();
  reply["_hire_uids"] = lent(visit);
  for (const Neighbour& neighbour : neighbours) {
    Message user = reply["_users"].add();
    user["_uid"] = neighbour.uid;
    user["_name"] = neighbour.name;
    user["_level"] = visit.player.getLevel();
    Message hero = user["_heroes"].add();
    hero["_hero"] = neighbourHero(visit, neighbour);
    hero["_cost"] = priceOf(visit.player);
  }
}

void hire(Visit& visit, const Message& request) {
  const Field wanted = request["_hire_hero"];
  auto neighbour = std::find_if(std::begin(neighbours), std::end(neighbours), [&](const Neighbour& one) {
    return one.uid == wanted["_uid"].integer() && one.hero == wanted["_heroid"].integer();
  });
  visit.need(neighbour != std::end(neighbours), "hire_hero_not_found");
  std::vector<std::int64_t> owners = lent(visit);
  visit.need(std::find(owners.begin(), owners.end(), neighbour->uid) == owners.end(), "hero_has_be_hired");
  visit.payMoney(priceOf(visit.player));
  owners.push_back(neighbour->uid);
  visit.account.stored["_hired"] = owners;
  visit.account.stored["_hired_time"] = visit.now();
  Message reply = visit.reply["_guild_reply"]["_hire_hero"].makeRecord();
  reply["_result"] = "success";
  reply["_uid"] = neighbour->uid;
  reply["_hero"] = neighbourHero(visit, *neighbour);
  reply["_from"] = wanted["_from"].text();
}

constexpr RequestKind requests[] = {
    {"guild._query_hires", offers},
    {"guild._hire_hero", hire},
};

}  // namespace

std::span<const RequestKind> guildRequests() {
  return requests;
}

}  // namespace practice
