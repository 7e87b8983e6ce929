/*
 * Runs the events of the activity window: a lotto, a package with boxes, reward cards, a rebate on
 * payments and a week of daily payments. Lotto and package keep their state in `activitiesOf`, the
 * rebate and the week in messages of their own. Prices pass through two requests: an info handler
 * quotes one with `tellPrice`, and the paying handler accepts it only if `wasTold` finds the same
 * one. So the client has to ask before it can buy. Helpers that read a price or a state may also
 * begin a new round or day.
 */
#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/message.h"
#include "core/time.h"
#include "player/eventround.h"
#include "practice/activities.h"
#include "practice/offers.h"
#include "tables/parameter.h"

namespace practice {

namespace {

// Which pages the event window shows.
void pages(Visit& visit, const Request&) {
  // The groups and their pages are fixed and the same for all players.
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

// Gives the price of the next draw, or 0 when the round has none left: after two draws it is 200,
// after six 0. Once a round is over, the call also begins the next one and forgets the draws, so
// it changes state even when only the price is wanted.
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
  // The high power keeps most results near the bottom. For a price of 100, a roll of 500 gives 71
  // diamonds, and 1000 gives 300; the least is 70.
  const double luck = visit.roll(0, 1000) / 1000.0;
  return static_cast<int>(std::lround(price * (0.7 + 2.3 * std::pow(luck, 8))));
}

// A price can change under the player's eyes, with the day or the round. He pays none but the one that he was
// told last.
int tellPrice(Visit& visit, FieldName what, int price) {
  activitiesOf(visit)[what] = price;
  return price;
}
// Demands the very same price. Someone who was told 200 before a new round began is not charged
// the 50 that would be due now; he has to ask again.
bool wasTold(Visit& visit, FieldName what, int price) {
  return activitiesOf(visit)[what].integer() == price;
}

void lottoInfo(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_lotto_info_reply"].makeRecord();
  // The price comes first, because `lottoPrice` may begin a new round and move `_lotto_end`, from
  // which the next line reckons the time left.
  reply["_need_diamond_num"] = tellPrice(visit, "_lotto_price", lottoPrice(visit));
  reply["_remain_time"] = activitiesOf(visit)["_lotto_end"].integer() - visit.now();
  reply["_diamond_num"] = visit.player.rmb();
}

void lottoDraw(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_lotto_reward_reply"].makeRecord();
  int price = lottoPrice(visit);
  reply["_diamond_num"] = visit.player.rmb();
  if (price == 0 || visit.player.rmb() < price || !wasTold(visit, "_lotto_price", price)) {
    // The reasons are tried in this order: 4 for a price that was not told, 3 when no draw is
    // left, and 0 when the diamonds do not suffice.
    reply["_status"] = !wasTold(visit, "_lotto_price", price) ? 4 : price == 0 ? 3 : 0;
    return;
  }
  visit.payDiamonds(price);
  const int won = lottoPrize(visit, price);
  visit.player.addrmb(won);
  // The draw is counted before the price is asked for again, so the reply quotes the next one: 100
  // after the first draw for 50. That quote also counts as told, and the client may draw again at
  // once.
  Field draws = activitiesOf(visit)["_lotto_draws"];
  draws = draws.integer() + 1;
  reply["_status"] = 1;
  reply["_reward_diamon_num"] = won;
  reply["_have_next_round"] = lottoPrice(visit) > 0;
  reply["_need_diamond_num"] = tellPrice(visit, "_lotto_price", lottoPrice(visit));
}

// Gives an item or gold and notes it in the reply.
void reward(Visit& visit, Message entry, const char* type, int id, int amount) {
  // The same entry serves the reply and the booking, so the client is shown exactly what the
  // player gets.
  entry["_type"] = type;
  entry["_id"] = id;
  entry["_amount"] = amount;
  visit.player.addRewards({entry});
}

// The big package: three boxes a day, and three times three more for diamonds.
constexpr int resetPrices[] = {100, 200, 400};

// Gives 0 when the three resets of the day are used up. After one reset the next costs 200.
int resetPrice(Visit& visit) {
  const int resets = visit.usedToday("package_reset");
  return resets < static_cast<int>(std::size(resetPrices)) ? resetPrices[resets] : 0;
}

// Readies the package for a request. On a new day the boxes close again, but the score is not
// touched here. Whatever `payPackagePrize` has to settle is settled before the caller shows or
// raises the score.
Message packageOf(Visit& visit) {
  Message state = activitiesOf(visit);
  if (visit.player.dayTurned(state["_boxes_day"].integer())) {
    state.clear("_boxes");
    state["_boxes_day"] = visit.now();
  }
  payPackagePrize(visit);
  return state;
}

void packageInfo(Visit& visit, const Request&) {
  Message reply = visit.reply["_activity_bigpackage_info_reply"].makeRecord();
  const Message state = packageOf(visit);
  describePackage(state, reply);
  reply["_next_reset_price"] = tellPrice(visit, "_reset_price", resetPrice(visit));
  std::vector<std::int64_t> boxes = state["_boxes"].integers();
  // The client gets three numbers in any case, filled up with zeros: if only box 2 is open, it
  // receives 2, 0, 0. A box opens just once before a reset, so there are never more than three.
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
  // Each box adds 5 to 15 points, and a reset leaves them, so paying for resets raises the score
  // further.
  state["_score"] = state["_score"].integer() + visit.roll(5, 15);
  Message reply = visit.reply["_activity_bigpackage_reward_reply"].makeRecord();
  reply["_status"] = 1;
  describePackage(state, reply);
  // The card is drawn once and kept, since the list of items and the reward below must name the
  // same one.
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
  // Opening the package state above may have closed the boxes for a new day. There is then nothing
  // to reset, and the player is turned away with 3 instead of paying. Status 2 means that no reset
  // is left.
  if (price == 0 || state["_boxes"].integers().empty() || !wasTold(visit, "_reset_price", price)) {
    reply["_status"] = price == 0 ? 2 : 3;
    return;
  }
  visit.payDiamonds(price);
  // The reset is counted before the next price is told; otherwise the client would hear the old
  // one.
  visit.useToday("package_reset");
  state.clear("_boxes");
  reply["_status"] = 1;
  reply["_next_reset_price"] = tellPrice(visit, "_reset_price", resetPrice(visit));
}

// Cards that turn into one of the rewards of their kind: 1 gold, 2 silver, 3 copper.
constexpr int cardIds[] = {qv::parameter::gold_card_id, qv::parameter::silver_card_id,
                           qv::parameter::copper_card_id};

// Picks among the table's rows for this kind of card, each with the same chance. The table needs
// at least one row for every kind, because the index is rolled from 0 to the count less one.
void drawPrize(Visit& visit, int kind, Message entry) {
  const auto table = qv::getDataTable("activity/EveryDayHappyConfig");
  std::vector<const qv::DataRow*> prizes;
  for (const qv::DataRow* row : table->rows()) {
    if (row->integer("card") == kind) prizes.push_back(row);
  }
  const qv::DataRow& prize = *prizes[visit.roll(0, static_cast<int>(prizes.size()) - 1)];
  const std::string& type = prize.text("type");
  // Whatever is neither gold nor diamonds is booked as an item.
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
    // The kind begins at 1 and the array at 0: a request with 3 becomes kind 2 and costs a silver
    // card. The card is paid before the prize is drawn.
    visit.payItem(cardIds[kind - 1]);
    reply["_status"] = 2;
    drawPrize(visit, kind, reply["_rewards"].add());
  }
  // Counted last, so that the card just spent, and any card won, is already reckoned in.
  reply["_goldcard_number"] = visit.player.getEquipAmount(cardIds[0]);
  reply["_silvercard_number"] = visit.player.getEquipAmount(cardIds[1]);
  reply["_coppercard_number"] = visit.player.getEquipAmount(cardIds[2]);
}

void rebate(Visit& visit, const Request& request) {
  const bool claims = request.number("_recharge_rebate", 1, 2) == 2;
  Message state = rebateOf(visit);
  Message reply = visit.reply["_recharge_rebate_reply"].makeRecord();
  // The rebate has two phases. While saving lasts, the sum grows and claims are refused;
  // afterwards it comes back in daily payments.
  if (visit.now() < state["_saving_end"].integer()) {
    visit.need(!claims);
    reply["_status"] = 1;
    reply["_time"] = state["_saving_end"].integer() - visit.now();
    reply["_recharge_money"] = state["_saved"].integer();
    return;
  }
  int days = state["_days"].int32();
  // `_days` counts the payments taken. At 0 nothing has been claimed yet, so `_claimed` is not
  // looked at.
  bool claimed = days > 0 && !visit.player.dayTurned(state["_claimed"].integer());
  if (claims) {
    visit.need(!claimed && days < rebateRules().integer("return_days"));
    // Payments are numbered from 0, so the count before it is raised names the one that is due.
    visit.player.addrmb(rebateOn(state, days));
    claimed = true;
    state["_days"] = ++days;
    state["_claimed"] = visit.now();
  }
  reply["_status"] = 2;
  reply["_time"] = rebateEnd(state) - visit.now();
  // After a claim the count is already one ahead. When the third payment was taken today, `_days`
  // is 3 and the amount shown is still that of number 2.
  reply["_recharge_money"] = rebateOn(state, claimed ? days - 1 : days);
  reply["_get_status"] = claimed ? 1 : 0;
  reply["_get_day"] = days;
}

void rechargeDays(Visit& visit, const Request&) {
  constexpr int received = 1, expired = 2, expecting = 3, inProgress = 4;
  const Message state = weekOf(visit);
  const int today = dayOfWeek(visit, state);
  Message reply = visit.reply["_continue_pay_reply"].makeRecord();
  for (int number = 0; number < week / qv::oneDay; ++number) {
    // A paid day counts as received wherever it lies. With today as number 2, unpaid days 0 and 1
    // are expired, 2 is in progress and the later ones are expected.
    reply["_status"].add(isPaid(state, number) ? received
                         : number < today      ? expired
                         : number > today      ? expecting
                                               : inProgress);
  }
  reply["_time"] = state["_week_start"].integer() + week - visit.now();
}

}  // namespace

std::span<const RequestKind> activityRequests() {
  static constexpr RequestKind requests[] = {
      {"activity_info", pages, everywhere},
      {"ask_activity_info", listOffers, everywhere},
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
