/*
 * Members of a guild worship each other here and lend each other heroes, with the made-up members
 * playing the other side. Gifts from worship and the stationed heroes gather in the record that
 * guildOf returns, while the lenders already used today are remembered in the account's stored
 * message. Handlers test their conditions with visit.need and write their answers under
 * _guild_reply. callOnPlayer adds gifts and hiring fees to the guild record, and claimWorship,
 * recall and sendMercenariesHome pay them out.
 */
#include <algorithm>
#include <optional>

#include "core/message.h"
#include "player/account.h"
#include "player/camp.h"
#include "player/herostates.h"
#include "player/worship.h"
#include "practice/guilds.h"
#include "practice/letters.h"

// What members of a guild do for each other: worship, and heroes for hire.
namespace practice {

namespace {

using qv::guilds::WorshipKind;

void worship(Visit& visit, const Request& request) {
  const std::int64_t uid = request.id("_uid");
  const auto kind = static_cast<WorshipKind>(request.number("_id", 1, 3));
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  visit.need(uid != visit.account.userId(), "can_not_req_self_worship");
  const std::vector<Robot> members = membersOf(visit);
  const auto member =
      std::find_if(members.begin(), members.end(), [uid](const Robot& one) { return one.uid == uid; });
  // The code relies on need not returning when its condition is false, since member is
  // dereferenced on the next line.
  visit.need(member != members.end(), "guild_member_not_found");
  // The one who bows comes first in looksUpTo: here the player, in beWorshipped the member.
  visit.need(qv::guilds::looksUpTo(visit.player.getLevel(), member->level));
  visit.useToday("worship", qv::guilds::worshipsADay(visit.player), 1, "worship_times_reach_limit");
  // Two counters work side by side: the one above covers the whole day's worship, this one has the
  // uid in its key and allows one bow to each member a day.
  visit.useToday("worship " + std::to_string(uid), 1, 1, "can_only_worship_one_user_one_time");
  const auto offer = qv::guilds::worshipOffer(kind);
  // A kind that is neither gold nor diamonds takes no payment, yet still brings the vitality of
  // its offer.
  if (kind == WorshipKind::gold) visit.payMoney(offer.price);
  if (kind == WorshipKind::diamonds) {
    visit.needPrivilege("Diamond Worship");
    visit.payDiamonds(offer.price);
  }
  visit.player.addVitality(offer.vitality);
  visit.reply["_guild_reply"]["_worship_req"]["_result"] = "success";
}

void claimWorship(Visit& visit, const Request&) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Message guild = guildOf(visit);
  // The reward list is read from the same two fields that are cleared below, so it has to be
  // written first. With nothing gathered the list stays empty and the sums paid are 0.
  describeWorship(visit, visit.reply["_guild_reply"]["_worship_withdraw"].makeRecord()["_rewards"]);
  visit.player.addMoney(guild["_worship_gold"].integer());
  visit.player.addrmb(guild["_worship_diamonds"].integer());
  guild.clear("_worship_gold");
  guild.clear("_worship_diamonds");
}

// A weaker member bows to the player, each of them once a day at most.
void beWorshipped(Visit& visit) {
  // The two gift shares are bands of one throw from 1 to 100: 1 to 5 gives diamonds, 6 to 30 the
  // larger gold, 31 to 100 the smaller gold.
  constexpr int percentOfTurns = 40, percentWithGold = 25, percentWithDiamonds = 5;
  constexpr int forNothing = 3000, forGold = 12000, forDiamonds = 5;
  const std::vector<Robot> members = membersOf(visit);
  const auto weaker = std::count_if(members.begin(), members.end(), [&](const Robot& one) {
    return qv::guilds::looksUpTo(one.level, visit.player.getLevel());
  });
  // Bows are counted, not who made them: with 3 weaker members the fourth one of the day is
  // refused here. With no weaker member 0 >= 0 already ends it.
  if (visit.usedToday("worshipped") >= weaker || !visit.chance(percentOfTurns)) return;
  visit.useToday("worshipped");
  Message guild = guildOf(visit);
  const int dice = visit.roll(1, 100);
  if (dice <= percentWithDiamonds) {
    // Gifts add up until the player claims them, so a second bow of 5 diamonds makes 10.
    guild["_worship_diamonds"] = guild["_worship_diamonds"].integer() + forDiamonds;
  } else {
    const int gold = dice <= percentWithDiamonds + percentWithGold ? forGold : forNothing;
    guild["_worship_gold"] = guild["_worship_gold"].integer() + gold;
  }
}

// The mercenary camp

int priceOf(const Message& hero) {
  // A hero with a power of 1000 costs 200 + 3000 = 3200.
  return 200 + 3 * powerOf(qv::Hero(hero));
}
int wageOf(Visit& visit, const Message& stationed) {
  // Whole minutes count, and the level is the one the player has when the wage is worked out, not
  // when the hero was stationed. After 7259 seconds at level 25 that is 120 * 25 / 2 = 1500.
  return static_cast<int>((visit.now() - stationed["_since"].integer()) / 60) * visit.player.getLevel() / 2;
}
// What a hero brings home: his wage, and what was paid for him.
std::int64_t earnedBy(Visit& visit, const Message& stationed) {
  return wageOf(visit, stationed) + stationed["_fees"].integer();
}

// Somebody takes one of the player's heroes along. The camp keeps a part of what he pays.
void beHired(Visit& visit) {
  constexpr int percentOfTurns = 30, percentForThePlayer = 70;
  const std::vector<Message> camp = guildOf(visit)["_camp"].records();
  if (camp.empty() || membersOf(visit).empty() || !visit.chance(percentOfTurns)) return;
  // The throw runs from 1 to the size of the camp, hence the minus one. An empty camp has been
  // turned away above, so the range is never empty.
  Message stationed = camp[static_cast<size_t>(visit.roll(1, static_cast<int>(camp.size()))) - 1];
  const int price = priceOf(visit.hero(stationed["_tid"].integer()).data);
  // Of a price of 3200 the player gets 2240. The hero stays in the camp and can be taken again, so
  // fees add up beside his wage.
  stationed["_fees"] = stationed["_fees"].integer() + price * percentForThePlayer / 100;
}

// Who has lent a hero today.
std::vector<std::int64_t> lent(const Visit& visit) {
  const Message& stored = visit.account.stored;
  // The stored list counts for the day of _hired_time alone. It is not cleared when the day turns;
  // hire starts from the empty list returned here and overwrites the old one.
  return visit.player.dayTurned(stored["_hired_time"].integer()) ? std::vector<std::int64_t>()
                                                                 : stored["_hired"].integers();
}

// Members whose heroes are for hire. They keep pace with the player.
std::vector<Robot> lenders(Visit& visit) {
  std::vector<Robot> all;
  for (Robot& robot : membersOf(visit)) {
    // Members without heroes are left out, so callers may use heroes.front() of a lender without
    // asking. That first hero is the one for hire.
    if (robot.heroes.empty()) continue;
    Message& hero = robot.heroes.front();
    // A member of level 60 lends a hero of level 45 to a player of level 45. The level is set
    // before the power is worked out, because the power and the price must fit the lowered hero.
    hero["_level"] = std::min(robot.level, visit.player.getLevel());
    hero["_gs"] = powerOf(qv::Hero(hero));
    all.push_back(std::move(robot));
  }
  return all;
}

void heroesForHire(Visit& visit, const Request& request) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Message reply = visit.reply["_guild_reply"]["_query_hires"].makeRecord();
  reply["_from"] = request.text("_from");
  reply["_hire_uids"] = lent(visit);
  // The player's own camp comes first in the list of users. His heroes carry what they have earned
  // so far, those of the other members do not.
  Message own = reply["_users"].add();
  own["_uid"] = visit.account.userId();
  own["_name"] = qv::getName(visit.player);
  own["_level"] = visit.player.getLevel();
  own["_avatar"] = qv::getAvatar(visit.player);
  for (const Message& stationed : guildOf(visit)["_camp"].records()) {
    Message hero = own["_heroes"].add();
    hero["_hero"] = visit.hero(stationed["_tid"].integer()).data;
    hero["_hire_ts"] = stationed["_since"].integer();
    hero["_income"] = earnedBy(visit, stationed);
    hero["_cost"] = priceOf(hero["_hero"].record());
  }
  for (const Robot& robot : lenders(visit)) {
    Message user = reply["_users"].add();
    user["_uid"] = robot.uid;
    user["_name"] = robot.name;
    user["_level"] = robot.level;
    user["_avatar"] = robot.avatar;
    Message hero = user["_heroes"].add();
    hero["_hero"] = robot.heroes.front();
    // Heroes of the other members get a time two hours before now instead of a stored one.
    hero["_hire_ts"] = visit.now() - 7200;
    hero["_cost"] = priceOf(robot.heroes.front());
  }
}

