#include <algorithm>

#include "core/datatable.h"
#include "core/dirtyword.h"
#include "core/message.h"
#include "player/account.h"
#include "player/herostates.h"
#include "player/playerlimit.h"
#include "practice/robots.h"
#include "practice/visit.h"

// Guilds; their raids have a file of their own. Real players are alone in theirs: the other members are made
// up.
namespace practice {

namespace {

constexpr int guildPrice = 500;
constexpr int vitalityADay = 12000;  // what the members bring together; the dearest raid takes 10000
constexpr int lowestLevel = 32;
constexpr int membersAGuild = 12;
constexpr int appliersAGuild = 3;
// Guilds that were there before the players have the ids 1 to 5; a player's own follows from his user id.
constexpr const char* guildNames[] = {"The Lantern Bearers", "Old Road Company", "Salt and Iron",
                                      "The Late Watch", "Seven Kettles"};

using qv::lookupDataTable;

std::int64_t foundedBy(const Account& account) {
  return 1000 + account.userId();
}

// The first three have a hero to lend.
Robot memberAt(const qv::Player& player, std::int64_t guild, int place) {
  int level = std::clamp(player.getLevel() + 10 - 2 * place, lowestLevel, 80);
  return makeRobot(static_cast<std::uint64_t>(guild * 100 + place), level, place <= 3 ? 1 : 0);
}

bool holds(const Field& uids, std::int64_t uid) {
  std::vector<std::int64_t> all = uids.integers();
  return std::find(all.begin(), all.end(), uid) != all.end();
}

// Whoever would like to join the player's own guild.
std::vector<Robot> appliersOf(Visit& visit) {
  std::vector<Robot> appliers;
  Message guild = guildOf(visit);
  for (int place = membersAGuild; guild["_chairman"].flag() && place < membersAGuild + appliersAGuild;
       ++place) {
    Robot robot = memberAt(visit.player, qv::getGuildId(visit.player), place);
    if (!holds(guild["_joined"], robot.uid) && !holds(guild["_gone"], robot.uid)) appliers.push_back(robot);
  }
  return appliers;
}

std::vector<Robot> membersOf(const Account& account) {
  const Message guild = account.stored["_guild"].record();
  std::vector<Robot> members;
  for (int place = 1; place < membersAGuild + appliersAGuild; ++place) {
    Robot robot = memberAt(account.player, qv::getGuildId(account.player), place);
    bool accepted = place < membersAGuild || holds(guild["_joined"], robot.uid);
    if (accepted && !holds(guild["_gone"], robot.uid)) members.push_back(std::move(robot));
  }
  return members;
}

// A guild that was there before the players, or the player's own.
Message describeGuild(const Account& account, std::int64_t id) {
  Message summary = qv::downmsg("guild_summary");
  const bool ready = id >= 1 && id <= static_cast<std::int64_t>(std::size(guildNames));
  const bool own = id == qv::getGuildId(account.player);
  const Message state = own ? account.stored["_guild"].record() : Message("practice", "guild");
  summary["_id"] = id;
  summary["_name"] = ready ? guildNames[id - 1] : qv::getGuildName(account.player);
  summary["_avatar"] = state["_avatar"].integer(id);
  summary["_slogan"] = state["_slogan"].text("Well met, traveller.");
  summary["_join_limit"] = state["_join_limit"].integer(lowestLevel);
  summary["_join_type"] = state["_join_type"].text("no_verify");
  summary["_member_cnt"] = own ? static_cast<int>(membersOf(account).size()) + 1 : membersAGuild;
  return summary;
}

std::string jobOf(Visit& visit, std::int64_t uid, int place) {
  Message guild = guildOf(visit);
  for (const Message& post : guild["_posts"].records()) {
    if (post["_uid"].integer() == uid) return post["_job"].text();
  }
  if (place == 1 && !guild["_chairman"].flag()) return "chairman";
  return place <= 3 ? "elder" : "member";
}

void describeMembers(Visit& visit, Field list) {
  auto add = [&](std::int64_t uid, const std::string& job, const Message& summary, int active) {
    Message member = list.add();
    member["_uid"] = uid;
    member["_job"] = job;
    member["_summary"] = summary;
    member["_last_login"] = visit.now() - active * 600;
    member["_active"] = active * 10;
  };
  bool chairman = guildOf(visit)["_chairman"].flag();
  add(visit.account.userId(), chairman ? "chairman" : "member", summaryOf(visit.player), 0);
  int place = 0;
  for (const Robot& robot : membersOf(visit)) {
    ++place;
    add(robot.uid, jobOf(visit, robot.uid, place), robot.summary(), place);
  }
}

void describeInfo(Visit& visit, Message info) {
  info["_summary"] = describeGuild(visit.account, qv::getGuildId(visit.player));
  describeMembers(visit, info["_members"]);
  for (const Robot& robot : appliersOf(visit)) {
    Message applier = info["_appliers"].add();
    applier["_uid"] = robot.uid;
    applier["_user_summary"] = robot.summary();
  }
  info["_vitality"] = guildVitality(visit);
  info["_self_vitality"] = 0;
  info["_left_distribute_time"] = guildOf(visit)["_chairman"].flag() ? 5 : 0;
}

void open(Visit& visit, const Request&) {
  visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "Guild"));
  if (qv::getGuildId(visit.player) == 0) {
    Message reply = visit.reply["_guild_reply"]["_list"].makeRecord();
    for (size_t id = 1; id <= std::size(guildNames); ++id) {
      reply["_guilds"].add(describeGuild(visit.account, static_cast<std::int64_t>(id)));
    }
    reply["_create_cost"] = guildPrice;
    return;
  }
  Message reply = visit.reply["_guild_reply"]["_query"].makeRecord();
  describeInfo(visit, reply["_info"].makeRecord());
  reply["_worship"]["_use_times"] = visit.usedToday("worship");
}

