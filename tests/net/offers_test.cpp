// What the server offers by itself: when it runs, and what it pays.
#include <algorithm>

#include "core/time.h"
#include "game.h"
#include "player/digest.h"

namespace qv {
namespace {

class OffersTest : public GameTest {
 protected:
  // Sends the request through the client and waits until it is settled, so the list is filled
  // before it is returned. The handler refers to the local list and must not run later than that.
  std::vector<Message> offers() {
    std::vector<Message> found;
    send(upmsg("ask_activity_info"), "ask_activity_info", Owner(),
         [&](const Reply& reply) { found = reply.record["_activity_info"].records(); });
    EXPECT_TRUE(settle());
    return found;
  }
  // The list also holds offers that have ended, so the end is compared with the clock here. An
  // offer still runs in the very second of its end.
  std::optional<Message> running(const std::string& type) {
    for (const Message& offer : offers()) {
      if (offer["_type"] == type && time <= offer["_end_time"].integer()) return offer;
    }
    return std::nullopt;
  }
};

TEST_F(OffersTest, CardsBringGoldButNoDiamonds) {
  signIn();
  theirs().addEquip(471, 50);
  const auto gold = theirs().money(), diamonds = theirs().rmb();
  Message card = upmsg("every_day_happy");
  card["_every_day_happy"] = 2;
  // Fifty cards for fifty requests. The sums are compared only at the end, so a single card may
  // bring little.
  for (int times = 0; times < 50; ++times) ask(card);
  EXPECT_GT(theirs().money(), gold);
  EXPECT_EQ(theirs().rmb(), diamonds);
}

TEST_F(OffersTest, SomethingRunsOnEveryDay) {
  signIn();
  theirs().setRechargeSum(1000000);  // so that he sees the magic box, too
  for (int day = 0; day < 40; ++day, pass(86400)) {
    int draws = 0, others = 0;
    for (const Message& offer : offers()) {
      EXPECT_LE(offer["_start_time"].integer(), time);
      // An offer stays in the list for up to a day after its end, which leaves time to claim what
      // it owes. Those are skipped below, as they no longer count as running.
      EXPECT_GE(offer["_end_time"].integer() + 86400, time);
      if (time > offer["_end_time"].integer()) continue;
      ++(offer["_type"].text().ends_with("tavern") ? draws : others);
    }
    EXPECT_GE(others, 1) << day;
    EXPECT_EQ(draws, 1) << day;
  }
}

TEST_F(OffersTest, AWeekOfRechargesGoesOnDayByDay) {
  signIn();
  Message question = upmsg("continue_pay");
  question["_continue_pay"] = 1;
  for (int day = 0; day < 8; ++day, pass(86400)) {
    constexpr int expired = 2, expecting = 3, inProgress = 4;
    std::vector<std::int64_t> expected(7, expecting);
    // On day 2 the list is 2, 2, 4, 3, 3, 3, 3: two days expired, one in progress, four to come.
    // Day 7 gives 7 % 7 = 0, so a new week begins with 4 and six times 3.
    std::fill_n(expected.begin(), day % 7, expired);
    expected[static_cast<size_t>(day % 7)] = inProgress;
    EXPECT_EQ(ask(question)["_status"].integers(), expected) << day;
  }
}

TEST_F(OffersTest, ThePiggyBankIsEmptyOnceItHasPaid) {
  signIn();
  Message question = upmsg("recharge_rebate");
  question["_recharge_rebate"] = 1;
  const auto expect = [&](int status, int diamonds) {
    const Message reply = ask(question);
    EXPECT_EQ(reply["_status"].integer(), status);
    EXPECT_EQ(reply["_recharge_money"].integer(), diamonds);
  };
  expect(1, 0);
  // Written straight into the stored account, so that no payments are needed to fill the bank.
  server->accounts.find("tester")->stored["_activities"]["_rebate"]["_saved"] = 3000;
  expect(1, 3000);
  pass(7 * 86400);
  // With status 2 the reply no longer names the 3000 saved but the 100 that they are worth. Thirty
  // days later the bank stands at nothing again.
  expect(2, 100);
  pass(30 * 86400);
  expect(1, 0);
}

TEST_F(OffersTest, LunchAndSupperAreServedAtTheirHours) {
  signIn();
  constexpr int lunch = 1, supper = 2;
  const auto isServed = [&](int meal, int hour) {
    // Goes to half past the hour, clear of the limits at which a meal begins or ends.
    pass(static_cast<double>(getSecondsUntil(ClockTime{hour, 30}, static_cast<std::int64_t>(time))));
    Message message = upmsg("job_rewards");
    message["_job"] = meal;
    // Taken after the clock has moved, so that vitality regained while waiting is not mistaken for
    // a meal.
    const double before = theirs().getVitality();
    send(std::move(message), "job_rewards");
    EXPECT_TRUE(settle());
    return theirs().getVitality() >= before + 60;
  };
  for (int hour : {10, 11, 12, 13, 14, 17, 18, 19, 20}) {
    EXPECT_EQ(isServed(lunch, hour), hour == 12 || hour == 13) << hour;
    EXPECT_EQ(isServed(supper, hour), hour == 18 || hour == 19) << hour;
  }
}

// The magic box brings soul stones that no reply names.
TEST_F(OffersTest, DrawsArePaidAllAtOnceAndOnlyOnce) {
  signIn();
  theirs().setRechargeSum(100000);
  theirs().addExp(1000000);
  theirs().addrmb(10000);
  // The gifts above were made on the server's side only. Signing in again brings them to the
  // client, whose state is compared with the server's at the end.
  signIn();
  std::optional<Message> offer;
  // The offer is looked up after each day that passes, so the loop stops on the first day on which
  // it runs, or gives up after ten.
  for (int day = 0; day < 10 && !offer; ++day, offer = running("magic_soul_tavern")) pass(86400);
  ASSERT_TRUE(offer);
  const auto draw = [&] {
    Message message = upmsg("tavern_draw");
    message["_box_type"] = 4;
    send(std::move(message), "tavern_draw");
    ASSERT_TRUE(settle());
  };
  draw();
  draw();
  // Fetched again, because the target of the job has grown with the two draws.
  offer = running("magic_soul_tavern");
  const Message job = (*offer)["_rewards"].records()[0]["_dailyjob"].record();
  EXPECT_EQ(job["_task_target"].integer(), 2);
  const int cards = theirs().getEquipAmount(472);
  const auto claim = [&] {
    Message message = upmsg("job_rewards");
    message["_job"] = job["_id"].integer();
    send(std::move(message), "job_rewards");
    ASSERT_TRUE(settle());
  };
  claim();
  // One piece for each of the two draws, from a single claim. The second claim below must bring an
  // error and no more pieces.
  EXPECT_EQ(theirs().getEquipAmount(472), cards + 2);
  EXPECT_EQ(errors.size(), 0u);
  claim();
  EXPECT_EQ(theirs().getEquipAmount(472), cards + 2);
  EXPECT_EQ(errors.size(), 1u);
  offers();
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
}

// Whoever has earned something has one day more to claim it.
TEST_F(OffersTest, ARewardWaitsForADay) {
  signIn();
  theirs().addrmb(10000);
  std::optional<Message> offer;
  for (int day = 0; day < 10 && !offer; ++day, offer = running("diamond_consume")) pass(86400);
  ASSERT_TRUE(offer);
  const auto claim = [&] {
    Message message = upmsg("job_rewards");
    message["_job"] = (*offer)["_rewards"].records()[0]["_dailyjob"]["_id"].integer();
    const std::int64_t before = theirs().money();
    send(std::move(message), "job_rewards");
    EXPECT_TRUE(settle());
    return theirs().money() > before;
  };
  // Nothing has been spent yet, so there is nothing to claim although the offer runs.
  EXPECT_FALSE(claim());
  send(upmsg("activity_lotto_info"), "activity_lotto_info");
  send(upmsg("activity_lotto_reward"), "activity_lotto_reward");  // for 50 diamonds
  ASSERT_TRUE(settle());
  const double end = static_cast<double>((*offer)["_end_time"].integer());
  // Leads to one second past the day of grace, whatever the time is now. The step back then
  // reaches end + 86400, the last second that counts. The late claim comes first to show that it
  // does not use up the reward.
  pass(end + 86401 - time);
  EXPECT_FALSE(claim());
  pass(-1);
  EXPECT_TRUE(claim());
  EXPECT_FALSE(claim());
}

// In the long run a draw costs the player something, and yet it often pays.
TEST_F(OffersTest, LuckyDrawsAreNoSourceOfDiamonds) {
  signIn();
  std::int64_t paid = 0, won = 0;
  int gains = 0, draws = 0;
  for (int week = 0; week < 50; ++week, pass(7 * 86400)) {
    // Set anew each week, so that losses of earlier weeks never leave too little for a draw.
    theirs().setrmb(100000);
    // The first price comes from the info, each further one from the reply to the draw before. A
    // price of 0 ends the week, after six draws as the count below demands.
    for (std::int64_t price = ask(upmsg("activity_lotto_info"))["_need_diamond_num"].integer(); price > 0;) {
      const Message draw = ask(upmsg("activity_lotto_reward"));
      const std::int64_t prize = draw["_reward_diamon_num"].integer();
      EXPECT_GE(prize, price * 7 / 10);
      EXPECT_LE(prize, price * 3);
      // The dearest draws would outweigh the rest.
      paid += 1000;
      // Each draw counts as if it had cost 1000: a prize of 75 for a price of 50 adds 1500.
      won += 1000 * prize / price;
      gains += prize > price;
      ++draws;
      price = draw["_need_diamond_num"].integer();
    }
  }
  EXPECT_EQ(draws, 50 * 6);
  EXPECT_LT(won, paid);
  // With 300 draws paid is 300000, so won must lie between 270000 and 300000, and more than 50
  // draws must bring a gain.
  EXPECT_GT(won, paid * 9 / 10);
  EXPECT_GT(gains, draws / 6);
}

// The round ends while the player is away.
TEST_F(OffersTest, TheBigPackageEndsWithAPrize) {
  signIn();
  const auto letters = [&] { return server->accounts.find("tester")->stored["_mails"].size(); };
  const size_t before = letters();
  pass(91 * 86400);
  signIn();
  EXPECT_EQ(letters(), before) << "nothing for nothing";
  Message box = upmsg("activity_bigpackage_reward_info");
  box["_box_id"] = 1;
  send(std::move(box), "activity_bigpackage_reward_info");
  ASSERT_TRUE(settle());
  // This time a box was asked for in the round, so its end is worth a letter. The second sign-in
  // must not bring another one.
  pass(91 * 86400);
  signIn();
  signIn();
  EXPECT_EQ(letters(), before + 1);
}

}  // namespace
}  // namespace qv
