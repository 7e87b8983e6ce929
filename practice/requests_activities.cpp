#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "core/datatable.h"
#include "core/message.h"
#include "core/time.h"
#include "player/eventround.h"
#include "practice/letters.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

constexpr int week = 7 * qv::oneDay;

Message activitiesOf(Visit& visit) {
  return visit.account.stored["_activities"].makeRecord();
}

// Which pages the event window shows.
void pages(Visit& visit, const Request&) {
  const std::pair<const char*, std::vector<std::int64_t>> groups[] = {
      {"NearActivity", {1}}, {"OpenServerActivity", {1, 2}}, {"ChristmasActivity", {1, 2}}};
  for (const auto& [group, ids] : groups) {
    Message page = visit.reply["_activity_info_reply"]["_last_activity_info"].add();
    page["_group_id"] = group;
    page["_activity_ids"] = ids;
  }
}

// The lotto: every draw of a week costs more than the last, and always wins something.
constexpr int lottoPrices[] = {50, 100, 200, 500, 1000, 2000};

int lottoPrice(Visit& visit) {
  Message state = activitiesOf(visit);
  if (visit.now() >= state["_lotto_end"].integer()) {
    state["_lotto_end"] = qv::eventRound("NearActivity", 1, visit.now()).end;
    state.clear("_lotto_draws");
  }
  std::int64_t draws = state["_lotto_draws"].integer();
  return draws < static_cast<std::int64_t>(std::size(lottoPrices)) ? lottoPrices[draws] : 0;
}

// Most draws bring back a little less than they cost, one in five more, and a lucky one three times as much.
int lottoPrize(Visit& visit, int price) {
  const double luck = visit.roll(0, 1000) / 1000.0;
  return static_cast<int>(std::lround(price * (0.7 + 2.3 * std::pow(luck, 8))));
}

// A price can change under the player's eyes, with the day or the round. He pays none but the one that he was
// told last.
int tellPrice(Visit& visit, FieldName what, int price) {
  activitiesOf(visit)[what] = price;
  return price;
}
bool wasTold(Visit& visit, FieldName what, int price) {
  return activitiesOf(visit)[what].integer() == price;
}

void lottoInfo(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_lotto_info_reply"].makeRecord();
  reply["_need_diamond_num"] = tellPrice(visit, "_lotto_price", lottoPrice(visit));
  reply["_remain_time"] = activitiesOf(visit)["_lotto_end"].integer() - visit.now();
  reply["_diamond_num"] = visit.player.rmb();
}

void lottoDraw(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_lotto_reward_reply"].makeRecord();
  int price = lottoPrice(visit);
  reply["_diamond_num"] = visit.player.rmb();
  if (price == 0 || visit.player.rmb() < price || !wasTold(visit, "_lotto_price", price)) {
    reply["_status"] = !wasTold(visit, "_lotto_price", price) ? 4 : price == 0 ? 3 : 0;
    return;
  }
  visit.payDiamonds(price);
  const int won = lottoPrize(visit, price);
  visit.player.addrmb(won);
  Field draws = activitiesOf(visit)["_lotto_draws"];
  draws = draws.integer() + 1;
  reply["_status"] = 1;
  reply["_reward_diamon_num"] = won;
  reply["_have_next_round"] = lottoPrice(visit) > 0;
  reply["_need_diamond_num"] = tellPrice(visit, "_lotto_price", lottoPrice(visit));
}

// Gives an item or gold and notes it in the reply.
void reward(Visit& visit, Message entry, const char* type, int id, int amount) {
  entry["_type"] = type;
  entry["_id"] = id;
  entry["_amount"] = amount;
  visit.player.addRewards({entry});
}

// The big package: three boxes a day, and three times three more for diamonds.
constexpr int resetPrices[] = {100, 200, 400};

int resetPrice(Visit& visit) {
  const int resets = visit.usedToday("package_reset");
  return resets < static_cast<int>(std::size(resetPrices)) ? resetPrices[resets] : 0;
}

Message packageOf(Visit& visit) {
  Message state = activitiesOf(visit);
  if (visit.player.dayTurned(state["_boxes_day"].integer())) {
    state.clear("_boxes");
    state["_boxes_day"] = visit.now();
  }
  payPackagePrize(visit);
  return state;
}

// Nobody else plays for the ranks: points alone lead from the last one up, by way of the 20th.
constexpr int lastRank = 60, pointsPerRank = 4;

int packageRank(int score) {
  return std::max(lastRank - score / pointsPerRank, 1);
}