void create(Visit& visit, const Request& request) {
  std::string name = request.text("_name");
  visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "Guild"));
  visit.need(qv::getGuildId(visit.player) == 0, "user_in_guild");
  visit.need(!name.empty() && name.size() <= 64 && !qv::dirtyword_check(name));
  visit.need(visit.player.rmb() >= guildPrice, "create_guild_not_enough_money");
  visit.payDiamonds(guildPrice);
  qv::setGuild(visit.player, foundedBy(visit.account), name);
  guildOf(visit)["_chairman"] = true;
  guildOf(visit)["_avatar"] = request.has("_avatar") ? request.id("_avatar") : 1;
  Message reply = visit.reply["_guild_reply"]["_create"].makeRecord();
  reply["_result"] = "success";
  describeInfo(visit, reply["_guild_info"].makeRecord());
}

void search(Visit& visit, const Request& request) {
  std::int64_t id = request.id("_guild_id");
  Message reply = visit.reply["_guild_reply"]["_search"].makeRecord();
  if (id >= 1 && id <= static_cast<std::int64_t>(std::size(guildNames)))
    reply["_guilds"] = describeGuild(visit.account, id);
}

void join(Visit& visit, const Request& request) {
  std::int64_t id = request.id("_guild_id");
  visit.need(qv::getGuildId(visit.player) == 0, "user_in_guild");
  visit.need(id >= 1 && id <= static_cast<std::int64_t>(std::size(guildNames)), "no_such_guild");
  visit.need(visit.player.getLevel() >= lowestLevel, "guild_level_limit");
  qv::setGuild(visit.player, id, guildNames[id - 1]);
  Message reply = visit.reply["_guild_reply"]["_join"].makeRecord();
  reply["_result"] = "join_enter";
  describeInfo(visit, reply["_guild_info"].makeRecord());
}

void settings(Visit& visit, const Request& request) {
  Message state = guildOf(visit);
  visit.need(state["_chairman"].flag(), "user_not_chairman");
  constexpr const char* joinTypes[] = {"no_verify", "verify", "closed"};
  if (request.has("_slogan")) state["_slogan"] = request.text("_slogan").substr(0, 400);
  if (request.has("_avatar")) state["_avatar"] = request.id("_avatar");
  if (request.has("_join_limit")) state["_join_limit"] = request.id("_join_limit");
  if (request.has("_join_type")) {
    state["_join_type"] = joinTypes[std::clamp<std::int64_t>(request.id("_join_type"), 1, 3) - 1];
  }
  visit.reply["_guild_reply"]["_set"]["_result"] = "success";
}

void depart(Visit& visit, const char* part) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  qv::cancelAllMercenary(visit.player);
  qv::leaveGuild(visit.player);
  visit.account.stored.clear("_guild");
  visit.reply["_guild_reply"][part]["_result"] = "success";
}
void leave(Visit& visit, const Request&) {
  visit.need(!guildOf(visit)["_chairman"].flag(), "chairman_can_not_leave_guild");
  depart(visit, "_leave");
}
void dismiss(Visit& visit, const Request&) {
  visit.need(guildOf(visit)["_chairman"].flag(), "user_not_chairman");
  depart(visit, "_dismiss");
}

void members(Visit& visit, const Request&) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  describeMembers(visit, visit.reply["_guild_reply"]["_guild_members"].makeRecord()["_guild_member"]);
}

// The chairman decides who belongs to the guild, and as what.

void decideApplication(Visit& visit, const Request& request) {
  visit.need(guildOf(visit)["_chairman"].flag(), "user_not_chairman");
  for (const Robot& robot : appliersOf(visit)) {
    if (robot.uid != request.id("_uid")) continue;
    bool accepted = request.text("_type") == "accept";
    guildOf(visit)[accepted ? "_joined" : "_gone"].add(robot.uid);
    Message reply = visit.reply["_guild_reply"]["_join_confirm"].makeRecord();
    reply["_result"] = "success";
    if (!accepted) return;
    reply["_new_man"]["_uid"] = robot.uid;
    reply["_new_man"]["_summary"] = robot.summary();
    return;
  }
  throw Refusal{"user_has_cancel_join"};
}

