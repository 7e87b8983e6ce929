#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/herostates.h"
#include "practice/guilds.h"

// What members of a guild do for each other: worship, and heroes for hire.
namespace practice {

namespace {

using qv::lookupDataTable;

void worship(Visit& visit, const Request& request) {
  constexpr int free = 1, gold = 2, diamonds = 3;
  std::int64_t uid = request.id("_uid");
  int kind = request.number("_id", free, diamonds);
  const qv::DataRow* row = qv::getDataTable("GuildWorship")->row(kind);
  visit.need(row && qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  visit.need(uid != visit.account.userId(), "can_not_req_self_worship");
  postOf(visit, uid);  // he is a member
  visit.useToday("worship", visit.vipLimit("Worship Times"), 1, "worship_times_reach_limit");
  visit.useToday("worship " + std::to_string(uid), 1, 1, "can_only_worship_one_user_one_time");
  if (kind == gold) visit.payMoney(row->integer("Price Amount"));
  if (kind == diamonds) {
    visit.needPrivilege("Diamond Worship");
    visit.payDiamonds(row->integer("Price Amount"));
  }
  visit.player.addVitality(row->integer("Get Vitality"));
  visit.reply["_guild_reply"]["_worship_req"]["_result"] = "success";
}

// Nobody worships a player here.
void worshipRewards(Visit& visit, const Request&) {
  visit.reply["_guild_reply"]["_worship_withdraw"].makeRecord();
}

// The mercenary camp

int priceOf(const qv::Player& player) {
  return 200 + 50 * player.getLevel();
}
int wageOf(Visit& visit, const Message& stationed) {
  return static_cast<int>((visit.now() - stationed["_since"].integer()) / 60) * visit.player.getLevel() / 2;
}

// Who has lent a hero today.
std::vector<std::int64_t> lent(const Visit& visit) {
  const Message& stored = visit.account.stored;
  return visit.player.dayTurned(stored["_hired_time"].integer()) ? std::vector<std::int64_t>()
                                                                 : stored["_hired"].integers();
}

// Members whose heroes are for hire. They keep pace with the player.
std::vector<Robot> lenders(Visit& visit) {
  std::vector<Robot> all;
  for (Robot& robot : membersOf(visit)) {
    if (robot.heroes.empty()) continue;
    robot.heroes.front()["_level"] = std::min(robot.level, visit.player.getLevel());
    all.push_back(std::move(robot));
  }
  return all;
}

void offers(Visit& visit, const Request& request) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Message reply = visit.reply["_guild_reply"]["_query_hires"].makeRecord();
  reply["_from"] = request.text("_from");
  reply["_hire_uids"] = lent(visit);
  Message own = reply["_users"].add();
  own["_uid"] = visit.account.userId();
  own["_name"] = qv::getName(visit.player);
  own["_level"] = visit.player.getLevel();
  own["_avatar"] = qv::getAvatar(visit.player);
  for (const Message& stationed : guildOf(visit)["_camp"].records()) {
    Message hero = own["_heroes"].add();
    hero["_hero"] = visit.hero(stationed["_tid"].integer()).data;
    hero["_hire_ts"] = stationed["_since"].integer();
    hero["_income"] = wageOf(visit, stationed);
    hero["_cost"] = priceOf(visit.player);
  }
  for (const Robot& robot : lenders(visit)) {
    Message user = reply["_users"].add();
    user["_uid"] = robot.uid;
    user["_name"] = robot.name;
    user["_level"] = robot.level;
    user["_avatar"] = robot.avatar;
    Message hero = user["_heroes"].add();
    hero["_hero"] = robot.heroes.front();
    hero["_hire_ts"] = visit.now() - 7200;
    hero["_cost"] = priceOf(visit.player);
  }
}

void hire(Visit& visit, const Request& request) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  std::vector<Robot> all = lenders(visit);
  auto lender = std::find_if(all.begin(), all.end(), [&](const Robot& one) {
    return one.uid == request.id("_uid") && one.heroes.front()["_tid"].integer() == request.id("_heroid");
  });
  visit.need(lender != all.end(), "hire_hero_not_found");
  std::vector<std::int64_t> owners = lent(visit);
  visit.need(std::find(owners.begin(), owners.end(), lender->uid) == owners.end(), "hero_has_be_hired");
  visit.payMoney(priceOf(visit.player));
  owners.push_back(lender->uid);
  visit.account.stored["_hired"] = owners;
  visit.account.stored["_hired_time"] = visit.now();
  Message reply = visit.reply["_guild_reply"]["_hire_hero"].makeRecord();
  reply["_result"] = "success";
  reply["_uid"] = lender->uid;
  reply["_hero"] = lender->heroes.front();
  reply["_from"] = request.text("_from");
  Message hired = qv::downmsg("hired_hero");
  hired["_uid"] = lender->uid;
  hired["_name"] = lender->name;
  hired["_hero"]["_base"] = lender->heroes.front();
  hired["_hero"]["_dyna"]["_hp_perc"] = 10000;
  Message& stored = visit.account.stored;
  const std::string use = request.text("_from");
  if (use == "stage") stored["_lent"] = hired.serialize();
  // A hero hired for the crusade or for a treasure stays to its end.
  if (use == "tbc") stored["_crusade"]["_hired"] = hired.serialize();
  if (use == "excav") stored["_excavation"]["_hired"] = hired.serialize();
}

void station(Visit& visit, const Request& request) {
  qv::Hero& hero = visit.hero(request.id("_heroid"));
  Message state = guildOf(visit);
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  visit.need(hero.state() == "idle", "hero_state_not_meet");
  int limit = lookupDataTable("VIP", "Guild Hero Dispatch Limit", visit.player.vipLevel()).integer();
  visit.need(static_cast<int>(state["_camp"].size()) < limit, "hire_hero_reach_max");
  hero.setState("hire");
  Message stationed = state["_camp"].add();
  stationed["_tid"] = hero.tid();
  stationed["_since"] = visit.now();
  visit.record.refreshCommonRecord("sendMercenary");
  visit.reply["_guild_reply"]["_add_hire"]["_result"] = "success";
  visit.reply["_guild_reply"]["_add_hire"]["_income"] = 0;
}

void recall(Visit& visit, const Request& request) {
  std::int64_t tid = request.id("_heroid");
  Message state = guildOf(visit);
  std::vector<Message> kept;
  int wage = -1;
  for (const Message& stationed : state["_camp"].records()) {
    if (stationed["_tid"].integer() != tid) {
      kept.push_back(stationed.copy());
      continue;
    }
    int least = lookupDataTable("GuildHirePrice", "Min Legal Recall Duration", 1).integer();
    visit.need(visit.now() - stationed["_since"].integer() >= least, "recall_hero_in_time_limit");
    wage = wageOf(visit, stationed);
  }
  visit.need(wage >= 0, "no_such_hired_hero");
  state.clear("_camp");
  for (const Message& stationed : kept) state["_camp"].add(stationed);
  qv::cancelMercenary(visit.player, static_cast<int>(tid));
  visit.player.addMoney(wage);
  Message reply = visit.reply["_guild_reply"]["_del_hire"].makeRecord();
  reply["_result"] = "success";
  reply["_heroid"] = tid;
  reply["_hire_reward"] = 0;
  reply["_stay_reward"] = wage;
}

void lookAtHero(Visit& visit, const Request& request) {
  for (const Robot& robot : lenders(visit)) {
    if (robot.uid != request.id("_uid")) continue;
    visit.reply["_guild_reply"]["_query_hh_detail"]["_hero"] = robot.heroes.front();
    return;
  }
  throw Refusal{"hire_hero_not_found"};
}

constexpr RequestKind requests[] = {
    {"guild._worship_req", worship, everywhere},
    {"guild._worship_withdraw", worshipRewards, everywhere},
    {"guild._query_hires", offers, everywhere},
    {"guild._hire_hero", hire, everywhere},
    {"guild._add_hire", station, everywhere},
    {"guild._del_hire", recall, everywhere},
    {"guild._query_hh_detail", lookAtHero, everywhere},
};

}  // namespace

std::span<const RequestKind> campRequests() {
  return requests;
}

}  // namespace practice