int goodRank() {
  return qv::getDataTable("activity/ActivityConfig")->row("ChristmasActivity", 1)->integer("big_reward_rank");
}

void describePackage(const Message& state, Message reply) {
  const int score = state["_score"].int32();
  const int rank = packageRank(score);
  const int target = rank > goodRank() ? goodRank() : 1;
  reply["_people_count"] = score;
  reply["_current_ranking"] = rank;
  reply["_distance_score_20"] = std::max((lastRank - target) * pointsPerRank - score, 0);
}

void packageInfo(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_bigpackage_info_reply"].makeRecord();
  const Message state = packageOf(visit);
  describePackage(state, reply);
  reply["_next_reset_price"] = tellPrice(visit, "_reset_price", resetPrice(visit));
  std::vector<std::int64_t> boxes = state["_boxes"].integers();
  boxes.resize(3);
  reply["_get_box_ids"] = boxes;
}

void packageBox(Visit& visit, const Request& request) {
  using namespace qv::parameter;
  int box = request.number("_box_id", 1, 3);
  Message state = packageOf(visit);
  std::vector<std::int64_t> opened = state["_boxes"].integers();
  visit.need(std::find(opened.begin(), opened.end(), box) == opened.end());
  state["_boxes"].add(box);
  state["_score"] = state["_score"].integer() + visit.roll(5, 15);
  Message reply = visit.reply["_activity_bigpackage_reward_reply"].makeRecord();
  reply["_status"] = 1;
  describePackage(state, reply);
  const int card = visit.chance(70) ? copper_card_id : silver_card_id;
  reply["_item_ids"] = std::vector<std::int64_t>{experience_creams_id, sweep_coin_id, card};
  reward(visit, reply["_rewards"].add(), "item", experience_creams_id, visit.roll(1, 3));
  reward(visit, reply["_rewards"].add(), "item", sweep_coin_id, visit.roll(2, 5));
  reward(visit, reply["_rewards"].add(), "item", card, 1);
}

void packageReset(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_bigpackage_reset_reply"].makeRecord();
  int price = resetPrice(visit);
  Message state = packageOf(visit);
  if (price == 0 || state["_boxes"].integers().empty() || !wasTold(visit, "_reset_price", price)) {
    reply["_status"] = price == 0 ? 2 : 3;
    return;
  }
  visit.payDiamonds(price);
  visit.useToday("package_reset");
  state.clear("_boxes");
  reply["_status"] = 1;
  reply["_next_reset_price"] = tellPrice(visit, "_reset_price", resetPrice(visit));
}

// Cards that turn into one of the rewards of their kind: 1 gold, 2 silver, 3 copper.
constexpr int cardIds[] = {qv::parameter::gold_card_id, qv::parameter::silver_card_id,
                           qv::parameter::copper_card_id};

void drawPrize(Visit& visit, int kind, Message entry) {
  const auto table = qv::getDataTable("activity/EveryDayHappyConfig");
  std::vector<const qv::DataRow*> prizes;
  for (const qv::DataRow* row : table->rows()) {
    if (row->integer("card") == kind) prizes.push_back(row);
  }
  const qv::DataRow& prize = *prizes[visit.roll(0, static_cast<int>(prizes.size()) - 1)];
  const std::string& type = prize.text("type");
  reward(visit, entry,
         type == "Gold"      ? "money"
         : type == "Diamond" ? "rmb"
                             : "item",
         prize.integer("id"), prize.integer("count"));
}

void cards(Visit& visit, const Request& request) {
  const int kind = request.number("_every_day_happy", 1, 4) - 1;  // 0 looks only
  Message reply = visit.reply["_every_day_happy_reply"].makeRecord();
  reply["_status"] = 1;
  if (kind > 0) {
    visit.payItem(cardIds[kind - 1]);
    reply["_status"] = 2;
    drawPrize(visit, kind, reply["_rewards"].add());
  }
  reply["_goldcard_number"] = visit.player.getEquipAmount(cardIds[0]);
  reply["_silvercard_number"] = visit.player.getEquipAmount(cardIds[1]);
  reply["_coppercard_number"] = visit.player.getEquipAmount(cardIds[2]);
}

// Diamonds back: a week counts what the player buys. If it is enough, a part comes back on each of the days
// after it, and then the next week begins.
const qv::DataRow& rebateRules() {
  return *qv::getDataTable("activity/ActivityConfig")->row("OpenServerActivity", 1);
}

bool savedEnough(const Message& rebate) {
  return rebate["_saved"].integer() >= rebateRules().integer("min_values");
}

