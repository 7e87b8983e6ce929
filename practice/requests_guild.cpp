#include <algorithm>

#include "core/datatable.h"
#include "net/request.h"
#include "practice/robots.h"
#include "practice/visit.h"

namespace practice {

namespace {

// The neighbours whose heroes can be hired as long as nobody else plays here. Their heroes keep pace with the
// player.
std::vector<Robot> neighbours(const Visit& visit) {
  std::vector<Robot> all;
  for (std::uint64_t seed : {1, 2, 3}) all.push_back(makeRobot(seed, visit.player.getLevel(), 1));
  return all;
}

int priceOf(const qv::Player& player) {
  return 200 + 50 * player.getLevel();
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
  for (const Robot& neighbour : neighbours(visit)) {
    Message user = reply["_users"].add();
    user["_uid"] = neighbour.uid;
    user["_name"] = neighbour.name;
    user["_level"] = neighbour.level;
    user["_avatar"] = neighbour.avatar;
    Message hero = user["_heroes"].add();
    hero["_hero"] = neighbour.heroes.front();
    hero["_cost"] = priceOf(visit.player);
  }
}

void hire(Visit& visit, const Message& request) {
  const Field wanted = request["_hire_hero"];
  std::vector<Robot> all = neighbours(visit);
  auto neighbour = std::find_if(all.begin(), all.end(), [&](const Robot& one) {
    return one.uid == wanted["_uid"].integer() &&
           one.heroes.front()["_tid"].integer() == wanted["_heroid"].integer();
  });
  visit.need(neighbour != all.end(), "hire_hero_not_found");
  std::vector<std::int64_t> owners = lent(visit);
  visit.need(std::find(owners.begin(), owners.end(), neighbour->uid) == owners.end(), "hero_has_be_hired");
  visit.payMoney(priceOf(visit.player));
  owners.push_back(neighbour->uid);
  visit.account.stored["_hired"] = owners;
  visit.account.stored["_hired_time"] = visit.now();
  Message reply = visit.reply["_guild_reply"]["_hire_hero"].makeRecord();
  reply["_result"] = "success";
  reply["_uid"] = neighbour->uid;
  reply["_hero"] = neighbour->heroes.front();
  reply["_from"] = wanted["_from"].text();
  if (!(wanted["_from"] == "tbc")) return;
  // A hero hired for the crusade stays to its end.
  Message hired = qv::downmsg("hired_hero");
  hired["_uid"] = neighbour->uid;
  hired["_name"] = neighbour->name;
  hired["_hero"]["_base"] = neighbour->heroes.front();
  hired["_hero"]["_dyna"]["_hp_perc"] = 10000;
  visit.account.stored["_crusade"]["_hired"] = hired.serialize();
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
