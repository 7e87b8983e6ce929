/*
 * Keeps three events in the player's stored `_activities` record: the points of a package, savings
 * of which a part comes back, and seven days of purchase rewards. A purchase enters through
 * countRecharge, which serves the last two and then the offers. No timer ends anything: rebateOf
 * and weekOf compare the clock at each call and start anew once the old period is over, so their
 * callers work on a current record. The package is settled likewise, when payPackagePrize meets a
 * new round.
 */
#include "practice/activities.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "player/eventround.h"
#include "practice/letters.h"
#include "practice/offers.h"
#include "tables/parameter.h"

namespace practice {

namespace {

// Nobody else plays for the ranks: points alone lead from the last one up, by way of the 20th.
constexpr int lastRank = 60, pointsPerRank = 4;

// 50 points give 60 - 12 = 48; from 236 points on the rank stays 1.
int packageRank(int score) {
  return std::max(lastRank - score / pointsPerRank, 1);
}

int goodRank() {
  return qv::getDataTable("activity/ActivityConfig")->row("ChristmasActivity", 1)->integer("big_reward_rank");
}

bool savedEnough(const Message& rebate) {
  return rebate["_saved"].integer() >= rebateRules().integer("min_values");
}

void payForToday(Visit& visit, double price) {
  Message state = weekOf(visit);
  const int today = dayOfWeek(visit, state);
  const auto table = qv::getDataTable("activity/ContinueChargeConfig");
  const qv::DataRow* rules = table->row(today + 1);
  // The price of this purchase alone must reach that of the day, as smaller ones are not added up.
  // A day pays once.
  if (!rules || isPaid(state, today) || price < std::atof(rules->text("price").c_str())) return;
  state["_paid_days"].add(today);
  for (int number = 1; number <= rules->integer("rewardcount"); ++number) {
    const std::string place = std::to_string(number);
    const std::string& type = rules->text("type" + place);
    const int amount = rules->integer("count" + place);
    if (type == "Gold") visit.player.addMoney(amount);
    if (type == "Diamond") visit.player.addrmb(amount);
    if (type == "Item") visit.player.addEquip(rules->integer("id" + place), amount);
  }
  // Nothing else tells the client of them.
  visit.reply["_reset"]["_user"] = visit.player.record();
}

}  // namespace

Message activitiesOf(Visit& visit) {
  return visit.account.stored["_activities"].makeRecord();
}

void describePackage(const Message& state, Message reply) {
  const int score = state["_score"].int32();
  const int rank = packageRank(score);
  // With a goodRank() of 20, 100 points are rank 35 and lack (60 - 20) * 4 - 100 = 60. At 160
  // points that rank is reached, and the goal becomes rank 1, 76 points away.
  const int target = rank > goodRank() ? goodRank() : 1;
  reply["_people_count"] = score;
  reply["_current_ranking"] = rank;
  reply["_distance_score_20"] = std::max((lastRank - target) * pointsPerRank - score, 0);
}

const qv::DataRow& rebateRules() {
  return *qv::getDataTable("activity/ActivityConfig")->row("OpenServerActivity", 1);
}

std::int64_t rebateEnd(const Message& rebate) {
  return rebate["_saving_end"].integer() +
         (savedEnough(rebate) ? rebateRules().integer("return_days") * qv::oneDay : 0);
}

Message rebateOf(Visit& visit) {
  Message rebate = activitiesOf(visit)["_rebate"].makeRecord();
  // The seven days include today: the rest of it and six more.
  if (visit.now() >= rebateEnd(rebate)) {
    rebate.clear({"_saved", "_days", "_claimed"});
    // The days on which it pays are those of the game.
    rebate["_saving_end"] = visit.now() + qv::getSecondsUntil({}, visit.now()) + week - qv::oneDay;
  }
  return rebate;
}

int rebateOn(const Message& rebate, int number) {
  const std::int64_t days = rebateRules().integer("return_days");
  const std::int64_t sum =
      std::min<std::int64_t>(rebate["_saved"].integer(), rebateRules().integer("max_values"));
  // Differences of rounded sums lose nothing: 100 diamonds over 3 days bring 33, 33 and 34.
  return static_cast<int>(sum * (number + 1) / days - sum * number / days);
}

Message weekOf(Visit& visit) {
  Message state = activitiesOf(visit);
  if (visit.now() >= state["_week_start"].integer() + week) {
    // Starts with the current day, not seven days after the last start: whoever was away begins at
    // day 0 again.
    state["_week_start"] = visit.now() + qv::getSecondsUntil({}, visit.now()) - qv::oneDay;
    state.clear("_paid_days");
  }
  return state;
}

int dayOfWeek(Visit& visit, const Message& state) {
  return static_cast<int>((visit.now() - state["_week_start"].integer()) / qv::oneDay);
}

bool isPaid(const Message& state, int number) {
  const std::vector<std::int64_t> paid = state["_paid_days"].integers();
  return std::find(paid.begin(), paid.end(), number) != paid.end();
}

void countRecharge(Visit& visit, int diamonds, double price) {
  Message rebate = rebateOf(visit);
  // Purchases on the days that pay back are not saved. rebateOf must come first, as it may just
  // have begun the week that counts this one.
  if (visit.now() < rebate["_saving_end"].integer()) rebate["_saved"] = rebate["_saved"].integer() + diamonds;
  payForToday(visit, price);
  countForOffers(visit, "rmb_recharge", static_cast<int>(std::lround(price)));
}

void payPackagePrize(Visit& visit) {
  Message state = activitiesOf(visit);
  const int round = qv::eventRound("ChristmasActivity", 1, visit.now()).number;
  // Must run before points of a new round are added: whatever `_score` holds here is paid and
  // cleared as the old round's.
  if (state["_score_round"].integer() == round) return;
  const int score = state["_score"].int32();
  state.clear("_score");
  state["_score_round"] = round;
  if (score == 0) return;
  const int rank = packageRank(score);
  const int diamonds = rank == 1 ? 1000 : rank <= goodRank() ? 400 : 100;
  const int card = rank == 1 ? qv::parameter::gold_card_id : qv::parameter::silver_card_id;
  sendLetter(visit, Letter::packagePrize, {number(rank)},
             {{"_diamonds", diamonds}, {"_items", qv::Value::list({qv::packItem(card, 3)})}});
}

}  // namespace practice