void needMember(Visit& visit, std::int64_t uid) {
  visit.need(uid != visit.account.userId(), "cannot_kick_your_self");
  std::vector<Robot> members = membersOf(visit);
  visit.need(
      std::any_of(members.begin(), members.end(), [&](const Robot& robot) { return robot.uid == uid; }),
      "guild_member_not_found");
}

void kick(Visit& visit, const Request& request) {
  std::int64_t uid = request.id("_uid");
  visit.need(guildOf(visit)["_chairman"].flag(), "user_not_chairman");
  needMember(visit, uid);
  guildOf(visit)["_gone"].add(uid);
  visit.reply["_guild_reply"]["_kick"]["_result"] = "success";
}

void appoint(Visit& visit, const Request& request) {
  std::int64_t uid = request.id("_uid");
  std::string job = request.text("_job");
  visit.need(guildOf(visit)["_chairman"].flag(), "user_not_chairman");
  needMember(visit, uid);
  visit.need(job == "chairman" || job == "elder" || job == "member");
  Message guild = guildOf(visit);
  std::vector<Message> posts = guild["_posts"].records();
  auto post = std::find_if(posts.begin(), posts.end(),
                           [&](const Message& one) { return one["_uid"].integer() == uid; });
  Message appointed = post == posts.end() ? guild["_posts"].add() : *post;
  appointed["_uid"] = uid;
  appointed["_job"] = job;
  // There is one chairman: whoever makes another one steps back.
  if (job == "chairman") guild["_chairman"] = false;
  visit.reply["_guild_reply"]["_set_job"]["_result"] = "success";
}

void worship(Visit& visit, const Request& request) {
  constexpr int free = 1, gold = 2, diamonds = 3;
  std::int64_t uid = request.id("_uid");
  int kind = request.number("_id", free, diamonds);
  const qv::DataRow* row = qv::getDataTable("GuildWorship")->row(kind);
  visit.need(row && qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  visit.need(uid != visit.account.userId(), "can_not_req_self_worship");
  needMember(visit, uid);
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
    {"guild._open_pannel", open, "Guild"},
    {"guild._create", create, "Guild"},
    {"guild._search", search, "Guild"},
    {"guild._join", join, "Guild"},
    {"guild._set", settings, everywhere},
    {"guild._leave", leave, everywhere},
    {"guild._dismiss", dismiss, everywhere},
    {"guild._guild_query_member", members, everywhere},
    {"guild._join_confirm", decideApplication, everywhere},
    {"guild._kick", kick, everywhere},
    {"guild._set_job", appoint, everywhere},
    {"guild._worship_req", worship, everywhere},
    {"guild._worship_withdraw", worshipRewards, everywhere},
    {"guild._query_hires", offers, everywhere},
    {"guild._hire_hero", hire, everywhere},
    {"guild._add_hire", station, everywhere},
    {"guild._del_hire", recall, everywhere},
    {"guild._query_hh_detail", lookAtHero, everywhere},
};

}  // namespace

Message guildOf(Visit& visit) {
  return visit.account.stored["_guild"].makeRecord();
}

std::vector<Robot> membersOf(Visit& visit) {
  return membersOf(visit.account);
}

std::vector<Message> allGuilds(const Visit& visit) {
  constexpr int oldest = 2300, step = 200, newcomer = 1980;
  std::vector<Message> guilds;
  for (int id = 1; id <= static_cast<int>(std::size(guildNames)); ++id) {
    Message guild = describeGuild(visit.account, id);
    guild["_liveness"] = oldest - step * (id - 1);
    guild["_president"] = memberAt(visit.player, id, 1).summary();
    guilds.push_back(guild);
  }
  for (const Account* account : visit.accounts.all()) {
    const std::int64_t id = qv::getGuildId(account->player);
    if (id != foundedBy(*account)) continue;
    Message guild = describeGuild(*account, id);
    guild["_liveness"] = newcomer;
    const bool chairman = account->stored["_guild"]["_chairman"].flag();
    guild["_president"] = chairman ? summaryOf(account->player) : memberAt(account->player, id, 1).summary();
    guilds.push_back(guild);
  }
  return guilds;
}

int guildVitality(Visit& visit) {
  Message guild = guildOf(visit);
  if (visit.player.dayTurned(guild["_vitality_time"].integer())) {
    guild["_vitality_time"] = visit.now();
    guild["_vitality"] = vitalityADay;
  }
  return static_cast<int>(guild["_vitality"].integer());
}

std::span<const RequestKind> guildRequests() {
  return requests;
}

}  // namespace practice