void hire(Visit& visit, const Request& request) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  std::vector<Robot> all = lenders(visit);
  auto lender = std::find_if(all.begin(), all.end(), [&](const Robot& one) {
    // Both the owner and the hero must match, so a request for a hero who is no longer the
    // lender's first one finds nobody.
    return one.uid == request.id("_uid") && one.heroes.front()["_tid"].integer() == request.id("_heroid");
  });
  visit.need(lender != all.end(), "hire_hero_not_found");
  std::vector<std::int64_t> owners = lent(visit);
  // A lender serves once a day, whichever use the hero was hired for.
  visit.need(std::find(owners.begin(), owners.end(), lender->uid) == owners.end(), "hero_has_be_hired");
  visit.payMoney(priceOf(lender->heroes.front()));
  owners.push_back(lender->uid);
  // The list and its time belong together, since lent judges the list by the time. A new time
  // beside an old list would make yesterday's lenders count again.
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
  // The hired hero starts with full health, whatever the use.
  hired["_hero"]["_dyna"]["_hp_perc"] = qv::battle::wholeShare;
  Message& stored = visit.account.stored;
  const std::string use = request.text("_from");
  // The hero is stored as packed text, which describeChain in the crusade unpacks again as a
  // hired_hero message.
  if (use == "stage") stored["_lent"] = hired.serialize();
  // A hero hired for the crusade or for a treasure stays to its end.
  if (use == "tbc") stored["_crusade"]["_hired"] = hired.serialize();
  if (use == "excav") stored["_excavation"]["_hired"] = hired.serialize();
}

