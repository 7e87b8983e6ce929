/*
 * Runs the standing offers on fixed calendars and keeps each player's progress in them.
 * countForOffers adds to the count while a period runs, listOffers shows the offers with their
 * counts and prizes, and claimActivityTier turns a job number back into an offer and a tier,
 * checks the count and pays out. All three get the record from standingOf, which starts afresh
 * when periodOf gives a new beginning, so rewards not claimed by then are lost. A hidden stone
 * sets a flag that makes the next listOffers send the whole player record.
 */
#include "practice/offers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/message.h"
#include "core/time.h"
#include "player/eventround.h"
#include "player/playerlimit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

// Day 0 of every cycle. Moving it shifts all periods, and a changed beginning makes standingOf
// drop the counts already gathered.
constexpr const char* firstDay = "20211002";

struct Prize {
  const char* type;
  int id, amount;
};
// What a threshold brings. Draws have none: every draw brings the same.
struct Tier {
  int amount;
  std::vector<Prize> prizes;
};
// It runs for `length` days and comes back `cycle` days after it began; `start` is its first day in the
// cycle. For one day more, what it owes can be claimed.
struct Offer {
  // Part of the job numbers and the key of the stored standing, so it has to be unique and stay
  // the same.
  int id;
  const char* type;
  int cycle, start, length;
  std::vector<Tier> tiers;
};

// One of the first two always runs, and the draws take turns.
const std::vector<Offer>& offers() {
  using namespace qv::parameter;
  static const std::vector<Offer> all = {
      {1,
       "rmb_recharge",
       8,
       0,
       6,
       {{1, {{"rmb", 0, 20}, {"item", experience_creams_id, 5}}},
        {10, {{"rmb", 0, 100}, {"item", sweep_coin_id, 20}, {"item", copper_card_id, 1}}},
        {50, {{"rmb", 0, 400}, {"item", starry_essence_id, 10}, {"item", silver_card_id, 1}}},
        {100, {{"rmb", 0, 1000}, {"item", primal_essence_id, 10}, {"item", gold_card_id, 1}}}}},
      {2,
       "diamond_consume",
       8,
       4,
       6,
       {{50, {{"money", 0, 10000}}},
        {300, {{"money", 0, 30000}, {"item", sweep_coin_id, 10}}},
        {1000, {{"money", 0, 100000}, {"item", starry_essence_id, 5}, {"item", copper_card_id, 1}}},
        {3000, {{"money", 0, 300000}, {"item", primal_essence_id, 5}, {"item", silver_card_id, 1}}}}},
      {3, "single_br_tavern", 10, 0, 2, {{0, {{"item", experience_potion_id, 1}, {"money", 0, 1000}}}}},
      {4, "combo_br_tavern", 10, 2, 2, {{0, {{"item", experience_creams_id, 2}, {"money", 0, 10000}}}}},
      {5,
       "single_gd_tavern",
       10,
       4,
       2,
       {{0, {{"item", sweep_coin_id, 5}, {"item", experience_creams_id, 2}}}}},
      {6,
       "combo_gd_tavern",
       10,
       6,
       2,
       {{0, {{"item", starry_essence_id, 3}, {"item", sweep_coin_id, 20}, {"item", silver_card_id, 1}}}}},
      {7, "magic_soul_tavern", 10, 8, 2, {{0, {{"rand_soul", 0, 3}, {"item", silver_card_id, 1}}}}},
  };
  return all;
}

struct Period {
  std::int64_t begin, end;
};
// The period that runs, or else the one that ended last.
Period periodOf(const Offer& offer, std::int64_t now) {
  const std::int64_t round = qv::roundSince(firstDay, offer.cycle, now).begin;
  std::int64_t begin = round + offer.start * qv::oneDay;
  // The period may have begun in the cycle before. Offer 2 starts on day 4 and lasts 6 days: on
  // day 1 that beginning lies ahead, so it goes back 8 days to day -4, and the end on day 2 is
  // still to come.
  if (begin > now) begin -= offer.cycle * qv::oneDay;
  return {begin, begin + offer.length * qv::oneDay};
}

bool ofDraws(const Offer& offer) {
  // Needs at least one tier, as front() of an empty list is undefined.
  return offer.tiers.front().amount == 0;
}

int jobOf(const Offer& offer, int tier) {
  // Offer 2, tier 3 gives 9023. An offer can have ten tiers at most, or its numbers would run into
  // those of the next one.
  return 9000 + 10 * offer.id + tier;
}

// How far the player has come in the present period.
Message standingOf(Visit& visit, const Offer& offer) {
  const std::int64_t begin = periodOf(offer, visit.now()).begin;
  Message activities = visit.account.stored["_activities"].makeRecord();
  for (Message standing : activities["_offers"].records()) {
    if (standing["_id"].integer() != offer.id) continue;
    // The one record of an offer is emptied and used again for each new period.
    if (standing["_begin"].integer() != begin) {
      standing.clear({"_count", "_rewarded", "_claimed"});
      standing["_begin"] = begin;
    }
    return standing;
  }
  Message standing = activities["_offers"].add();
  standing["_id"] = offer.id;
  standing["_begin"] = begin;
  return standing;
}