std::int64_t rebateEnd(const Message& rebate) {
  return rebate["_saving_end"].integer() +
         (savedEnough(rebate) ? rebateRules().integer("return_days") * qv::oneDay : 0);
}

Message rebateOf(Visit& visit) {
  Message rebate = activitiesOf(visit)["_rebate"].makeRecord();
  if (visit.now() >= rebateEnd(rebate)) {
    rebate.clear({"_saved", "_days", "_claimed"});
    // The days on which it pays are those of the game.
    rebate["_saving_end"] = visit.now() + qv::getSecondsUntil({}, visit.now()) + week - qv::oneDay;
  }
  return rebate;
}

// What the day of that number brings, counted from 0. All of them together bring the whole sum.
int rebateOn(const Message& rebate, int number) {
  const std::int64_t days = rebateRules().integer("return_days");
  const std::int64_t sum =
      std::min<std::int64_t>(rebate["_saved"].integer(), rebateRules().integer("max_values"));
  return static_cast<int>(sum * (number + 1) / days - sum * number / days);
}

void rebate(Visit& visit, const Request& request) {
  const bool claims = request.number("_recharge_rebate", 1, 2) == 2;
  Message state = rebateOf(visit);
  Message reply = visit.reply["_recharge_rebate_reply"].makeRecord();
  if (visit.now() < state["_saving_end"].integer()) {
    visit.need(!claims);
    reply["_status"] = 1;
    reply["_time"] = state["_saving_end"].integer() - visit.now();
    reply["_recharge_money"] = state["_saved"].integer();
    return;
  }
  int days = state["_days"].int32();
  bool claimed = days > 0 && !visit.player.dayTurned(state["_claimed"].integer());
  if (claims) {
    visit.need(!claimed && days < rebateRules().integer("return_days"));
    visit.player.addrmb(rebateOn(state, days));
    claimed = true;
    state["_days"] = ++days;
    state["_claimed"] = visit.now();
  }
  reply["_status"] = 2;
  reply["_time"] = rebateEnd(state) - visit.now();
  reply["_recharge_money"] = rebateOn(state, claimed ? days - 1 : days);
  reply["_get_status"] = claimed ? 1 : 0;
  reply["_get_day"] = days;
}

// Seven days, each with rewards for a purchase of its price. The next seven follow.
Message weekOf(Visit& visit) {
  Message state = activitiesOf(visit);
  if (visit.now() >= state["_week_start"].integer() + week) {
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

void rechargeDays(Visit& visit, const Request&) {
  constexpr int received = 1, expired = 2, expecting = 3, inProgress = 4;
  const Message state = weekOf(visit);
  const int today = dayOfWeek(visit, state);
  Message reply = visit.reply["_continue_pay_reply"].makeRecord();
  for (int number = 0; number < week / qv::oneDay; ++number) {
    reply["_status"].add(isPaid(state, number) ? received
                         : number < today      ? expired
                         : number > today      ? expecting
                                               : inProgress);
  }
  reply["_time"] = state["_week_start"].integer() + week - visit.now();
}

void payForToday(Visit& visit, double price) {
  Message state = weekOf(visit);
  const int today = dayOfWeek(visit, state);
  const auto table = qv::getDataTable("activity/ContinueChargeConfig");
  const qv::DataRow* rules = table->row(today + 1);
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

void countRecharge(Visit& visit, int diamonds, double price) {
  Message rebate = rebateOf(visit);
  if (visit.now() < rebate["_saving_end"].integer()) rebate["_saved"] = rebate["_saved"].integer() + diamonds;
  payForToday(visit, price);
  countForOffers(visit, "rmb_recharge", static_cast<int>(std::lround(price)));
}

void payPackagePrize(Visit& visit) {
  Message state = activitiesOf(visit);
  const int round = qv::eventRound("ChristmasActivity", 1, visit.now()).number;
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

std::span<const RequestKind> activityRequests() {
  static constexpr RequestKind requests[] = {
      {"activity_info", pages, everywhere},
      {"activity_lotto_info", lottoInfo, everywhere},
      {"activity_lotto_reward", lottoDraw, everywhere},
      {"activity_bigpackage_info", packageInfo, everywhere},
      {"activity_bigpackage_reward_info", packageBox, everywhere},
      {"activity_bigpackage_reset", packageReset, everywhere},
      {"every_day_happy", cards, everywhere},
      {"recharge_rebate", rebate, everywhere},
      {"continue_pay", rechargeDays, everywhere},
  };
  return requests;
}

}  // namespace practice