void stationHero(Visit& visit, const Request& request) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  qv::Hero& hero = visit.hero(request.id("_heroid"));
  Message guild = guildOf(visit);
  // A stationed hero is in the state "hire", so this also keeps him from being stationed twice.
  visit.need(hero.state() == "idle", "hero_state_not_meet");
  visit.need(static_cast<int>(guild["_camp"].size()) < qv::guilds::campPlaces(visit.player),
             "hire_hero_reach_max");
  hero.setState("hire");
  // A new entry has no fees yet; its wage runs from _since, which is also what recall measures its
  // waiting time by.
  Message stationed = guild["_camp"].add();
  stationed["_tid"] = hero.tid();
  stationed["_since"] = visit.now();
  visit.record.refreshCommonRecord("sendMercenary");
  visit.reply["_guild_reply"]["_add_hire"]["_result"] = "success";
  visit.reply["_guild_reply"]["_add_hire"]["_income"] = 0;
}

void recall(Visit& visit, const Request& request) {
  const std::int64_t tid = request.id("_heroid");
  Message guild = guildOf(visit);
  const auto isHe = [tid](const Message& stationed) { return stationed["_tid"].integer() == tid; };
  const std::vector<Message> camp = guild["_camp"].records();
  const auto recalled = std::ranges::find_if(camp, isHe);
  visit.need(recalled != camp.end(), "no_such_hired_hero");
  // untilRecall gives what is left of the waiting time, and zero or less lets the hero go.
  visit.need(qv::guilds::untilRecall((*recalled)["_since"].integer(), visit.now()) <= 0,
             "recall_hero_in_time_limit");
  // The search and the removal share isHe, so the entry that is paid for below is the one that
  // leaves the camp.
  guild["_camp"].removeIf(isHe);
  qv::cancelMercenary(visit.player, static_cast<int>(tid));
  // Fees and wage are paid as one sum but told apart in the reply: 2240 and 1500 are paid as 3740.
  const std::int64_t fees = (*recalled)["_fees"].integer(), wage = wageOf(visit, *recalled);
  visit.player.addMoney(fees + wage);
  Message reply = visit.reply["_guild_reply"]["_del_hire"].makeRecord();
  reply["_result"] = "success";
  reply["_heroid"] = tid;
  reply["_hire_reward"] = fees;
  reply["_stay_reward"] = wage;
}