bool isClaimed(const Message& standing, int tier) {
  const std::vector<std::int64_t> claimed = standing["_claimed"].integers();
  return std::find(claimed.begin(), claimed.end(), tier) != claimed.end();
}

void describe(const Prize& prize, Message entry, int times = 1) {
  entry["_type"] = prize.type;
  entry["_id"] = prize.id;
  entry["_amount"] = prize.amount * times;
}

void givePrize(Visit& visit, const Prize& prize, int times) {
  const std::string_view type = prize.type;
  const int amount = prize.amount * times;
  if (type == "money") visit.player.addMoney(amount);
  if (type == "rmb") visit.player.addrmb(amount);
  if (type == "item") visit.player.addEquip(prize.id, amount);
  if (type != "rand_soul") return;
  const std::vector<int> stones = qv::itemsOf(qv::ItemCategory::SOUL_STONE);
  // One roll for the whole claim: two draws bring six pieces of the same stone.
  visit.player.addEquip(stones[visit.roll(0, static_cast<int>(stones.size()) - 1)], amount);
  visit.account.stored["_activities"]["_owes_record"] = true;
}

}  // namespace

void listOffers(Visit& visit, const Request&) {
  Message reply = visit.reply["_ask_activity_info_reply"].makeRecord();
  for (const Offer& offer : offers()) {
    const Period period = periodOf(offer, visit.now());
    // An ended offer stays listed for the day of claiming; periodOf still gives its old period
    // then, so the standing is kept.
    if (visit.now() > period.end + qv::oneDay) continue;
    // Nobody is sent to a box that he can't see.
    const bool wantsBox = offer.type == std::string_view("magic_soul_tavern");
    if (wantsBox && !qv::playerlimit::checkAreaUnlock(visit.player, "Magic Soul Box")) continue;
    const Message standing = standingOf(visit, offer);
    Message activity = reply["_activity_info"].add();
    activity["_id"] = offer.id;
    activity["_type"] = offer.type;
    activity["_start_time"] = period.begin;
    activity["_end_time"] = period.end;
    const std::string texts = "OFFER." + std::string(offer.type);
    activity["_title"] = texts + ".TITLE";
    activity["_desc"] = texts + ".DESCRIPTION";
    activity["_rules"] = ofDraws(offer) ? "" : texts + ".RULES";
    for (int tier = 0; tier < static_cast<int>(offer.tiers.size()); ++tier) {
      Message entry = activity["_rewards"].add();
      entry["_amount"] = offer.tiers[tier].amount;
      entry["_dailyjob"]["_id"] = jobOf(offer, tier);
      // The progress, not the goal: the threshold goes into _amount above.
      entry["_dailyjob"]["_task_target"] = standing["_count"].integer();
      // For draws, how many have been paid out already; for thresholds, 1 or 0 for claimed or not.
      entry["_dailyjob"]["_last_rewards_time"] =
          ofDraws(offer) ? standing["_rewarded"].integer() : isClaimed(standing, tier);
      for (const Prize& prize : offer.tiers[tier].prizes) describe(prize, entry["_rewards"].add());
    }
  }
  // No reply names the hidden stones, so the whole record does.
  Message activities = visit.account.stored["_activities"].makeRecord();
  if (!activities["_owes_record"].flag()) return;
  activities.clear("_owes_record");
  visit.reply["_reset"]["_user"] = visit.player.record();
}

void countForOffers(Visit& visit, std::string_view type, int amount) {
  for (const Offer& offer : offers()) {
    // Counting stops at the very second the period ends, though rewards can be claimed for a day
    // longer.
    if (type != offer.type || visit.now() >= periodOf(offer, visit.now()).end) continue;
    Message standing = standingOf(visit, offer);
    standing["_count"] = standing["_count"].integer() + amount;
  }
}

bool claimActivityTier(Visit& visit, int job) {
  for (const Offer& offer : offers()) {
    const int first = jobOf(offer, 0);
    if (job < first || job >= first + static_cast<int>(offer.tiers.size())) continue;
    const int tier = job - first;
    visit.need(visit.now() <= periodOf(offer, visit.now()).end + qv::oneDay);
    Message standing = standingOf(visit, offer);
    const std::int64_t count = standing["_count"].integer();
    int times = 1;
    if (ofDraws(offer)) {
      // All unpaid draws are paid at once: with 7 counted and 4 rewarded, this pays 3 times. The
      // count is kept and only the mark moves up.
      times = static_cast<int>(count - standing["_rewarded"].integer());
      visit.need(times > 0);
      standing["_rewarded"] = count;
    } else {
      // Thresholds use nothing up: a count of 60 in the first offer lets the tiers of 1, 10 and 50
      // be claimed, each once, but not that of 100.
      visit.need(!isClaimed(standing, tier) && count >= offer.tiers[tier].amount);
      standing["_claimed"].add(tier);
    }
    Message reply = visit.reply["_job_rewards_reply"].makeRecord();
    reply["_result"] = "success";
    for (const Prize& prize : offer.tiers[tier].prizes) {
      givePrize(visit, prize, times);
      describe(prize, reply["_activity_reward"].add(), times);
    }
    return true;
  }
  return false;
}

}  // namespace practice