void lookAtHero(Visit& visit, const Request& request) {
  const std::int64_t uid = request.id("_uid"), tid = request.id("_heroid");
  // This is a place in the reply, not a copy: assigning to it below writes the hero into the
  // answer, and its staying absent is how the end of the method knows that neither search found
  // him.
  Field shown = visit.reply["_guild_reply"]["_query_hh_detail"]["_hero"];
  for (const Message& stationed : guildOf(visit)["_camp"].records()) {
    if (uid == visit.account.userId() && stationed["_tid"].integer() == tid) shown = visit.hero(tid).data;
  }
  for (const Robot& robot : lenders(visit)) {
    if (robot.uid == uid && robot.heroes.front()["_tid"].integer() == tid) shown = robot.heroes.front();
  }
  visit.need(shown.present(), "hire_hero_not_found");
}

}  // namespace

// Writes what worship has gathered without taking it, so it can be shown repeatedly until
// claimWorship clears it. An amount of zero gets no entry.
void describeWorship(Visit& visit, Field rewards) {
  const Message guild = guildOf(visit);
  const auto add = [&](const char* type, std::int64_t amount) {
    if (amount == 0) return;
    Message reward = rewards.add();
    reward["_type"] = type;
    reward["_param1"] = amount;
  };
  add("gold", guild["_worship_gold"].integer());
  add("diamond", guild["_worship_diamonds"].integer());
}

// Ends the stay of the whole camp at once, without the waiting time that recall asks for. Pay goes
// out in one letter for each hero who earned something; one who came less than a minute ago and
// was not hired gets none. The entries are cleared after the loop, since the pay is worked out
// from them.
void sendMercenariesHome(Visit& visit) {
  for (const Message& stationed : guildOf(visit)["_camp"].records()) {
    const std::int64_t tid = stationed["_tid"].integer(), pay = earnedBy(visit, stationed);
    if (pay > 0) sendLetter(visit, Letter::mercenaryBack, {heroIcon(tid), number(pay)}, {{"_money", pay}});
  }
  guildOf(visit).clear("_camp");
  qv::cancelAllMercenary(visit.player);
}

// The two events are independent: either, both or neither may happen in one call.
void callOnPlayer(Visit& visit) {
  beWorshipped(visit);
  beHired(visit);
}

std::span<const RequestKind> campRequests() {
  // The table is static because the returned span points into it.
  static constexpr RequestKind requests[] = {
      {"guild._worship_req", worship, everywhere},
      {"guild._worship_withdraw", claimWorship, everywhere},
      {"guild._query_hires", heroesForHire, everywhere},
      {"guild._hire_hero", hire, everywhere},
      {"guild._add_hire", stationHero, everywhere},
      {"guild._del_hire", recall, everywhere},
      {"guild._query_hh_detail", lookAtHero, everywhere},
  };
  return requests;
}

}  // namespace practice
